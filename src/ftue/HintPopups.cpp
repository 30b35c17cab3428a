/*
 * Defines the views of the hint popups and describes them to the engine by name. Most need nothing
 * beyond their alias and are plain instances of HintPopupView; the others add a text with the
 * player's level, a tracker tag, checker sprites or pages. Those with data hold a DataGroup, which
 * calls back into the view when its component changes, so the views themselves decide nothing
 * about when a hint comes or goes.
 */
#include "app/DataGroup.h"
#include "contexts/Ftue.h"
#include "contexts/GameResources.h"
#include "contexts/PlayerData.h"
#include "contexts/Popup.h"
#include "diagnostics/TransformTracker.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "gameinfo/Profiles.h"
#include "match/GameplayPlayerType.h"
#include "popups/FtuePopup.h"
#include "popups/MatchPopup.h"
#include "popups/PopupRequests.h"
#include "popups/views/PopupView.h"
#include "util/Format.h"

namespace game {
namespace {

/// It only shows and hides: what a hint says stands in its file, and when it comes in the table of hints.
template <PopupAlias Alias>
class HintPopupView : public PopupView {
public:
    // The alias is part of the type, so a hint without fields of its own needs no class, just
    // another instance of the template.
    PopupAlias GetPopupAlias() const override { return Alias; }
};

class FtueShowXpPopupView final : public HintPopupView<FtuePopup::FtueShowXp> {
public:
    static const engine::ComponentClass type;

private:
    // The text is put together when the view is enabled, so a level gained while it is open
    // doesn't show until the next time.
    void ViewEnable() override {
        _text->text(
            Format("You've reached level {0}. Play to increase your XP!\nMore XP = more unlocked boards & a "
                   "step closer to the top of the leaderboard!",
                   PlayerProfile(C().playerData()).level().Value));
    }

    engine::Ref<engine::Text> _text;
};

/// Over the result of a match, whichever it is.
class FtueRematchButtonPopupView final : public HintPopupView<FtuePopup::FtueRematch> {
    // One hint serves two result popups, whose rematch buttons carry different tags. Whatever
    // isn't a win showing right now is treated as a loss, and the trackers are retagged before the
    // base class handles the update.
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override {
        const bool hasWon = IsShowingNow(C().popup(), MatchPopup::EndGameYouWon);
        for (TransformTracker* tracker : object().GetComponentsInChildren<TransformTracker>(true))
            tracker->SearchingTag =
                hasWon ? TransformTag::YouWonPopupRematchButton : TransformTag::YouLostPopupRematchButton;
        PopupView::PopupUpdated(request, popup);
    }
};

/// Its pictures are checkers of one side, as they look in this match.
template <PopupAlias Alias, GameplayPlayerType Side>
class CheckerHintView final : public HintPopupView<Alias> {
public:
    // The filter lets through only the checkers of Side, so the hints for the player's moves and
    // the one for the opponent's turn can share this class and still show different sprites.
    DataGroup<GameResourcesEntity, CheckersResourcesComponent> Checkers{
        *this, &CheckerHintView::UpdatedCheckers, ecs::GroupEvent::Added,
        [](const GameResourcesEntity& set) { return set.checkersResources().GameplayPlayerType == Side; }};

    // A member rather than a free function, because it takes a pointer to a private field.
    static engine::ComponentClass Describe(const char* name) {
        return engine::Describe<CheckerHintView>(name, {{"checkers", &CheckerHintView::_checkers}}, {},
                                                 &PopupView::type);
    }

private:
    void UpdatedCheckers() {
        for (const auto& image : _checkers) image->sprite(Checkers->CheckerSprite);
    }

    std::vector<engine::Ref<engine::Image>> _checkers;
};

/// Page by page.
template <PopupAlias Alias>
class PagesHintView final : public HintPopupView<Alias> {
public:
    DataGroup<FtueEntity, FtuePageComponent> Page{*this, &PagesHintView::UpdatedPage};

    static engine::ComponentClass Describe(const char* name) {
        return engine::Describe<PagesHintView>(name,
                                               {{"steps", &PagesHintView::_steps},
                                                {"marks", &PagesHintView::_marks},
                                                {"back", &PagesHintView::_leftArrowButton},
                                                {"forward", &PagesHintView::_rightArrowButton}},
                                               {}, &PopupView::type);
    }

private:
    // Shows the step and the mark of the current page and hides the rest. With three steps last is
    // 2: page 0 has only the forward arrow, page 1 has both, page 2 only the one back.
    void UpdatedPage() {
        const int last = static_cast<int>(_steps.size()) - 1;
        for (int i = 0; i <= last; ++i) {
            _steps[i]->SetActive(i == Page->Number);
            _marks[i]->SetActive(i == Page->Number);
        }
        _leftArrowButton->SetActive(Page->Number > 0);
        _rightArrowButton->SetActive(Page->Number < last);
    }

    // Both lists are read with the same index, so there must be a mark for each step. The number
    // of steps has to agree with Pages in the table of hints, which decides after how many taps
    // the hint has been read.
    std::vector<engine::Ref<engine::SceneObject>> _steps, _marks;
    engine::Ref<engine::SceneObject> _leftArrowButton, _rightArrowButton;
};

// For hints that have no fields to fill; the parent type is PopupView, since HintPopupView isn't
// described itself.
template <PopupAlias Alias>
engine::ComponentClass Describe(const char* name) {
    return engine::Describe<HintPopupView<Alias>>(name, {}, {}, &PopupView::type);
}

// A new hint needs an entry here as well as a row in the table of hints. FtueShowXpPopupView is
// the exception, as it has its own static type below.
const engine::ComponentClass views[] = {
    Describe<FtuePopup::FtueShowCollect>("FtueCollectPopupView"),
    Describe<FtuePopup::FtueShowVirtualItemStore>("FtueVirtualItemStorePopupView"),
    Describe<FtuePopup::FtueInviteFriend>("FtueInviteFriendPopupView"),
    Describe<FtuePopup::FtueShowBuyButton>("FtueShowBuyButtonPopupView"),
    Describe<FtuePopup::FtueDoubleButtonPopup>("FtueDoubleButtonHighlightPopupView"),
    Describe<FtuePopup::FtueAcceptDoubleOfferPopup>("FtueAcceptDoubleOfferPopupView"),
    engine::Describe<FtueRematchButtonPopupView>("FtueRematchButtonPopupView", {}, {}, &PopupView::type),
    Describe<FtuePopup::FtueClickToRoll>("FtueClickToRollPopupView"),
    CheckerHintView<FtuePopup::FtueFirstMove, GameplayPlayerType::Player>::Describe(
        "FtueClickToPlayFirstMovePopupView"),
    CheckerHintView<FtuePopup::FtueSecondMove, GameplayPlayerType::Player>::Describe(
        "FtueClickToPlaySecondMovePopupView"),
    CheckerHintView<FtuePopup::FtueOpponentsTurn, GameplayPlayerType::Opponent>::Describe("FtueOpponentsTurnPopupView"),
    Describe<FtuePopup::FtueShowSpinWidget>("FtueShowSpinWidgetPopupView"),
    Describe<FtuePopup::FtueSpinWheelDaysInARow>("FtueStwShowDaysInARowPopupView"),
    Describe<FtuePopup::FtueSpinWheelInviteFriends>("FtueStwShowInviteFriendsPopupView"),
    Describe<FtuePopup::FtueSpinWheelCollectBonus>("FtueStwShowCollectPopupView"),
    PagesHintView<FtuePopup::FtueShowVaultButton>::Describe("FtueShowVaultButtonPopupView"),
    PagesHintView<FtuePopup::FtueAgainstTheClock>::Describe("FtueShowAgainstTheClockPopupView"),
};

}  // namespace

// As the initializer of a static member it may name the private field _text.
const engine::ComponentClass FtueShowXpPopupView::type = engine::Describe<FtueShowXpPopupView>(
    "FtueShowXpPopupView", {{"text", &FtueShowXpPopupView::_text}}, {}, &PopupView::type);

}  // namespace game
