/*
 * Takes named text messages from the page that hosts the game and hands each to the handler listed
 * under its name. The handlers turn the text into entities and components of the contexts, where
 * other systems can react to it. They may throw on text they can't read, because the one place
 * that calls them catches and logs this.
 */
#include "platform/page/JsActionsCatcher.h"

#include "backend/http/RequestBase.h"
#include "backend/records/Login.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/GameResources.h"
#include "contexts/Input.h"
#include "contexts/Plugins.h"
#include "contexts/Social.h"
#include "engine/Log.h"
#include "engine/platform/Codecs.h"
#include "engine/platform/HostPage.h"
#include "gameflow/GameStates.h"
#include "gameinfo/Pictures.h"
#include "platform/page/JSHandleEventsRequest.h"
#include "platform/page/PreloaderImageData.h"
#include "platform/page/ProfileImageData.h"
#include "resources/Downloads.h"
#include "util/Guid.h"
#include "util/Logger.h"

namespace game {

static const Logger logger("JsActionsCatcher");

static void CatchJsAction(Contexts& contexts, const std::string& action) {
    using Flag = void (InputEntity::*)(bool);
    // Each action sets one flag on a new input entity: "purchaseFail" gives an entity with
    // isJsPurchaseFail. The lookup comes before the entity is created, so an unknown action leaves
    // nothing behind.
    static const std::map<std::string, Flag> flags = {
        {"purchaseBeginTopStore", &InputEntity::isJsPurchaseBeginTopStore},
        {"purchaseSuccess", &InputEntity::isJsPurchaseSuccess},
        {"purchaseFail", &InputEntity::isJsPurchaseFail},
        {"purchaseCancel", &InputEntity::isJsPurchaseCancel},
        {"updateVirtualItems", &InputEntity::isJsUpdateVirtualItems},
        {"showStoreMessage", &InputEntity::isJsShowStoreMessage},
    };
    const auto flag = flags.find(action);
    if (flag != flags.end()) (contexts.input().CreateEntity().*flag->second)(true);
}

static void CatchFbToken(Contexts& contexts, const std::string& token) {
    // An empty token doesn't wipe out the one already held.
    if (!token.empty()) contexts.social().ReplaceAccessToken(token);
}

static void CatchProfilePicture(Contexts& contexts, const std::string& image) {
    ShowPicture(contexts, ReadJson<ProfileImageData>(image));
}

static void CatchPreloaderPicture(Contexts& contexts, const std::string& image) {
    const auto file = engine::FromBase64(ReadJson<PreloaderImageData>(image).Base64Image);
    // If the Base64 text can't be decoded, the present background stays.
    if (file) contexts.gameResources().ReplacePreloaderBackground(ToSprite("page/preloader", *file));
}

/// The page, too, asks the server now and then, and what has happened to the player is told only once.
static void HandleJsEvents(Contexts& contexts, const std::string& answer) {
    // The page already has the answer, so the request object is made only for its OnReceive, and
    // nothing is sent from here.
    Request<JSHandleEventsRequest>({}).OnReceive(answer, contexts);
}

/// Where the player has signed in on the page, the game has asked for this.
static void SaveSessionId(Contexts& contexts, const std::string& session) {
    // Outside the sign-in state, or if the text isn't a Guid, the session is dropped silently.
    if (!IsIn(contexts.gameFlow(), GameState::SignIn) || !Guid::Parse(session)) return;
    // The login carries the Guid alone; its other fields keep their defaults.
    contexts.plugins().ReplaceAuthResponse(std::make_shared<Login>(Login{.Guid = session}), true, "");
}

static void SendLogs(Contexts&, const std::string&) { engine::Log(engine::LogType::Exception, "SEND LOGS"); }

JsActionsCatcher::JsActionsCatcher(Contexts& contexts)
    : _messages(engine::PageMessages()([&](const engine::PageMessage& message) {
          static const std::map<std::string, void (*)(Contexts&, const std::string& text)> handlers = {
              {"CatchJsAction", CatchJsAction},
              {"CatchFbToken", CatchFbToken},
              {"CatchProfilePicture", CatchProfilePicture},
              {"CatchPreloaderPicture", CatchPreloaderPicture},
              {"HandleJsEvents", HandleJsEvents},
              {"SaveSessionId", SaveSessionId},
              {"SendLogs", SendLogs},
          };
          const auto handler = handlers.find(message.name);
          // Names that aren't in the table are ignored without a log entry.
          if (handler == handlers.end()) return;
          try {
              handler->second(contexts, message.text);
          } catch (const std::exception& exception) {
              // One bad message costs only itself: the error is logged with the message's name,
              // and later messages are still handled.
              logger.Warning("The page says {0} in a way that nobody understands: {1}", message.name, exception.what());
          }
      })) {}

}  // namespace game
