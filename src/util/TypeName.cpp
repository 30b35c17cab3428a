/*
 * Turns a type's mangled name into the one written in the source, without the marks of unnamed
 * namespaces.
 */
#include "util/TypeName.h"

#include <cxxabi.h>

#include <cstdlib>
#include <memory>

namespace game {

std::string TypeName(const std::type_info& type) {
    // The demangled text comes from malloc, hence std::free; on failure it's null and the raw name
    // serves.
    const std::unique_ptr<char, void (*)(void*)> plain(abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr),
                                                       std::free);
    std::string name = plain ? plain.get() : type.name();
    const std::string unnamed = "(anonymous namespace)::";
    // Repeats because template arguments can hold the mark too: "game::(anonymous
    // namespace)::Probe" becomes "game::Probe".
    for (auto at = name.find(unnamed); at != name.npos; at = name.find(unnamed)) name.erase(at, unnamed.size());
    return name;
}

}  // namespace game
