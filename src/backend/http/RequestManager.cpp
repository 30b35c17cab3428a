/*
 * Turns a request into an HTTP call, runs it through one of two schedulers and hands the text of
 * the answer to the request's OnReceive. Reports have a line of their own; everything else shares
 * the main one. An answer or a network error also updates the connection flag in the game info
 * context, by which PingBackendSystem chooses its interval. An expired session stops requests
 * before they are built.
 */
#include "backend/http/RequestManager.h"

#include "backend/http/Secrets.h"
#include "backend/reports/GameEvents.h"
#include "backend/requests/GuestLoginRequest.h"
#include "backend/requests/RequestDefaults.h"
#include "contexts/BI.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "engine/Log.h"
#include "engine/net/Network.h"
#include "engine/platform/Preferences.h"
#include "gameinfo/Profiles.h"
#include "util/Enum.h"
#include "util/Logger.h"

namespace game {

using engine::Observable;
using engine::Unit;

static const Logger logger("RequestManager");

static constexpr char UseProxyKey[] = "cm_use_proxy_key";
static constexpr char UrlKey[] = "cm_api_url";
static constexpr char DefaultProxyUrl[] = "http://127.0.0.1:8888";

engine::NetworkSettings ReadNetworkSettings(const engine::Preferences& preferences) {
    engine::NetworkSettings settings{.timeout = 15, .connectionsPerHost = 255};
    // The proxy is set only when the stored switch is exactly 1. The stored address is used then,
    // or the default if there is none.
    if (preferences.GetInt(UseProxyKey) == 1) settings.proxy = preferences.GetString(UrlKey, DefaultProxyUrl);
    return settings;
}

RequestManager::RequestManager(Contexts& contexts, IWebRequestCore& core, std::string hostUrl)
    : _contexts(contexts), _core(core), _hostUrl(std::move(hostUrl)) {}

/// The player waits for no answer to it, and misses nothing when it is lost.
static bool IsReport(const RequestBase& request) {
    // Three things hang on this: a report goes through the one-at-a-time scheduler, OnError passes
    // over its failure, and its loss doesn't cause the coins to be asked for.
    return request.Command() == CommandAlias::TrackBIEvent || request.Type() == RequestType::BACKENDERRORHANDLER;
}

/// What the server has done all the same may have moved coins, and the news of it was in the answer.
static void AskForCoins(Contexts& contexts, const RequestBase& request) {
    // This one comes again by itself.
    const bool isAboutCoins = request.Command() == CommandAlias::GetUserWallet;
    if (request.Type() == RequestType::BACKEND && !IsReport(request) && !isAboutCoins &&
        IsPlayerProfileExist(contexts.playerData()))
        contexts.gameInfo().isCoinsUpdate(true);
}

Observable<Unit> RequestManager::SendRequest(std::shared_ptr<RequestBase> request) {
    // Checked before anything is built or tracked, so a request held back leaves no trace but the
    // warning.
    if (_contexts.gameFlow().hasSessionExpired() && request->Command() != CommandAlias::JSReload) {
        logger.Warning("Can't send request cause session expired. Expiration type: {0}",
                       _contexts.gameFlow().sessionExpired().ExpirationType);
        // The caller gets neither a value nor a failure, so code that must run after every request
        // can't rely on its callbacks here.
        return engine::rx::Never<Unit>();
    }
    engine::HttpRequest http = ToHttp(*request);
    // Taken now because http is moved into the call further down. The query is cut off since the
    // text goes to the log and to tracking, and the session id may stand at its end.
    const std::string url = WithoutQuery(http.url);
    logger.Debug("MakeRequest url: '{0}'", url);
    Track(GameEventType::ApiRequestStarted, *request, url);

    const engine::Subject<Unit> answered;
    // The lambda shares ownership of the request, which therefore lives until its answer has been
    // read, even if the caller lets go of it.
    const auto onAnswer = [this, request, url, answered](const std::string& text) {
        Track(GameEventType::ApiRequestFinished, *request, url);
        // Set before the text is read: even an unreadable answer shows that the server was
        // reached. WEB requests don't count, as they go to addresses of their own.
        if (request->Type() != RequestType::WEB) _contexts.gameInfo().isApiConnectionEstablished(true);
        try {
            request->OnReceive(text, _contexts);
        } catch (...) {
            // Events that couldn't be read may have told of coins, so the coins are asked for
            // before the caller hears of the failure.
            AskForCoins(_contexts, *request);
            return answered.Fail(std::current_exception());
        }
        answered.Next({});
        answered.Complete();
    };
    // The connection flag is brought up to date first, so the caller's failure handler already
    // sees the new state.
    const auto onError = [this, request, answered](std::exception_ptr failure) {
        OnError(*request, failure);
        AskForCoins(_contexts, *request);
        answered.Fail(failure);
    };
    (IsReport(*request) ? _reports : _scheduler).DoRequest(_core.Send(std::move(http)))(onAnswer, onError).Forget();
    return answered;
}

engine::HttpRequest RequestManager::ToHttp(const RequestBase& request) const {
    static constexpr char Form[] = "application/x-www-form-urlencoded";
    const std::string& path = request.UrlParam();
    // A WEB request uses its path as the whole address. The other two kinds put theirs behind the
    // host: error reports send a form, and backend requests send JSON below "/api".
    switch (request.Type()) {
        case RequestType::WEB: return {.url = path, .headers = {{"Content-Type", Form}}};
        case RequestType::BACKENDERRORHANDLER:
            return {.url = _hostUrl + path,
                    .method = "POST",
                    .headers = {{"Content-Type", Form}},
                    .body = engine::FormText(WriteForm(request.data(), request.recordType()))};
        case RequestType::BACKEND: break;
    }
    // A guest begins a session, whoever played before.
    if (&request.recordType() == &GuestLoginRequest::type) SessionGuid("");
    // A path that ends in '=' is waiting for the session id: "/wallet?session=" with the id "abc"
    // becomes "/api/wallet?session=abc" behind the host. The id must be read after the guest check
    // above, which changes it.
    std::string url = _hostUrl + "/api" + path + (path.ends_with('=') ? SessionGuid() : "");
    // A query may bring its own question mark.
    if (const auto marks = url.find("??"); marks != url.npos) url.erase(marks, 1);
    return {.url = url,
            .method = "POST",
            .headers = {{"Content-Type", "application/json"}},
            .body = WriteRequestBody(request.data(), request.recordType())};
}

void RequestManager::OnError(const RequestBase& request, std::exception_ptr failure) {
    // Failure of a WEB request says nothing about the game's own server, so the connection flag
    // stays as it is.
    if (request.Type() == RequestType::WEB || IsReport(request)) return;
    try {
        // Thrown again to tell the kinds apart. Only a NetworkErrorException clears the connection
        // flag, which makes PingBackendSystem ask more often; other exceptions are just logged.
        std::rethrow_exception(failure);
    } catch (const NetworkErrorException& error) {
        _contexts.gameInfo().isApiConnectionEstablished(false);
        engine::LogError(
            Format("[Engine report] API call error: httpStatus: {0}, url: {1}", error.StatusCode, error.Url));
    } catch (const std::exception& error) {
        engine::LogError(Format("[Engine report] Unknown exception during API request: {0}", error.what()));
    }
}

void RequestManager::Track(GameEventType event, const RequestBase& request, const std::string& url) {
    // NoteGameEvent may give back null, and then there is nothing to add the request type to.
    if (BIEntity* note = NoteGameEvent(_contexts.bI(), event, url)) note->AddApiRequestType(request.Type());
}

}  // namespace game
