/*
 * Sends the player's passes and undos to the backend and plays the opponent's on the board before
 * their move is complete. All rules hang on one ToggleableFeature, so the switch in the config
 * governs both directions. Incoming events rewrite OpponentPassesPreview, newest pass first, and a
 * rule on that component calls ShowPreview, which turns the difference to the board into
 * OpponentMove and OpponentUndoMove.
 */
#include <algorithm>

#include "app/Features.h"
#include "app/ToggleableFeature.h"
#include "backend/hubs/HubCalls.h"
#include "backend/records/PreviewMoveInfo.h"
#include "contexts/Cleanup.h"
#include "contexts/Contexts.h"
#include "contexts/GameInfo.h"
#include "contexts/Gameplay.h"
#include "gameinfo/FeatureSwitches.h"
#include "match/PassInfos.h"
#include "match/Turns.h"
#include "util/Collections.h"
#include "util/Logger.h"

namespace game {

/// The opponent's passes so far, the newest first.
static std::vector<PassInfo> CurrentPreview(GameplayContext& gameplay) {
    return gameplay.hasOpponentPassesPreview() ? gameplay.opponentPassesPreview().Value : std::vector<PassInfo>();
}

/// After a contradiction only the whole move can put things right.
static std::vector<PassInfo> Without(std::vector<PassInfo> undone, std::vector<PassInfo> preview) {
    // The undo lists its passes oldest first, the preview newest first. Undoing b, c from c, b, a
    // compares c, b with the front and leaves a.
    std::ranges::reverse(undone);
    if (!StartsWith(preview, undone)) {
        if (preview.empty())
            Log().Warning("Has nothing to undo!");
        else
            Log().Warning("Pass to undo {0} but last pass was {1}", JoinPasses(undone), JoinPasses(preview));
        // The empty list is stored as the new preview, so ShowPreview takes back all passes of the
        // move that are on the board. An undo without passes doesn't come here, since an empty
        // list matches the beginning of any preview.
        return {};
    }
    preview.erase(preview.begin(), preview.begin() + std::ssize(undone));
    return preview;
}

/// Compares what the opponent has played with what the board shows: adds what is missing, takes back what is too much.
static void ShowPreview(GameplayContext& gameplay) {
    std::vector<PassInfo> played = gameplay.opponentPassesPreview().Value;
    std::ranges::reverse(played);
    const std::vector<PassInfo> shown = GetPassesOfCurrentMove(gameplay);
    // What waits in OpponentMove will still reach the board. Leaving it out would have the same
    // passes handed over twice.
    const std::vector<PassInfo> waiting =
        gameplay.hasOpponentMove() ? gameplay.opponentMove().Moves : std::vector<PassInfo>();
    const std::vector<PassInfo> known = Joined(shown, waiting);

    // Adding and taking back both work at the end of the list. That can't mend a difference
    // further in front, so nothing is changed then.
    if (!StartsWith(played, known) && !StartsWith(known, played))
        return Log().Warning("Can't apply new PassInfos because the received and current lists are conflicting");
    if (played.size() == known.size()) return;
    if (played.size() < shown.size()) {
        // With a, b, c shown and a, b played, c is undone. Several undone passes go out latest
        // first, the reverse of how they were played.
        std::vector<PassInfo> undone(shown.begin() + std::ssize(played), shown.end());
        std::ranges::reverse(undone);
        gameplay.ReplaceOpponentUndoMove(std::move(undone));
    }
    // Also runs after an undo: the start is then the end of played, and an empty OpponentMove
    // replaces passes that were waiting. With a shown and a, b, c played it holds b, c.
    gameplay.ReplaceOpponentMove(
        {played.begin() + static_cast<std::ptrdiff_t>(std::min(shown.size(), played.size())), played.end()});
}

/// Lets each side see the other's passes while they are being played, if the server has switched that on.
void ShowOpponentPassToggleableFeature(ecs::Feature& feature, Contexts& contexts) {
    GameplayContext& gameplay = contexts.gameplay();
    BackendContext& backend = contexts.backend();
    // The rules below are added to this inner feature and not to the outer one, otherwise the
    // switch wouldn't reach them.
    auto& passes = feature.Add<ToggleableFeature>(
        "Show Opponent Pass Feature", true, contexts.gameInfo(), GameInfoMatcher::Config(),
        [&](GameInfoEntity&) { return IsShowOpponentPassFeatureOn(contexts.gameInfo()); });

    // Both sending rules share the check for the player's move, which keeps the opponent's passes
    // from going back to the server. The lambda is a local, so the rules take it by value.
    const auto send = [&](gameplayhub::Method method, const PassComponent& pass) {
        if (IsMoveBy(gameplay, GameplayPlayerType::Player))
            MakeSimpleCall(backend, method, PreviewMoveInfo{SplitLongPasses({ToRecord(pass)})});
    };
    passes.On("SendPassToBackendSystem", gameplay, {GameplayMatcher::Pass()},
              [send](const GameplayEntity& step) { send(gameplayhub::Method::Pass, step.pass()); });
    passes.On("SendUndoToBackendSystem", contexts.cleanup(), {CleanupMatcher::Pass()},
              [send](const CleanupEntity& undone) { send(gameplayhub::Method::Undo, undone.pass()); });

    passes.On("OpponentPassHandleSystem", backend, {BackendMatcher::OpponentPass()}, [&](const BackendEntity& event) {
        if (!IsMoveBy(gameplay, GameplayPlayerType::Opponent)) return;
        // The preview is read afresh for each event, so a second event builds on what the first
        // has stored.
        std::vector<PassInfo> preview = CurrentPreview(gameplay);
        for (const PassInfo& pass : event.opponentPass().PassInfos) preview.insert(preview.begin(), pass);
        gameplay.ReplaceOpponentPassesPreview(std::move(preview));
    });
    // An undo outside the opponent's move is ignored and leaves the preview alone.
    passes.On("OpponentUndoHandleSystem", backend, {BackendMatcher::OpponentUndo()}, [&](const BackendEntity& event) {
        if (IsMoveBy(gameplay, GameplayPlayerType::Opponent))
            gameplay.ReplaceOpponentPassesPreview(Without(event.opponentUndo().PassInfos, CurrentPreview(gameplay)));
    });
    passes.On("ProcessOpponentMovesSystem", gameplay, {GameplayMatcher::OpponentPassesPreview()},
              [&] { ShowPreview(gameplay); });
}

}  // namespace game
