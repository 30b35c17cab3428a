/*
 * Has the openssl command write a self-signed certificate and its key into a temporary folder,
 * which goes away with the object.
 */
#pragma once

#include <cstdlib>
#include <stdexcept>
#include <string>

#include "TemporaryFolder.h"

/// A certificate for this machine, and its key, as files.
class Certificate {
    // Declared before the paths, since members are initialized in this order and both paths are
    // built from it.
    TemporaryFolder _folder;

public:
    Certificate() {
        const std::string command =
            "openssl req -x509 -newkey ec -pkeyopt ec_paramgen_curve:prime256v1 -nodes -days 2 -subj /CN=test "
            "-addext subjectAltName=IP:127.0.0.1 -keyout " +
            key + " -out " + path + " 2>/dev/null";
        if (std::system(command.c_str())) throw std::runtime_error("no certificate");
    }

    // These initializers run before the constructor's body, so the command there can already use
    // both paths.
    const std::string path = _folder / "certificate", key = _folder / "key";
};
