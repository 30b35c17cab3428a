/*
 * Runs the popups that end a match, one for a win and one for a loss, on a shared base. ViewEnable
 * collects the buttons, fills the texts and starts the Celebrate routine of the derived class,
 * which waits until the popup is in front before it launches the animations. Apart from that,
 * changes in the watched groups lead to Refresh, which decides which buttons show, which can be
 * pressed and which one is highlighted. The flags _isXpLaunched and _isPaid join the two paths:
 * data that comes before its step in the routine is held back, and later data is shown at once.
 */
#include "match_views/MatchResultPopupView.h"

#include <random>

#include "app/Timers.h"
#include "app/ViewsLookup.h"
#include "contexts/DI.h"
#include "contexts/Input.h"
#include "contexts/PlayWithFriends.h"
#include "contexts/Timers.h"
#include "engine/animation/Animator.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/Text.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/PlayerInfos.h"
#include "gameinfo/Profiles.h"
#include "match/MatchLevel.h"
#include "match/Turns.h"
#include "popups/MatchPopup.h"
#include "popups/PopupRequests.h"
#include "resources/ISoundManager.h"
#include "ui/particles/ParticlesSpawner.h"
#include "ui/widgets/XpProgressBarWithLevel.h"
#include "util/CounterComponent.h"
#include "util/Format.h"
#include "util/Logger.h"
#include "views/YouWonPopupView.h"

namespace game {

using namespace ViewsLookup::YouWonPopupView;

// The two popups further down name this type as their base, so their own tables list only the
// fields they add.
const engine::ComponentClass MatchResultPopupView::type =
    engine::Describe<MatchResultPopupView>("MatchResultPopupView",
                                           {{"score", &MatchResultPopupView::_score},
                                            {"win-type", &MatchResultPopupView::_winType},
                                            {"normal-win-type", &MatchResultPopupView::_normalWinType},
                                            {"reason", &MatchResultPopupView::_reason},
                                            {"coins", &MatchResultPopupView::_coins},
                                            {"xp", &MatchResultPopupView::_xp},
                                            {"progress", &MatchResultPopupView::_progress},
                                            {"xp-particles", &MatchResultPopupView::_xpParticles},
                                            {"player-name", &MatchResultPopupView::_playerName},
                                            {"player-portrait", &MatchResultPopupView::_playerPortrait},
                                            {"player-bubble", &MatchResultPopupView::_playerBubble},
                                            {"opponent-name", &MatchResultPopupView::_opponentName},
                                            {"opponent-portrait", &MatchResultPopupView::_opponentPortrait},
                                            {"opponent-bubble", &MatchResultPopupView::_opponentBubble},
                                            {"opponent-words", &MatchResultPopupView::_opponentWords},
                                            {"next-steps", &MatchResultPopupView::_nextSteps},
                                            {"sending-request", &MatchResultPopupView::_sendingRequest}},
                                           {}, &PopupView::type);

// Returns a copy, so a caller that keeps it in a local works with one steady state even if the
// component is replaced meanwhile.
MatchResultPopupComponent MatchResultPopupView::Result() const {
    return MatchResult ? MatchResult.Get<MatchResultPopupComponent>() : MatchResultPopupComponent();
}

void MatchResultPopupView::ViewEnable() {
    // The view can be enabled again for a later match, so the list is rebuilt and not extended.
    _buttons.clear();
    // Elements that the popup doesn't have are skipped, so the loops over _buttons meet only those
    // found here. A button needs a Selectable, which Refresh uses unchecked, while the Animator
    // may be absent.
    for (const int element : {PlayAgainButton, PlayWithNewOpponentButton, BackToLobbyButton, BackToChallengeButton,
                              DoubleOrNothingButton, CloseButton})
        if (engine::SceneObject* button = object().Find(ViewsLookup::GetElementNameById(element)))
            _buttons.push_back({element, *button, button->GetComponent<engine::Selectable>(),
                                button->GetComponent<engine::Animator>()});
    SetInteractAvailability(true);

    const MatchResultPopupComponent result = Result();
    // The opponent's points come first: a player with 3 against 1 reads "1-3".
    _score->text(Format("{0}-{1}", result.OpponentScore, result.PlayerScore));
    _winType->text(WinType());
    _reason->text(Reason());
    _xp->text(Format("+{0} XP", result.Xp));
    ShowPlayers();
    // Must be reset before the routine starts. If it were still true from the last match, points
    // that come early would be animated before the popup is in front.
    _isXpLaunched = false;
    StartRoutine(Celebrate());
}

// A closed match is tested first, so it hides whatever win type the result holds. The default
// covers a plain win as well as a result that isn't there yet.
std::string MatchResultPopupView::WinType() const {
    if (MatchIs(C().gameplay(), MatchStatus::GameClosed)) return "Called off, your bet is back";
    switch (Result().WinType) {
        case MatchWinType::Gammon: return "Gammon X2";
        case MatchWinType::Backgammon: return "Backgammon X3";
        default: return _normalWinType;
    }
}

// Looks up the reason in a table and picks the wording by which popup this is. MoveTimeOut, for
// example, reads "Your opponent's time ran out" in the popup for a win and "Your time ran out" in
// the one for a loss. Without a match result, or for a reason that has no row, the text is empty.
std::string MatchResultPopupView::Reason() const {
    using enum EndGameReason;
    struct Words {
        EndGameReason Reason;
        const char *Won, *Lost;
    };
    static constexpr Words All[] = {
        {NormalFinish, "You have borne off first", "Your opponent has borne off first"},
        {ChoseToLose, "Your opponent resigned", "You resigned"},
        {Disconnected, "Your opponent was away for too long", "You were away for too long"},
        {MoveTimeOut, "Your opponent's time ran out", "Your time ran out"},
        {MatchTimeOut, "Your opponent's time ran out", "Your time ran out"},
        {HackerInSetTurn, "Your opponent broke the rules", "Your last move didn't count"},
        {DeclineDoubleOffer, "Your opponent declined the double", "You declined the double"},
        {OpponentLeave, "Your opponent left the match", "You left the match"},
    };
    if (!C().gameplay().hasMatchResult()) return "";
    const auto* words = std::ranges::find(All, C().gameplay().matchResult().EndReason, &Words::Reason);
    if (words == std::end(All)) return "";
    return GetPopupAlias() == MatchPopup::EndGameYouWon ? words->Won : words->Lost;
}

void MatchResultPopupView::ShowPlayers() {
    const auto show = [](const GameInfoEntity* entity, engine::Text& name, engine::Image& portrait) {
        if (!entity) return;
        name.text(entity->playerInfo().Name);
        // Without an avatar the portrait keeps the sprite it has. A player without an entity keeps
        // the old name as well.
        if (entity->playerInfo().Avatar) portrait.sprite(entity->playerInfo().Avatar);
    };
    show(PlayerEntity(C().gameInfo()), *_playerName, *_playerPortrait);
    show(OpponentEntity(C().gameInfo()), *_opponentName, *_opponentPortrait);
}

// Undoes what Highlight has done: the choice is dropped, so the next showing picks anew, and the
// entity of the highlighted button is no longer kept from being destroyed.
void MatchResultPopupView::ViewDisable() {
    if (!IsEndMatchHighlightFeatureOn(C().gameInfo())) return;
    _highlighted = 0;
    if (C().input().hasHighlightedButton()) C().input().highlightedButtonEntity()->isDontDestroy(false);
}

void MatchResultPopupView::PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) {
    // A request to hide stops the particles before the base class acts on it.
    if (!request.Show) _xpParticles->Cancel();
    PopupView::PopupUpdated(request, popup);
    // Asked after the base call, so that it sees the state this call leaves behind. Refresh relies
    // on the buttons that ViewEnable has collected.
    if (isActiveAndEnabled()) Refresh();
}

// Reads everything anew from the contexts and takes nothing from the change that led here, so the
// groups can share it as their handler and it may run any number of times.
void MatchResultPopupView::Refresh() {
    const bool isSearching = IsTimerRunning(C().timers(), TimerName::MatchingTimeOut);
    for (const ButtonMap& button : _buttons) {
        button.ButtonGO->SetActive(IsVisible(button.Element));
        // A running search for an opponent locks all the buttons. Otherwise only the one for a new
        // opponent can be locked, once playing again has been initiated.
        button.Button->interactable(!isSearching &&
                                    !(button.Element == PlayWithNewOpponentButton && PlayAgainInitiated));
    }
    ShowBubbles();
    // The bubbles above follow the result at any stage, but the next steps and the highlight wait
    // until the end of the match has reached its last state.
    if (!IsIn(C().gameplay(), EndMatchState::Ended)) return;
    _nextSteps->SetBool("Show", true);
    // Has to follow the loop above, because Highlight chooses by the visibility and the
    // interactable state set there.
    if (!isSearching && IsEndMatchHighlightFeatureOn(C().gameInfo())) Highlight();
}

// The rules run from the strongest to the weakest, and the first that applies decides, so their
// order matters.
bool MatchResultPopupView::IsVisible(int element) {
    GameplayContext& gameplay = C().gameplay();
    // Decided before the test for the ended state, so this button alone can show earlier.
    if (element == PlayWithNewOpponentButton) return ShowPlayAgainButtonInEndGamePopup(C());
    if (!IsIn(gameplay, EndMatchState::Ended)) return false;

    const LevelInfoComponent* board = LevelInfo(gameplay);
    const bool isChallenge = board && board->IsChallenge;
    // In a challenge this leaves only the way back to the challenge, and even the close button is
    // hidden. Outside a challenge it hides just that one button and lets the others go on to the
    // switch.
    if (element == BackToChallengeButton || isChallenge) return element == BackToChallengeButton && isChallenge;

    const MatchResultPopupComponent result = Result();
    const bool isOver = HasBreakTheBoardEnded(C()), canPlayHere = IsAllowedToPlayNextRound(gameplay) && !isOver;
    switch (element) {
        case PlayAgainButton:
            // The button goes away while a request is being sent; ShowBubbles then shows the sign
            // for it instead.
            return canPlayHere && result.CanRematch && !result.IsOppoenentLeft && !result.IsSendingRequest;
        // Against a stranger this is the reverse of canPlayHere, so it never shows together with
        // the button to play again. In a match with a friend both can show.
        case BackToLobbyButton: return !canPlayHere || C().playWithFriends().isPlayWithFriend();
        case DoubleOrNothingButton: return !isOver && IsDoubleOrNothingFeatureOn(C().gameInfo());
        // Of the collected buttons only the close button gets this far.
        default: return true;
    }
}

void MatchResultPopupView::ShowBubbles() {
    GameplayContext& gameplay = C().gameplay();
    const MatchResultPopupComponent result = Result();
    const LevelInfoComponent* board = LevelInfo(gameplay);
    // Nobody speaks in a challenge or once the board has ended, whatever the result says.
    const bool canTalk = !(board && board->IsChallenge) && !HasBreakTheBoardEnded(C());
    // An opponent who leaves ends the asking, even if the request is still marked as being sent.
    const bool isAsking = canTalk && result.IsSendingRequest && !result.IsOppoenentLeft;
    _sendingRequest->SetActive(isAsking && IsAllowedToPlayNextRound(gameplay));
    _playerBubble->SetBool("Show", isAsking);
    _opponentBubble->SetBool("Show", canTalk && (result.IsOppoenentLeft || result.IsPlayAgainOffer));
    // Leaving wins over an offer: if the opponent has offered another game and then left, the
    // bubble shows the farewell. The words are set even while the bubble is hidden.
    _opponentWords->text(result.IsOppoenentLeft ? "Sorry, gotta go!" : "Let's play!");
}

/// Any of those that can, and always the same one.
void MatchResultPopupView::Highlight() {
    // One generator, seeded at the first use, serves both kinds of popup.
    static std::minstd_rand random{std::random_device()()};
    // The choice is made once and then kept, so that the highlight doesn't jump with each Refresh.
    // As 0 stands for no choice, no element of a button may be 0.
    if (!_highlighted) {
        std::vector<int> candidates;
        for (const ButtonMap& button : _buttons)
            if (button.ButtonGO->activeSelf() && button.Animator && button.Button->interactable())
                candidates.push_back(button.Element);
        // Leaves the choice open, so a later Refresh tries again when a button has become
        // available. It also keeps the modulo below from dividing by zero.
        if (candidates.empty()) return;
        // With three candidates, a random 7 gives index 1, the second of them.
        _highlighted = candidates[random() % candidates.size()];
        InputContext& input = C().input();
        // Makes the choice known outside the view by popup and button name. The entity is then
        // kept from being destroyed until ViewDisable releases it.
        input.ReplaceHighlightedButton(std::to_string(GetAliasId()),
                                       std::string(ViewsLookup::GetElementNameById(_highlighted)));
        input.highlightedButtonEntity()->isDontDestroy(true);
    }
    // Sets the flag to false on the others too, so no more than one button is highlighted.
    for (const ButtonMap& button : _buttons)
        if (button.Animator) button.Animator->SetBool("Highlight", button.Element == _highlighted);
}

/// The player may still be looking at something in front of it.
engine::Routine::Wait MatchResultPopupView::UntilInFront() const {
    // Asks for the alias of the derived class, so each popup waits for itself to be on top.
    return engine::Until([this] { return IsTopLayerPopup(C().popup(), GetPopupAlias()); });
}

/// The points may come after the result.
void MatchResultPopupView::UpdatedXpDelta() {
    constexpr float growth = 1.5f;
    // Also reached from LaunchXpAnimation, when the points may not be there yet. The group then
    // calls again on their arrival, and as _isXpLaunched is set by that time, the bar starts at
    // once.
    if (!XpDelta) return;
    _progress->InitProgressData(XpDelta.Get<PlayerXpDeltaComponent>(), growth);
    if (_isXpLaunched) _progress->AnimateProgress();
}

void MatchResultPopupView::LaunchXpAnimation() {
    // Must come before UpdatedXpDelta, which animates only when the flag is set. In the reverse
    // order, points that are already there would prepare the bar but not move it.
    _isXpLaunched = true;
    UpdatedXpDelta();
    if (Result().Xp)
        _xpParticles->Spawn();
    else
        Logger(typeid(*this)).Info("{0}.LaunchXpAnimation: no xp!", GetAliasName());
}

const engine::ComponentClass YouWonPopupView::type =
    engine::Describe<YouWonPopupView>("YouWonPopupView",
                                      {{"wallet", &YouWonPopupView::_wallet},
                                       {"coins-particles", &YouWonPopupView::_coinsParticles},
                                       {"start-delay", &YouWonPopupView::_startDelay}},
                                      {}, &MatchResultPopupView::type);

void YouWonPopupView::PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) {
    // The coins are stopped first, then the base class stops the XP particles and handles the
    // request.
    if (!request.Show) _coinsParticles->Cancel();
    MatchResultPopupView::PopupUpdated(request, popup);
}

/// The server has paid already. The wallet shows it when the coins arrive there.
engine::Routine YouWonPopupView::Celebrate() {
    constexpr double toRead = .5, flight = .7;
    constexpr float counting = .5f;
    // Coins and win type are read before the first wait, so the whole routine works with the same
    // values.
    const std::int64_t coins = Result().Coins;
    const MatchWinType type = Result().WinType;
    const bool isMultiplied = type == MatchWinType::Gammon || type == MatchWinType::Backgammon;
    // Cleared before the wallet is set back, so that a wallet update during the routine can't show
    // the coins early.
    _isPaid = false;
    // The balance already holds the win, so it is taken off for the start. With 1500 in the
    // account and 400 won, the wallet begins at 1100 and later counts up to 1500.
    _wallet->CountTo(Coins(C().playerData()) - coins, 0);
    // A multiplied win begins with the plain bet and counts up to the full sum after the delay;
    // any other shows its coins from the start.
    _coins->CountTo(isMultiplied ? CurrentBet(C().gameplay()) : coins, 0);
    co_await UntilInFront();
    if (isMultiplied) {
        co_await engine::Seconds(_startDelay);
        // The count isn't awaited. It lasts as long as the reading pause of 0.5 s, so it ends
        // about when the particles start.
        _coins->CountTo(coins, counting);
    }
    co_await engine::Seconds(toRead);
    _coinsParticles->Spawn();
    LaunchXpAnimation();
    co_await engine::Seconds(flight);
    // Set before the call, because UpdatedWallet does nothing without it.
    _isPaid = true;
    UpdatedWallet();
}

/// Quests and gifts may bring more.
void YouWonPopupView::UpdatedWallet() {
    constexpr float counting = .5f;
    if (_isPaid) _wallet->CountTo(Coins(C().playerData()), counting);
}

const engine::ComponentClass YouLostPopupView::type =
    engine::Describe<YouLostPopupView>("YouLostPopupView", {}, {}, &MatchResultPopupView::type);

// The sound and the coins don't wait for the popup to be in front, only the XP animation does. The
// coins are set without counting, as there is no flight to a wallet here.
engine::Routine YouLostPopupView::Celebrate() {
    constexpr double toRead = .5;
    C().dI().soundManager()->PlayOnce("bg_lose_cue", SoundGroup::SoundEffect);
    _coins->CountTo(Result().Coins, 0);
    co_await UntilInFront();
    co_await engine::Seconds(toRead);
    LaunchXpAnimation();
}

}  // namespace game
