/*
 * Puts a recording double in place of the network, so that a test decides when and how each
 * request is answered. RequestManager sends into DebugWebRequestCore, which stores the request
 * with a Subject; a test answers or fails that Subject and the result travels back to the
 * subscriber. RequestTests wires this up and sets the session guid and the log targets, which are
 * shared state and are cleared again afterwards.
 */
#pragma once

#include <gmock/gmock.h>

#include "backend/http/RequestManager.h"
#include "backend/requests/RequestDefaults.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "engine/Stepped.h"
#include "util/Logger.h"

namespace game {

/// Keeps what would go out, for the test to answer.
class DebugWebRequestCore : public IWebRequestCore {
public:
    struct Call {
        engine::HttpRequest request;
        engine::Subject<std::string> answer;

        void Answer(std::string text) const { answer.Next(std::move(text)); }
        void Fail(int status) const {
            answer.Fail(std::make_exception_ptr(NetworkErrorException("https://vale/api/x", "no luck", status)));
        }
    };

    engine::Observable<std::string> Send(engine::HttpRequest request) override {
        // The call is recorded on subscription, not when Send returns. Recording may move the
        // vector, so a reference to an earlier Call mustn't be kept across another request.
        return engine::Observable<std::string>([this, request](const engine::Observer<std::string>& observer) {
            calls.push_back({request, {}});
            return calls.back().answer.observable()([observer](const std::string& text) { observer.next(text); },
                                                    [observer](std::exception_ptr error) { observer.failed(error); });
        });
    }

    /// The latest to "wallet".
    const Call& CallTo(const std::string& path) const {
        const auto isIt = [&](const Call& call) {
            // The slash and the question mark pin down the last part of the path: "wallet" doesn't
            // match "/userwallet?".
            return call.request.url.find('/' + path + '?') != std::string::npos;
        };
        const auto found = std::find_if(calls.rbegin(), calls.rend(), isIt);
        if (found == calls.rend()) throw std::runtime_error("Nobody has asked for " + path);
        return *found;
    }

    std::vector<Call> calls;
};

/// Everything that is logged, at any level.
class Lines : public ILogTarget {
public:
    void Write(const LogMessage& message) override { text += Format(message.Format, message.FormatArguments) + "\n"; }

    std::string text;
};

/// A game without screens that sends its requests into the test.
class RequestTests : public Stepped {
protected:
    RequestTests() {
        SessionGuid("8d7f-secret");
        Logger::Targets() = {lines};
        contexts.dI().ReplaceRequestManagerHolder(&requests);
    }
    ~RequestTests() override {
        SessionGuid("");
        Logger::Targets().clear();
    }

    const std::shared_ptr<Lines> lines = std::make_shared<Lines>();
    Contexts contexts;
    DebugWebRequestCore core;
    // Stays below contexts and core, which it is built from: members are constructed in the order
    // of declaration.
    RequestManager requests{contexts, core, "https://vale"};
};

}  // namespace game
