/*
 * Draws the collection popup: a scrolling list of checkers, the progress to the next one, and a
 * card with a front and a back for the selected one. Data groups on config, progress, player and
 * selection drive it. A tap on an item doesn't change the view directly; it replaces the selected
 * checker in the context, and the group's callback rebuilds the list and the card from there.
 * Items compare their own id with the current and the selected id they are given, and play their
 * animations accordingly.
 */
#include <algorithm>

#include "app/DataGroup.h"
#include "backend/records/Checker.h"
#include "backend/records/ConfigSignature.h"
#include "contexts/Checker.h"
#include "contexts/GameInfo.h"
#include "contexts/Popup.h"
#include "engine/animation/Animator.h"
#include "engine/animation/Tween.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Image.h"
#include "engine/ui/ScrollOptimizeView.h"
#include "engine/ui/ScrollSnap.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "match/GameplayPlayerType.h"
#include "popups/EventsPopup.h"
#include "popups/PopupRequests.h"
#include "popups/views/PopupView.h"
#include "util/Format.h"
#include "util/Numbers.h"

namespace game {
namespace {

using ImageRef = engine::Ref<engine::Image>;
using ObjectRef = engine::Ref<engine::SceneObject>;
using TextRef = engine::Ref<engine::Text>;

/// Each has its picture, and a border for the portrait of who has reached it.
void ShowChecker(engine::Image& image, int id, const std::string& part = "") {
    // Id 3 with the part "-border" gives "checkers/3-border". When no such sprite is found the
    // image is switched off, so that no empty picture is drawn.
    image.sprite(engine::Sprite::Find(Format("checkers/{0}{1}", id, part)));
    image.enabled(image.sprite() != nullptr);
}

// What one list item needs to draw itself. Both ids are the same for the whole list; an item finds
// its own state by comparing them with Config.Id.
struct CheckerInfo {
    Checker Config;
    int CurrentId;
    int SelectedId;
};

class CheckerItemView final : public ViewBase {
public:
    static const engine::ComponentClass type;

    void UpdateInfo(const CheckerInfo& info) {
        const Checker& checker = info.Config;
        // The view may be handed a different checker than before. Its arrow belonged to the old
        // one, so it goes at once, without the shrinking, and Select below starts from an
        // unselected state.
        if (std::exchange(_id, checker.Id) != checker.Id) HideArrow();
        ViewId = std::to_string(_id);
        ShowChecker(*_iconImage, _id);
        ShowChecker(*_borderImage, _id, "-border");
        _nameText->text(checker.Name);
        _starsCountText->text(std::to_string(checker.Stars));
        Select(_id == info.SelectedId);
        // With 5 as the current id, item 3 plays "Passed", 5 "Current" and 7 "Future". With 0,
        // before a checker is reached, positive ids are all "Future".
        object().GetComponent<engine::Animator>()->Play(_id == info.CurrentId  ? "Current"
                                                        : _id < info.CurrentId ? "Passed"
                                                                               : "Future");
    }

private:
    // An item that is switched off in the middle of a tween would otherwise come back with a
    // half-drawn arrow.
    void ViewDisable() override { HideArrow(); }
    void ButtonClick() { C().checker().ReplaceSelectedChecker(_id); }

    void HideArrow() {
        engine::CancelTweens(_arrowPlace->object());
        _arrow->object().SetActive(false);
        // Reset together with the arrow, or the next Select(true) would see no change and leave it
        // hidden.
        _isSelected = false;
    }

    /// The arrow springs up a moment after the tap, and shrinks away.
    void Select(bool isSelected) {
        // The list is rebuilt on progress and config changes too; without a change of selection
        // the arrow must not start again.
        if (std::exchange(_isSelected, isSelected) == isSelected) return;
        // Growing and shrinking write the same alpha and scale, so the earlier tween has to stop
        // first.
        engine::CancelTweens(_arrowPlace->object());
        const auto show = [this](float alpha, float scale) {
            _arrow->alpha(alpha);
            _arrow->transform().localScale({scale, scale, 1});
        };
        if (!isSelected) {
            // InBack first dips below zero, so the arrow swells a little above its full size
            // before it shrinks to nothing, while alpha falls evenly. It is switched off at the
            // end.
            const auto shrink = [=](float share) { show(1 - share, 1 - engine::Eased(engine::Ease::InBack, share)); };
            engine::StartTween(_arrowPlace->object(), {{.2f, shrink}}, [this] { _arrow->object().SetActive(false); });
            return;
        }
        constexpr float overshoot = 3, largest = 1.4f;
        // Scale runs from 1.4 to 1, and OutBack carries it past 1 before it settles. Alpha is full
        // after two thirds of the time, that is after 0.2 of 0.3 seconds. Switching on happens
        // here and not before the tween, so that a hidden arrow stays hidden during the pause.
        const auto spring = [=, this](float share) {
            _arrow->object().SetActive(true);
            show(std::min(share * 1.5f, 1.f),
                 engine::Lerp(largest, 1.f, engine::Eased(engine::Ease::OutBack, share, overshoot)));
        };
        // The step without a function is the pause of 0.2 seconds.
        engine::StartTween(_arrowPlace->object(), {{.2f, nullptr}, {.3f, spring}});
    }

    int _id = 0;
    bool _isSelected = false;
    ImageRef _iconImage, _borderImage, _arrow;
    TextRef _nameText, _starsCountText;
    engine::Ref<engine::Transform> _arrowPlace;
};

/// What a checker brings its owner.
class BenefitItemView final : public ViewBase {
public:
    static const engine::ComponentClass type;

    void UpdateInfo(const CheckerBenefit& benefit) {
        const bool isOnce = benefit.Type == CheckerBenefitType::OneTimeReward;
        // A one-time reward is an amount of coins, and the cast drops any fraction. Other benefits
        // are factors and keep theirs.
        _multiplierText->text(isOnce ? ToBalanceFormat(static_cast<std::int64_t>(benefit.Amount)) + " Coins"
                                     : Format("x{0} Multiplier", benefit.Amount));
        _descriptionText->text(benefit.Description);
        _iconImage->sprite(engine::Sprite::Find("benefits/" + ToText(benefit.Type)));
    }

private:
    ImageRef _iconImage;
    TextRef _multiplierText, _descriptionText;
};

/// The collection on its shelf. Beside it stands the one that the player has tapped, and on the back of its card what
/// it brings.
class CheckersPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return EventsPopup::CheckersPopup; }

private:
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override {
        PopupView::PopupUpdated(request, popup);
        // The closing popup keeps its place on the shelf.
        if (!request.Show) return;
        PlaceShelf();
    }

    /// It is laid out in this frame. A newcomer may have none of them yet.
    void PlaceShelf() {
        _placing = engine::Stage::current().After(0, [this] {
            // The index is the id less one, so ids are taken to count from 1 in list order:
            // checker 5 goes to index 4, and no checker gives -1, which is raised to 0. The check
            // for an empty list matters, because std::clamp is undefined when its upper bound,
            // here -1, lies below the lower one.
            if (_list->count() > 0) _snap->PlaceAt(std::clamp(CurrentId() - 1, 0, _list->count() - 1));
        });
    }

    // Zero stands for a player without progress.
    int CurrentId() const {
        return Progress ? static_cast<int>(Progress.Get<CheckersProgressComponent>().CheckersLevel) : 0;
    }

    void UpdatedProgress() {
        const auto& [total, amount, level] = Progress.Get<CheckersProgressComponent>();
        // Scrolls when the level has changed, but not for each match won, which would pull the
        // shelf away from where the player has moved it.
        if (std::exchange(_shownLevel, level) != level) PlaceShelf();
        // Takes the checkers to be sorted by rising id, with the highest at the back. Without a
        // config or checkers it stays false.
        const bool isLast =
            Config && !Config->Config->Checkers.empty() && CurrentId() >= Config->Config->Checkers.back().Id;
        // With 2 of 5 the text asks for 3 more matches and the bar stands at 0.4. Nothing is asked
        // when the amount has reached the total.
        _nextText->text(isLast           ? "The collection is complete"
                        : total > amount ? Format("Win {0} more {0:match|matches} for the next set", total - amount)
                                         : "");
        // A total of zero would divide by zero.
        _bar->value(total == 0 ? 0 : static_cast<float>(amount) / static_cast<float>(total));
        _checkerProgressText->text(Format("{0} / {1}", amount, total));
        ShowChecker(*_reached, CurrentId());
        // After the last checker there may be no picture for the next id; ShowChecker then hides
        // the image.
        ShowChecker(*_next, CurrentId() + 1);
        // The items and the card depend on the current id as well, so they are drawn again.
        UpdatedSelected();
    }

    void UpdatedSelected() {
        // Progress, player or selection may arrive before the config, and without it there is
        // nothing to list. The config's own arrival calls this again.
        if (!Config) return;
        const int selectedId = Selected ? Selected->Id : 0;
        const std::vector<Checker>& checkers = Config->Config->Checkers;
        std::vector<CheckerInfo> infos;
        for (const Checker& checker : checkers) infos.push_back({checker, CurrentId(), selectedId});
        // Who has none yet sees the first one that can be won.
        const auto selected = std::ranges::find(checkers, selectedId, &Checker::Id);
        // An id that isn't found, such as 0 for no selection, falls back to the first checker. The
        // check comes before, since front() of an empty vector is undefined.
        if (!checkers.empty()) ShowStatus(selected == checkers.end() ? checkers.front() : *selected);
        _list->InitScrollItems<CheckerItemView>(std::move(infos));
    }

    /// Who has reached a checker has a portrait in its colours.
    void ShowStatus(const Checker& checker) {
        const bool isCurrent = checker.Id == CurrentId();
        _avatar->SetActive(isCurrent);
        _smallChecker->object().SetActive(isCurrent);
        _bigChecker->object().SetActive(!isCurrent);
        // Both images get the picture, though just one of them is switched on above.
        for (const ImageRef& image : {_smallChecker, _bigChecker}) ShowChecker(*image, checker.Id);
        ShowChecker(*_border, checker.Id, "-border");
        // Without an avatar the portrait keeps the sprite it had.
        if (Player && Player->Avatar) _portrait->sprite(Player->Avatar);
        _nameText->text(checker.Name);
        _starsCountText->text(std::to_string(checker.Stars));
        _benefits->InitScrollItems<BenefitItemView>(checker.Benefits);
        // A checker without benefits has an empty back, so the card can't be turned.
        _turn->SetActive(!checker.Benefits.empty());
        // A new selection begins with the front of the card. Any other refresh that leads here
        // turns it back as well.
        ShowBenefits(false);
    }

    void ShowBenefits(bool isShown) {
        _profileStatus->SetActive(!isShown);
        _benefitsStatus->SetActive(isShown);
    }
    // The front's own active state tells which side is up, so no separate flag has to be kept in
    // step.
    void Turn() { ShowBenefits(_profileStatus->activeSelf()); }
    void Close() { ClosePopup(C().popup(), GetPopupAlias(), *this, true); }

    DataGroup<GameInfoEntity, ConfigComponent> Config{*this, &CheckersPopupView::UpdatedSelected};
    DataGroup<GameInfoEntity, CheckersProgressComponent> Progress{*this, &CheckersPopupView::UpdatedProgress};
    // Player infos exist for more than one side of a match; the filter picks the player's own, or
    // the portrait could be someone else's.
    DataGroup<GameInfoEntity, PlayerInfoComponent> Player{
        *this, &CheckersPopupView::UpdatedSelected, ecs::GroupEvent::Added,
        [](const GameInfoEntity& side) { return side.playerInfo().Type == GameplayPlayerType::Player; }};
    DataGroup<CheckerEntity, SelectedCheckerComponent> Selected{*this, &CheckersPopupView::UpdatedSelected};

    engine::Ref<engine::ScrollOptimizeView> _list, _benefits;
    engine::Ref<engine::ScrollSnap> _snap;
    engine::Ref<engine::Slider> _bar;
    TextRef _checkerProgressText, _nextText, _nameText, _starsCountText;
    ImageRef _reached, _next, _portrait, _border, _smallChecker, _bigChecker;
    ObjectRef _avatar, _profileStatus, _benefitsStatus, _turn;
    engine::Subscription _placing;
    // The level that the shelf was last placed for. It starts at 0, so the first progress with a
    // higher level places it.
    std::int64_t _shownLevel = 0;
};

const engine::ComponentClass CheckerItemView::type =
    engine::Describe<CheckerItemView>("CheckerItemView",
                                      {{"icon", &CheckerItemView::_iconImage},
                                       {"border", &CheckerItemView::_borderImage},
                                       {"checker-name", &CheckerItemView::_nameText},
                                       {"stars", &CheckerItemView::_starsCountText},
                                       {"arrow", &CheckerItemView::_arrow},
                                       {"arrow-place", &CheckerItemView::_arrowPlace}},
                                      {{"Select", &CheckerItemView::ButtonClick}}, &ViewBase::type);
const engine::ComponentClass BenefitItemView::type =
    engine::Describe<BenefitItemView>("BenefitItemView",
                                      {{"icon", &BenefitItemView::_iconImage},
                                       {"multiplier", &BenefitItemView::_multiplierText},
                                       {"description", &BenefitItemView::_descriptionText}},
                                      {}, &ViewBase::type);
// Ties the names on the left to the fields, and "Turn" and "Close" to the methods that the buttons
// call. A renamed key must be renamed wherever it is used to fill these fields.
const engine::ComponentClass CheckersPopupView::type = engine::Describe<CheckersPopupView>(
    "CheckersPopupView",
    {{"list", &CheckersPopupView::_list},
     {"snap", &CheckersPopupView::_snap},
     {"benefits", &CheckersPopupView::_benefits},
     {"bar", &CheckersPopupView::_bar},
     {"progress", &CheckersPopupView::_checkerProgressText},
     {"hint", &CheckersPopupView::_nextText},
     {"checker-name", &CheckersPopupView::_nameText},
     {"stars", &CheckersPopupView::_starsCountText},
     {"reached", &CheckersPopupView::_reached},
     {"next", &CheckersPopupView::_next},
     {"portrait", &CheckersPopupView::_portrait},
     {"border", &CheckersPopupView::_border},
     {"small-checker", &CheckersPopupView::_smallChecker},
     {"big-checker", &CheckersPopupView::_bigChecker},
     {"avatar", &CheckersPopupView::_avatar},
     {"status", &CheckersPopupView::_profileStatus},
     {"benefits-status", &CheckersPopupView::_benefitsStatus},
     {"turn", &CheckersPopupView::_turn}},
    {{"Turn", &CheckersPopupView::Turn}, {"Close", &CheckersPopupView::Close}}, &PopupView::type);

}  // namespace
}  // namespace game
