/*
 * Shows the popup that offers two or three boards after a match, and acts on the taps in it. A
 * board card finds its location entity by order and takes that entity's index as its view id;
 * picture, jackpot and clicks are then matched by this id. A tap on a card runs through Play,
 * which checks that a tap counts now, that the board is known and that the bet can be paid. After
 * that it either closes the popup or leaves it up behind an input blocker, and in both cases it
 * asks for matching to start again on the chosen board.
 */
#include <cmath>

#include "app/DataGroup.h"
#include "app/Timers.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/GameResources.h"
#include "contexts/Gameplay.h"
#include "contexts/IncreaseBet.h"
#include "contexts/Popup.h"
#include "economy/store/OutOfCoinsCaseEnum.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "events/EventBadgeView.h"
#include "gameflow/CanPay.h"
#include "gameflow/MatchingFlow.h"
#include "gameinfo/LevelInfos.h"
#include "lobby/BoardCard.h"
#include "match/MatchLevel.h"
#include "popups/MatchPopup.h"
#include "popups/PopupRequests.h"
#include "popups/views/PopupView.h"
#include "resources/LevelResources.h"
#include "ui/input/HandleViewInputSystem.h"
#include "util/Format.h"
#include "util/Logger.h"
#include "util/Numbers.h"
#include "views/IncreaseBetLocationView.h"
#include "views/IncreaseBetPopupView.h"

/// After a match: the same board again, or one with a higher bet.
namespace game {
namespace {

using ObjectRef = engine::Ref<engine::SceneObject>;

class IncreaseBetPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return MatchPopup::IncreaseBetPopup; }

private:
    /// Two boards or three.
    void ViewEnable() override {
        // The count is read once, when the view is enabled. Cards and steps are paired by index,
        // so _steps needs at least as many entries as _cards.
        const std::size_t count = C().increaseBet().GetGroup(IncreaseBetMatcher::IncreaseBetLocation()).count();
        for (std::size_t i = 0; i < _cards.size(); ++i) {
            _cards[i]->SetActive(i < count);
            _steps[i]->SetActive(i < count);
        }
        // The first button belongs to the layout with two boards, the second to the one with
        // three. With a count of 3, i = 1 gives 1 + 2 == 3, so the second shows and the first
        // hides. With fewer than two boards no button shows.
        for (std::size_t i = 0; i < _closeButtons.size(); ++i) _closeButtons[i]->SetActive(i + 2 == count);
    }

    std::vector<ObjectRef> _cards, _steps, _closeButtons;
};

/// Its view id is the board's index.
class IncreaseBetLocationView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    // The filter reads _order when it is called, not when the group is built, so the value from
    // the scene field counts.
    DataGroup<IncreaseBetEntity, IncreaseBetLocationComponent> Location{
        *this, &IncreaseBetLocationView::UpdatedLocation, ecs::GroupEvent::Added,
        [this](const IncreaseBetEntity& board) { return board.increaseBetLocation().Order == _order; }};
    // ViewId gets its value in UpdatedLocation. Until then this filter and the jackpot's have no
    // board to compare with, which is why that method loads both groups again.
    DataGroup<GameResourcesEntity, LevelIconResourceComponent> Icon{
        *this, &IncreaseBetLocationView::UpdatedIcon, ecs::GroupEvent::Added,
        [this](const GameResourcesEntity& icon) { return icon.levelIconResource().LevelIndex == ViewId; }};
    DataGroup<GameInfoEntity, JackpotInfoComponent> JackpotInfo{
        *this, &IncreaseBetLocationView::UpdatedJackpot, AddedOrRemoved,
        [this](const GameInfoEntity& jackpot) { return jackpot.jackpotInfo().LevelId == ViewId; }};
    // There is no filter here, because the progress doesn't say which board it belongs to.
    // UpdatedProgress compares the start level with ViewId instead.
    DataGroup<GameResourcesEntity, BoardResourcesDownloadProgressComponent> Progress{
        *this, &IncreaseBetLocationView::UpdatedProgress, AddedOrRemoved};

private:
    void UpdatedLocation();
    void UpdatedIcon() { ShowPicture(Icon->Icon); }
    void UpdatedJackpot();
    void UpdatedProgress();
    // One board may be pictured in several places of the card; they change together.
    void ShowPicture(const engine::SpritePtr& picture) {
        for (const auto& place : _pictures) place->sprite(picture);
    }

    // Filled from the scene field "order"; it decides which of the offered boards this card stands
    // for.
    int _order = 0;
    std::vector<engine::Ref<engine::Image>> _pictures, _tables;
    engine::Ref<engine::Text> _name, _bet, _time, _doubles, _neededLevel, _jackpotAmount, _percent;
    ObjectRef _quest, _jackpot;
    std::vector<ObjectRef> _open, _lock;
    engine::Ref<engine::Slider> _loader;
};

}  // namespace

const engine::ComponentClass IncreaseBetPopupView::type =
    engine::Describe<IncreaseBetPopupView>("IncreaseBetPopupView",
                                           {{"cards", &IncreaseBetPopupView::_cards},
                                            {"steps", &IncreaseBetPopupView::_steps},
                                            {"close-buttons", &IncreaseBetPopupView::_closeButtons}},
                                           {}, &PopupView::type);

const engine::ComponentClass IncreaseBetLocationView::type =
    engine::Describe<IncreaseBetLocationView>("IncreaseBetLocationView",
                                              {{"order", &IncreaseBetLocationView::_order},
                                               {"pictures", &IncreaseBetLocationView::_pictures},
                                               {"tables", &IncreaseBetLocationView::_tables},
                                               {"board-name", &IncreaseBetLocationView::_name},
                                               {"bet", &IncreaseBetLocationView::_bet},
                                               {"time", &IncreaseBetLocationView::_time},
                                               {"doubles", &IncreaseBetLocationView::_doubles},
                                               {"unlock-level", &IncreaseBetLocationView::_neededLevel},
                                               {"open", &IncreaseBetLocationView::_open},
                                               {"lock", &IncreaseBetLocationView::_lock},
                                               {"quest", &IncreaseBetLocationView::_quest},
                                               {"jackpot", &IncreaseBetLocationView::_jackpot},
                                               {"jackpot-amount", &IncreaseBetLocationView::_jackpotAmount},
                                               {"loader", &IncreaseBetLocationView::_loader},
                                               {"percent", &IncreaseBetLocationView::_percent}},
                                              {}, &ReactiveViewBase::type);

// Fills the card anew from the level info of its board. It sets both sides of each switch, open
// and locked, so a card that showed another board before keeps nothing of its state.
void IncreaseBetLocationView::UpdatedLocation() {
    // This has to come first: the group filters, the level lookup and the id that a click carries
    // all depend on it.
    ViewId = Location->Index;
    const GameInfoEntity* entity = GetLevelInfo(C().gameInfo(), ViewId);
    if (!entity) return;
    const LevelInfoComponent& board = entity->levelInfo();
    _name->text(board.Name);
    _bet->text(ToPriceFormat(board.Bet));
    _time->text(Format("{0} sec", board.TimeForMove.totalSeconds()));
    _doubles->text(Format("X{0}", GetDoublesAmount(board.Bet, board.MaxBet)));
    // Both pictures are built from the same place name: a place "x" gives "boards/x-small" for the
    // tables and "places/x-card" for the card.
    for (const auto& table : _tables) table->sprite(engine::Sprite::Find("boards/" + PlaceOf(board) + "-small"));
    // Until the server's picture has come.
    ShowPicture(engine::Sprite::Find("places/" + PlaceOf(board) + "-card"));

    const bool isLocked = entity->hasLevelInfoLock();
    for (const ObjectRef& part : _open) part->SetActive(!isLocked);
    for (const ObjectRef& part : _lock) part->SetActive(isLocked);
    // The needed level is part of the lock component, so it may be read only when the lock is
    // there.
    if (isLocked) _neededLevel->text(Format("LEVEL {0}", entity->levelInfoLock().NeededLevel));
    _quest->SetActive(IsForTopQuest(C().gameInfo(), board));
    EventBadgeView::InitiateAll(object(), ViewId);

    // Their filters depend on the ViewId set above, so what they found earlier may belong to no
    // board or another one. This must stay below the local picture, or that one would cover the
    // picture from the server.
    for (DataGroupBase* ofThisBoard : std::initializer_list<DataGroupBase*>{&Icon, &JackpotInfo}) {
        ofThisBoard->Load();
        ofThisBoard->Tell();
    }
}

void IncreaseBetLocationView::UpdatedJackpot() {
    // The handler also runs when the jackpot is removed. The group is empty then, so the amount
    // may be read only behind the test.
    _jackpot->SetActive(static_cast<bool>(JackpotInfo));
    if (JackpotInfo) _jackpotAmount->text(ToBalanceFormat(JackpotInfo->Amount));
}

void IncreaseBetLocationView::UpdatedProgress() {
    GameFlowContext& gameFlow = C().gameFlow();
    // Every card hears of the same progress, but only the one whose board is about to start may
    // show it.
    const bool isChosen = gameFlow.hasStartLevel() && gameFlow.startLevel().LevelKey == ViewId;
    // At 0.5 the loader of the chosen card shows; at 1, or when the progress is removed, it hides.
    // This line stands before the return so that a removal hides it too.
    _loader->object().SetActive(isChosen && Progress && Progress->Value < 1);
    if (!Progress) return;
    _loader->value(Progress->Value);
    // Rounded, not cut off: 0.456 becomes 46%.
    _percent->text(Format("{0}%", std::lround(Progress->Value * 100)));
}

/// The result lies below: nobody waits there for a rematch any more.
static void TurnToNextMatch(PopupContext& popups) {
    // The popup of a won match is looked for first, then that of a lost one. With neither there is
    // nothing to change.
    PopupEntity* popup = GetPopupEntity(popups, MatchPopup::EndGameYouWon);
    if (!popup) popup = GetPopupEntity(popups, MatchPopup::YouLost);
    if (!popup) return;
    // A result that already says the opponent has left keeps its win type. Otherwise a copy is
    // changed and put back whole, so both fields change in one go.
    if (popup->hasMatchResultPopup() && !popup->matchResultPopup().IsOppoenentLeft) {
        MatchResultPopupComponent result = popup->matchResultPopup();
        result.IsOppoenentLeft = true;
        result.WinType = MatchWinType::Normal;
        popup->Put(result);
    }
    // Set even when the result itself stayed as it was.
    popup->isPopupUpdated(true);
}

static void Play(Contexts& contexts, const std::string& board) {
    GameFlowContext& gameFlow = contexts.gameFlow();
    Log().Info("HandleIncreaseBetLocationViewInputSystem.OnPlayPointerClick {0} {1}", gameFlow.hasStartLevel(), board);
    // Such taps are dropped without a word: the popup isn't the one showing, an earlier tap has
    // already set the blocker, or the matching timeout is running. The blocker keeps a quick
    // second tap from starting matching twice.
    if (!IsShowingNow(contexts.popup(), MatchPopup::IncreaseBetPopup) || gameFlow.isOpenLocationInputBlocker() ||
        IsTimerRunning(contexts.timers(), TimerName::MatchingTimeOut))
        return;
    const GameInfoEntity* known = GetLevelInfo(contexts.gameInfo(), board);
    if (!known) return Log().Error("OnLevelItemClick: Location with id: {0} not found!", board);
    // Both checks come before the first change, so when one fails this function has touched
    // neither popup nor matching.
    if (!CanPay(contexts, known->levelInfo().Bet, OutOfCoinsCaseEnum::IncreaseBet)) return;

    // May be null when no level is at hand; the choice then counts as a new board.
    const LevelInfoComponent* played = LevelInfo(contexts.gameplay());
    if (played && played->Index == board && BoardResourcesAvailable(contexts.gameResources(), board)) {
        ClosePopup(contexts.popup(), MatchPopup::IncreaseBetPopup);
    } else {
        // Another board, or one whose resources aren't there yet: the popup stays open so that its
        // loader can be seen, and the blocker stops further taps on cards and on the close button.
        gameFlow.isOpenLocationInputBlocker(true);
        contexts.increaseBet().isNewLevelPlayClicked(true);
    }
    TurnToNextMatch(contexts.popup());
    // The board is stored before the old matching flow is finished, so the choice is in place by
    // the time that flow ends.
    gameFlow.ReplaceRestartMatching(board);
    FinishMatchingFlow(contexts.matching());
}

// The click's view id is the board's index, as the card set it in UpdatedLocation, so Play can
// look the level up with it directly.
static const ViewInput card(ViewsLookup::IncreaseBetLocationViewName,
                            [](Contexts& contexts, HandleViewInputSystem& on) {
                                on.OnClick(ViewsLookup::IncreaseBetLocationView::Play,
                                           [&](const InputEventComponent& click) { Play(contexts, click.ViewId); });
                            });

static const ViewInput popup(ViewsLookup::IncreaseBetPopupViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::IncreaseBetPopupView::CloseButton, [&] {
        // Once another board has been chosen the popup can't be closed by hand, since matching has
        // already been told to restart.
        if (contexts.gameFlow().isOpenLocationInputBlocker()) return;
        contexts.increaseBet().isNewLevelPlayClicked(false);
        ClosePopup(contexts.popup(), MatchPopup::IncreaseBetPopup);
    });
});

}  // namespace game
