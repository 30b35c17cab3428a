/*
 * Exchanges passes with the backend while a move is still being played. In the player's move,
 * passes and undos go out as hub calls. In the opponent's move, incoming passes and undos change
 * OpponentPassesPreview, and each change of that list makes ProcessOpponentMovesSystem compare it
 * with the board and write OpponentMove or OpponentUndoMove. The preview holds the newest pass
 * first, the lists for the board hold the oldest first, hence the reversals on the way.
 */
#include "match/ShowOpponentPassFeature.h"

#include <algorithm>

#include "backend/hubs/HubCalls.h"
#include "backend/records/PreviewMoveInfo.h"
#include "contexts/Cleanup.h"
#include "contexts/GameInfo.h"
#include "gameinfo/FeatureSwitches.h"
#include "match/MatchSystem.h"
#include "match/PassInfos.h"
#include "match/Turns.h"
#include "util/Collections.h"

namespace game {
namespace {

// The opponent's passes appear as Pass components too, so the filter has to ask whose move it is,
// or they would be sent back as the player's own.
class SendPassToBackendSystem final : public MatchSystem<GameplayEntity> {
public:
    explicit SendPassToBackendSystem(Contexts& contexts) : MatchSystem(contexts, {GameplayMatcher::Pass()}) {}

private:
    bool Filter(GameplayEntity& step) override {
        return step.hasPass() && IsMoveBy(_gameplay, GameplayPlayerType::Player);
    }

    void Execute(const Entities& steps) override {
        for (const GameplayEntity& step : steps)
            MakeSimpleCall(_contexts.backend(), gameplayhub::Method::Pass,
                           PreviewMoveInfo{SplitLongPasses({ToRecord(step.pass())})});
    }
};

// An undone pass is read from the cleanup context, while a played one comes from the gameplay
// context. The call carries the same kind of record and differs in the method.
class SendUndoToBackendSystem final : public MatchSystem<CleanupEntity> {
public:
    explicit SendUndoToBackendSystem(Contexts& contexts)
        : MatchSystem(contexts, contexts.cleanup(), {CleanupMatcher::Pass()}) {}

private:
    bool Filter(CleanupEntity& notice) override {
        return notice.hasPass() && IsMoveBy(_gameplay, GameplayPlayerType::Player);
    }

    void Execute(const Entities& notices) override {
        for (const CleanupEntity& notice : notices)
            MakeSimpleCall(_contexts.backend(), gameplayhub::Method::Undo,
                           PreviewMoveInfo{SplitLongPasses({ToRecord(notice.pass())})});
    }
};

/// The opponent's passes so far, the newest first.
std::vector<PassInfo> CurrentPreview(GameplayContext& gameplay) {
    return gameplay.hasOpponentPassesPreview() ? gameplay.opponentPassesPreview().Value : std::vector<PassInfo>();
}

// Events that arrive outside the opponent's move are dropped by the filter and don't touch the
// preview.
class OpponentPassHandleSystem final : public MatchSystem<BackendEntity> {
public:
    explicit OpponentPassHandleSystem(Contexts& contexts)
        : MatchSystem(contexts, contexts.backend(), {BackendMatcher::OpponentPass()}) {}

private:
    bool Filter(BackendEntity& event) override {
        return event.hasOpponentPass() && IsMoveBy(_gameplay, GameplayPlayerType::Opponent);
    }

    void Execute(const Entities& events) override {
        std::vector<PassInfo> preview = CurrentPreview(_gameplay);
        // Putting each pass in front keeps the newest first: a and then b added to an empty
        // preview give b, a.
        for (const BackendEntity& event : events)
            for (const PassInfo& pass : event.opponentPass().PassInfos) preview.insert(preview.begin(), pass);
        // Written once after all events of the batch, so the comparison with the board sees their
        // joint result.
        _gameplay.ReplaceOpponentPassesPreview(std::move(preview));
    }
};

class OpponentUndoHandleSystem final : public MatchSystem<BackendEntity> {
public:
    explicit OpponentUndoHandleSystem(Contexts& contexts)
        : MatchSystem(contexts, contexts.backend(), {BackendMatcher::OpponentUndo()}) {}

private:
    bool Filter(BackendEntity& event) override {
        return event.hasOpponentUndo() && IsMoveBy(_gameplay, GameplayPlayerType::Opponent);
    }

    /// After a contradiction only the whole move can put things right.
    void Execute(const Entities& events) override {
        std::vector<PassInfo> preview = CurrentPreview(_gameplay);
        // A failed undo empties the preview and ends the loop, as later undos have nothing left to
        // refer to. ProcessOpponentMovesSystem then finds nothing played and takes back all passes
        // that the board shows.
        for (const BackendEntity& event : events)
            if (!Undo(event.opponentUndo().PassInfos, preview)) {
                preview.clear();
                break;
            }
        _gameplay.ReplaceOpponentPassesPreview(std::move(preview));
    }

    bool Undo(std::vector<PassInfo> undone, std::vector<PassInfo>& preview) {
        // The undone passes come oldest first and are turned round to match the preview. With a
        // preview of c, b, a and an undo of b, c, the reversed list c, b is found at the front and
        // a remains.
        std::ranges::reverse(undone);
        if (!StartsWith(preview, undone)) {
            Log().Warning("Pass to undo {0} but last pass was {1}", JoinPasses(undone), JoinPasses(preview));
            return false;
        }
        preview.erase(preview.begin(), preview.begin() + std::ssize(undone));
        return true;
    }
};

/// Compares what the opponent has played with what the board shows: adds what is missing, takes back what is too much.
class ProcessOpponentMovesSystem final : public MatchSystem<GameplayEntity> {
public:
    explicit ProcessOpponentMovesSystem(Contexts& contexts)
        : MatchSystem(contexts, {GameplayMatcher::OpponentPassesPreview()}) {}

private:
    bool Filter(GameplayEntity& entity) override { return entity.hasOpponentPassesPreview(); }

    void Execute(const Entities&) override {
        std::vector<PassInfo> played = _gameplay.opponentPassesPreview().Value;
        std::ranges::reverse(played);
        const std::vector<PassInfo> shown = GetPassesOfCurrentMove(_gameplay);
        // Passes already handed over in OpponentMove but not yet on the board count as known,
        // otherwise they would look missing.
        const std::vector<PassInfo> waiting =
            _gameplay.hasOpponentMove() ? _gameplay.opponentMove().Moves : std::vector<PassInfo>();
        const std::vector<PassInfo> known = Joined(shown, waiting);

        // One list has to be the beginning of the other. If they differ at some place, neither
        // adding nor taking back at the end could make them equal, so the board is left as it is.
        if (!StartsWith(played, known) && !StartsWith(known, played))
            return Log().Warning("Can't apply new PassInfos because the received and current lists are conflicting");
        // One being the beginning of the other, equal length means equal content.
        if (played.size() == known.size()) return;
        if (played.size() < shown.size()) {
            // Everything beyond the played passes is taken back, the latest first: with a, b, c
            // shown and a played, the undo is c, b.
            std::vector<PassInfo> undone(shown.begin() + std::ssize(played), shown.end());
            std::ranges::reverse(undone);
            _gameplay.ReplaceOpponentUndoMove(std::move(undone));
        }
        // Replaces the waiting list as a whole, so it starts after what the board shows. With a, b
        // shown, c waiting and a, b, c, d played, it becomes c, d. With fewer played than shown
        // the minimum makes it empty, which also drops passes that were still waiting.
        _gameplay.ReplaceOpponentMove(
            {played.begin() + static_cast<std::ptrdiff_t>(std::min(shown.size(), played.size())), played.end()});
    }
};

}  // namespace

// The config triggers the switch, and IsShowOpponentPassFeatureOn decides. The lambda keeps a
// reference to the contexts, so they have to outlive this feature.
ShowOpponentPassToggleableFeature::ShowOpponentPassToggleableFeature(Contexts& contexts)
    : ToggleableFeature("Show Opponent Pass Feature", true, contexts.gameInfo(), {GameInfoMatcher::Config()},
                        [&contexts](GameInfoEntity&) { return IsShowOpponentPassFeatureOn(contexts.gameInfo()); }) {
    Add<SendPassToBackendSystem>(contexts);
    Add<SendUndoToBackendSystem>(contexts);
    Add<OpponentPassHandleSystem>(contexts);
    Add<OpponentUndoHandleSystem>(contexts);
    Add<ProcessOpponentMovesSystem>(contexts);
}

}  // namespace game
