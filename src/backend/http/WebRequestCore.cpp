/*
 * Sends a request over HTTP and turns whatever comes back into either the body's text or a
 * NetworkErrorException. Send wraps Fetch in a retry, and Fetch makes a new call for each
 * subscription. ErrorOf words the failure and picks its status code, on which OnError and
 * IsUnanswered then base their decisions.
 */
#include "backend/http/WebRequestCore.h"

#include "backend/http/Secrets.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "util/Logger.h"

namespace game {

using engine::HttpAnswer;
using engine::Observable;

static const Logger logger("WebRequestCore");

static constexpr int RetryCount = 3;
static constexpr double Delay = 1;

static std::string HeadersText(const engine::HttpFields& headers) {
    std::string text;
    // Two headers a=1 and b=2 give ['a' : 1],['b' : 2], and none give [].
    for (const auto& [name, value] : headers) text += Format("{0}'{1}' : {2}", text.empty() ? "" : "],[", name, value);
    return "[" + text + "]";
}

static std::string StateText(const HttpAnswer& answer) {
    switch (answer.state) {
        case HttpAnswer::State::Finished: return "";
        case HttpAnswer::State::Error: return "Request Finished with Error! " + answer.error;
        case HttpAnswer::State::Aborted: return "Request was manually aborted!";
        case HttpAnswer::State::ConnectionTimedOut: return "Connection Timed Out!";
        case HttpAnswer::State::TimedOut: return "Processing the request Timed Out!";
    }
    return "";
}

// Looks at the first character that isn't blank: '<' can't begin JSON. A page that comes with an
// error status is not meant here, as it is a failure already.
bool IsWebPage(const HttpAnswer& answer) {
    const std::size_t first = answer.body.find_first_not_of(" \t\r\n");
    return answer.isSuccess() && first != std::string::npos && answer.body[first] == '<';
}

NetworkErrorException ErrorOf(const char* purpose, const std::string& url, const HttpAnswer& answer) {
    const std::string text = answer.state == HttpAnswer::State::Finished
                                 ? Format("Can't {0} url {1}.\nStatus Code: {2}\nMessage: {3}\nHeaders: {4}", purpose,
                                          url, answer.status, answer.message, HeadersText(answer.headers))
                                 : Format("Can't {0} url {1}.\nError: {2}", purpose, url, StateText(answer));
    // A login page comes with a successful status, which would read as an answer. The 0 makes
    // IsUnanswered count it as silence, while a real refusal such as 500 keeps its number.
    return {url, text, IsWebPage(answer) ? 0 : answer.status};
}

// Takes the exception out by throwing it again, so the pointer must not be null. Any other
// standard exception counts as unanswered too.
bool IsUnanswered(std::exception_ptr failure) try {
    std::rethrow_exception(failure);
} catch (const NetworkErrorException& error) {
    return error.StatusCode == 0;
} catch (const std::exception&) {
    return true;
}

static Observable<std::string> Fetch(engine::HttpRequest request) {
    // The closure keeps its own request and hands it on as a constant, so each subscription, and
    // with it each retry, starts from the same bytes.
    return Observable<std::string>([request = std::move(request)](const engine::Observer<std::string>& observer) {
        // The query is cut off here, before the url can get into an error's text.
        const auto tell = [observer, url = WithoutQuery(request.url)](const HttpAnswer& answer) {
            if (!answer.isSuccess() || IsWebPage(answer))
                return observer.failed(std::make_exception_ptr(ErrorOf("perform call to", url, answer)));
            observer.next(answer.body);
            observer.completed();
        };
        // The function does nothing when it is run. It is there to own the call, which lives as
        // long as the subscription keeps the function.
        return engine::Subscription([call = std::make_shared<engine::HttpCall>(request, tell)] {});
    });
}

void WebRequestCore::OnError(std::exception_ptr failure) {
    try {
        std::rethrow_exception(failure);
    } catch (const NetworkErrorException& error) {
        // The session is reported as expired on the first 401 that gets here, without waiting for
        // the retries to run out.
        if (error.StatusCode == 401) {
            logger.Warning("Not authorized error for request: {0}", error.Url);
            _contexts.gameFlow().ReplaceSessionExpired(SessionExpiredType::NotAutorized);
        }
        logger.Warning("Retry: {0}", error.what());
    }
}

Observable<std::string> WebRequestCore::Send(engine::HttpRequest request) {
    // The callback holds this, so the core must outlive those who listen to what Send returns.
    return Fetch(std::move(request)).Retry(RetryCount, Delay, [this](std::exception_ptr failure) { OnError(failure); });
}

}  // namespace game
