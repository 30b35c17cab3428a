#include "app/DataGroup.h"
#include "backend/Ask.h"
#include "backend/requests/DoubleOrNothingRequest.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Gameplay.h"
#include "contexts/Input.h"
#include "contexts/Popup.h"
#include "ecs/Systems.h"
#include "engine/animation/Animator.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Routine.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Text.h"
#include "gameflow/GameStates.h"
#include "match_views/DiceView.h"
#include "popups/MatchPopup.h"
#include "popups/PopupRequests.h"
#include "popups/views/PopupView.h"
#include "resources/ISoundManager.h"
#include "resources/SoundsEnum.h"
#include "ui/input/HandleViewInputSystem.h"
#include "util/CounterComponent.h"
#include "util/Numbers.h"
#include "views/DoubleOrNothingOfferPopupView.h"
#include "views/DoubleOrNothingResultPopupView.h"

/// What was won in a match is staked on one throw against the house.
namespace game {
namespace {

using TextRef = engine::Ref<engine::Text>;

class DoubleOrNothingOfferPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return MatchPopup::DoubleOrNothingOffer; }

private:
    void ViewEnable() override {
        if (!C().gameplay().hasDoubleOrNothingBet()) return;
        const std::int64_t stake = C().gameplay().doubleOrNothingBet().Coins;
        _stake->text(ToPriceFormat(stake));
        _prize->text(ToPriceFormat(2 * stake));
    }

    TextRef _stake, _prize;
};

/// The player's dice fall on the right, those of the house on the left.
class DoubleOrNothingDicePopupView final : public PopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return MatchPopup::DoubleOrNothingDice; }

    DataGroup<GameplayEntity, DoubleOrNothingDiceDropComponent> DiceDrop{
        *this, &DoubleOrNothingDicePopupView::UpdatedDoubleOrNothingDiceDrop};

private:
    void ViewEnable() override {
        for (const TextRef& total : {_yourTotal, _houseTotal}) total->text("");
        for (const auto& dice : {_yourDice, _houseDice}) dice->object().SetActive(false);
    }

    void UpdatedDoubleOrNothingDiceDrop() {
        const auto [isPlayer, first, second] = DiceDrop.Get<DoubleOrNothingDiceDropComponent>();
        const engine::Vector2 outside(isPlayer ? -420 : 420, 60);
        StartRoutine((isPlayer ? _yourDice : _houseDice)->Throw({first, second}, outside, {}));
        StartRoutine(ShowTotal(isPlayer ? *_yourTotal : *_houseTotal, first + second));
    }

    static engine::Routine ShowTotal(engine::Text& label, int total) {
        co_await engine::Seconds(1);
        label.text(std::to_string(total));
    }

    engine::Ref<DiceView> _yourDice, _houseDice;
    TextRef _yourTotal, _houseTotal;
};

class DoubleOrNothingResultPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return MatchPopup::DoubleOrNothingResult; }

private:
    void ViewEnable() override {
        constexpr float counting = 3;
        GameplayContext& gameplay = C().gameplay();
        if (!gameplay.hasDoubleOrNothingBet() || !gameplay.hasDoubleOrNothingResult()) return;
        const std::int64_t stake = gameplay.doubleOrNothingBet().Coins;
        const bool isWin = gameplay.doubleOrNothingResult().IsWin;
        _title->text(isWin ? "You won!" : "You lost!");
        _words->text(isWin ? "It's all yours:" : "It goes to the dealer:");
        _coins->CountTo(isWin ? stake : -stake, 0);
        if (isWin) _coins->CountTo(2 * stake, counting);
        _playAgain->SetActive(isWin);
        _back->text(isWin ? "Take the coins" : "Lobby");
        _scales->SetBool("IsWin", isWin);
    }

    TextRef _title, _words, _back;
    engine::Ref<CounterComponent> _coins;
    engine::Ref<engine::SceneObject> _playAgain;
    engine::Ref<engine::Animator> _scales;
};

}  // namespace

const engine::ComponentClass DoubleOrNothingOfferPopupView::type = engine::Describe<DoubleOrNothingOfferPopupView>(
    "DoubleOrNothingOfferPopupView",
    {{"stake", &DoubleOrNothingOfferPopupView::_stake}, {"prize", &DoubleOrNothingOfferPopupView::_prize}}, {},
    &PopupView::type);
const engine::ComponentClass DoubleOrNothingDicePopupView::type =
    engine::Describe<DoubleOrNothingDicePopupView>("DoubleOrNothingDicePopupView",
                                                   {{"your-dice", &DoubleOrNothingDicePopupView::_yourDice},
                                                    {"your-total", &DoubleOrNothingDicePopupView::_yourTotal},
                                                    {"house-dice", &DoubleOrNothingDicePopupView::_houseDice},
                                                    {"house-total", &DoubleOrNothingDicePopupView::_houseTotal}},
                                                   {}, &PopupView::type);
const engine::ComponentClass DoubleOrNothingResultPopupView::type =
    engine::Describe<DoubleOrNothingResultPopupView>("DoubleOrNothingResultPopupView",
                                                     {{"title", &DoubleOrNothingResultPopupView::_title},
                                                      {"words", &DoubleOrNothingResultPopupView::_words},
                                                      {"coins", &DoubleOrNothingResultPopupView::_coins},
                                                      {"play-again", &DoubleOrNothingResultPopupView::_playAgain},
                                                      {"back", &DoubleOrNothingResultPopupView::_back},
                                                      {"scales", &DoubleOrNothingResultPopupView::_scales}},
                                                     {}, &PopupView::type);

/// Whether the throw has counted isn't known: the purse will tell.
static void GiveUp(Contexts& contexts) {
    ShowWaiting(contexts.popup(), false);
    ReturnToLobby(contexts.gameFlow());
    contexts.gameInfo().isCoinsUpdate(true);
    ShowInfoModalPopup(contexts.popup(), "No answer came. Your purse shows what is yours.", "No throw", "OK");
}

static void Throw(Contexts& contexts) {
    if (!ClosePopup(contexts.popup(), MatchPopup::DoubleOrNothingOffer)) return;
    ShowWaiting(contexts.popup(), true);
    const DoubleOrNothingRequest request{.MatchId = contexts.gameplay().match().Id};
    const auto onAnswer = [&contexts](const auto* answer) {
        if (!answer) return GiveUp(contexts);
        ShowWaiting(contexts.popup(), false);
        contexts.input().CreateEntity().AddWebDoubleOrNothing(answer->Result);
    };
    AskAndWait(contexts, request, onAnswer, SecondsToWait);
}

static void PlaySound(Contexts& contexts, const char* sound) {
    contexts.dI().soundManager()->PlayOnce(sound, SoundGroup::SoundEffect);
}

static void ShowThrow(Contexts& contexts, bool isPlayer, const std::array<int, 2>& dices) {
    PlaySound(contexts, SoundsEnum::DiceRollSoundId);
    contexts.gameplay().CreateEntity().AddDoubleOrNothingDiceDrop(isPlayer, dices[0], dices[1]);
}

/// Two throws decide: the player's, then the dealer's. All times count from when the popup shows.
static engine::Subscriptions ShowThrows(Contexts& contexts) {
    engine::Subscriptions steps;
    const auto after = [&steps](double seconds, std::function<void()> action) {
        steps += engine::Stage::current().After(seconds, std::move(action));
    };
    PlaySound(contexts, SoundsEnum::DrumRollEnding);
    const DoubleOrNothingResultComponent result = contexts.gameplay().doubleOrNothingResult();
    after(1, [&contexts, result] { ShowThrow(contexts, true, result.PlayerDices); });
    after(3, [&contexts, result] { ShowThrow(contexts, false, result.DealerDices); });
    after(6, [&contexts] { ClosePopup(contexts.popup(), MatchPopup::DoubleOrNothingDice); });
    after(6.2, [&contexts] {
        for (GameplayEntity& dices :
             contexts.gameplay().GetGroup(GameplayMatcher::DoubleOrNothingDiceDrop()).entities())
            dices.Destroy();
    });
    after(6.5, [&contexts] { OpenPopup(contexts.popup(), MatchPopup::DoubleOrNothingResult); });
    return steps;
}

void DoubleOrNothingPopupFeature(ecs::Feature& popups, Contexts& contexts) {
    auto& steps = popups.Keep<engine::Subscriptions>();
    popups.On("PopupDoubleOrNothingSystem", contexts.popup(), {PopupMatcher::PopupShowing()},
              [&](const PopupEntity& popup) {
                  if (!popup.hasPopupRequest() || popup.popupRequest().Alias != MatchPopup::DoubleOrNothingDice ||
                      !contexts.gameplay().hasDoubleOrNothingResult())
                      return;
                  steps.End();
                  steps = ShowThrows(contexts);
              });
}

/// The lobby opens when the popup has closed.
static void Leave(Contexts& contexts, PopupAlias popup) {
    if (ClosePopup(contexts.popup(), popup)) contexts.gameplay().isDoubleOrNothingComplete(true);
}

static void DoubleAgain(Contexts& contexts) {
    if (ClosePopup(contexts.popup(), MatchPopup::DoubleOrNothingResult))
        contexts.gameplay().ReplaceDoubleOrNothingBet(2 * contexts.gameplay().doubleOrNothingBet().Coins);
}

static const ViewInput offer(ViewsLookup::DoubleOrNothingOfferPopupViewName,
                             [](Contexts& contexts, HandleViewInputSystem& on) {
                                 using namespace ViewsLookup::DoubleOrNothingOfferPopupView;
                                 on.OnClick(Bet, [&] { Throw(contexts); });
                                 on.OnClick(CloseButton, [&] { Leave(contexts, MatchPopup::DoubleOrNothingOffer); });
                             });

static const ViewInput result(ViewsLookup::DoubleOrNothingResultPopupViewName,
                              [](Contexts& contexts, HandleViewInputSystem& on) {
                                  using namespace ViewsLookup::DoubleOrNothingResultPopupView;
                                  on.OnClick(PlayAgain, [&] { DoubleAgain(contexts); });
                                  for (const int element : {Back, CloseButton})
                                      on.OnClick(element, [&] { Leave(contexts, MatchPopup::DoubleOrNothingResult); });
                              });

}  // namespace game
