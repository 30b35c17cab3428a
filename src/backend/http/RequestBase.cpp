/*
 * Turns the text of an answer into the request's own fields and into changes in the contexts. The
 * order matters: the status decides whether events are read, events are applied before the typed
 * response is read, and ApplyAnswer comes last, when the request is complete.
 */
#include "backend/http/RequestBase.h"

#include <boost/json.hpp>

#include "backend/http/ResponseEvents.h"
#include "backend/http/Secrets.h"
#include "backend/records/EventsUpdateSignature.h"
#include "backend/requests/AnswerEffects.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "util/Enum.h"
#include "util/Logger.h"

namespace game {

static const Logger logger("RequestBase");

void RequestBase::OnReceive(std::string_view text, Contexts& contexts) {
    // Set before parsing, so an answer that can't be read still counts as one.
    Sent = true;
    logger.Trace("OnReceive: {0}", WithoutSecrets(text));
    const auto mentions = [text](const char* word) { return text.find(word) != text.npos; };
    // A plain text search spares the parsing when the request expects no response and neither word
    // occurs. ApplyAnswer is skipped then too.
    if (!hasResponse() && !mentions("status") && !mentions("events")) return;
    try {
        // Declared before the JSON value that is built in it, so that it outlives that value.
        boost::json::monotonic_resource memory;
        const boost::json::value json = ParseJson(text, &memory);
        // An answer that is an array, say, has no status or events but still goes to ReadResponse.
        if (const auto* object = json.if_object()) {
            if (object->contains("status")) Status = ReadAnswer<StatusSignature>(json);
            if (!isRefused()) Events = ReadAnswer<EventsUpdateSignature>(json).Events;
        }
        if (isRefused()) NoteRefusal(contexts);
        // These stay in effect even if ReadResponse throws afterwards.
        if (Events) ApplyEvents(*Events, contexts);
        ReadResponse(json);
        ApplyAnswer(*this, contexts);
    } catch (const std::exception& failure) {
        logger.Error("Can't process {0} from server. Exception: {1}, Data:\n{2}",
                     Command() == CommandAlias::GetConfig ? "CONFIG received" : "an answer", failure.what(),
                     WithoutSecrets(text));
        // Passed on so that RequestManager can fail the request for whoever waits for it.
        throw;
    }
}

void RequestBase::NoteRefusal(Contexts& contexts) const {
    logger.Warning("<color=red>{0} request error! Message: {1}</color>", Command(), Status.Message);
    // Other refusals are just logged. This one marks the session as expired, after which
    // RequestManager holds back everything but JSReload.
    if (Status.Code != 401) return;
    logger.Warning("Not authorized error for request: {0}", Command());
    contexts.gameFlow().ReplaceSessionExpired(SessionExpiredType::NotAutorized);
}

}  // namespace game
