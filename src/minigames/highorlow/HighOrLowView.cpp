/*
 * Shows the dice game to the player: the bet, what a high or a low guess would win, and two pairs
 * of dice that tumble before they give their sum. Changes in the HighOrLow context call the
 * Updated methods, which write texts, throw dice and refresh the keys through ShowKeys. Clicks go
 * the other way: the handlers at the end put a new bet or create an entity for the play, and touch
 * no view. High and low can be chosen only after the dice of the house have landed.
 */
#include "app/DataGroup.h"
#include "contexts/DI.h"
#include "engine/animation/Tween.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/Text.h"
#include "minigames/highorlow/HolBet.h"
#include "resources/ISoundManager.h"
#include "resources/SoundsEnum.h"
#include "ui/input/HandleViewInputSystem.h"
#include "util/Format.h"
#include "util/Numbers.h"
#include "views/HighOrLowView.h"

namespace game {
namespace {

/// A pair of dice in the tray, and their sum.
class HolDiceView final : public engine::Component {
public:
    static const engine::ComponentClass type;

    // Tweens are cancelled first: one still running on this object would go on changing dice that
    // are hidden now.
    void Clear() {
        engine::CancelTweens(object());
        _pair->SetActive(false);
        _sum->text("");
    }

    /// They tumble and lie still; then their sum is known.
    void Throw(int left, int right, std::function<void()> landed) {
        constexpr float tumbling = .7f, lying = .3f;
        Clear();
        _pair->SetActive(true);
        _sum->text("?");
        Contexts::sharedInstance().dI().soundManager()->PlayOnce(SoundsEnum::DiceRollSoundId, SoundGroup::SoundEffect);
        // Two steps: .7 s of changing pictures, then .3 s without a change function, in which the
        // dice just lie. The sum and landed wait for the end of both.
        engine::StartTween(
            object(),
            {{.seconds = tumbling, .change = [=, this](float share) { Tumble(left, right, share); }}, {lying, {}}},
            [this, left, right, landed = std::move(landed)] {
                Lay(left, right);
                landed();
            });
    }

    // Throw ends here, and UpdatedHouse calls it alone to put back dice without a throw. A share
    // of 1 makes Show take the lying pictures.
    void Lay(int left, int right) {
        _pair->SetActive(true);
        Tumble(left, right, 1);
        _sum->text(std::to_string(left + right));
    }

private:
    void Tumble(int left, int right, float share) {
        Show(*_left, left, share, 0);
        Show(*_right, right, share, 3);
    }

    /// The pictures of a tumbling die have room to turn in.
    static void Show(engine::Image& die, int face, float share, int offset) {
        constexpr float size = 144, room = 1.5f;
        constexpr int pictures = 6, turns = 14;
        const bool isLying = share >= 1;
        // The offset keeps the two dice from showing the same picture. At a share of .5 the left
        // one has 1 + 7 % 6 = 2, the right one 1 + 10 % 6 = 5.
        const int picture = 1 + (static_cast<int>(share * turns) + offset) % pictures;
        die.sprite(
            engine::Sprite::Find(isLying ? Format("dice/ivory-{0}", face) : Format("dice/ivory-tumble-{0}", picture)));
        // Set together with the picture: 144 * 1.5 = 216 while tumbling, 144 once the die lies.
        die.transform().size(engine::Vector2(size, size) * (isLying ? 1 : room));
    }

    engine::Ref<engine::SceneObject> _pair;
    engine::Ref<engine::Image> _left, _right;
    engine::Ref<engine::Text> _sum;
};

class HighOrLowView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    // Starts from empty trays, but leaves _known alone: UpdatedHouse compares it with the dice to
    // tell whether their throw was already seen to its end.
    void ViewEnable() override {
        _isHouseKnown = false;
        _isBack = true;
        _house->Clear();
        _player->Clear();
        ShowKeys();
    }

    void UpdatedBet() {
        _bet->text(ToBalanceFormat(Bets->Bet));
        ShowKeys();
    }

    void UpdatedWin() {
        _winHigh->text(ToBalanceFormat(Win->High));
        _winLow->text(ToBalanceFormat(Win->Low));
    }

    /// Who doesn't know them yet can't choose. Who comes back finds them as they lay.
    void UpdatedHouse() {
        const std::pair dice(House->Dice1, House->Dice2);
        // Runs at once after Lay, or later as the landed callback of Throw; so the dice are
        // captured by value.
        const auto know = [this, dice] {
            _known = dice;
            _isHouseKnown = true;
            ShowKeys();
        };
        _isHouseKnown = false;
        ShowKeys();
        // The exchange stands first, so the flag is spent even if the dice differ. When 3 and 4
        // are followed by a new 3 and 4 while the view stays open, they are thrown like any
        // others.
        if (std::exchange(_isBack, false) && _known == dice) {
            _house->Lay(dice.first, dice.second);
            know();
        } else {
            _house->Throw(dice.first, dice.second, know);
        }
    }

    void UpdatedPlayer() {
        // The group reports removal as well, and then there are no dice to read.
        if (!Player) return _player->Clear();
        _player->Throw(Player->Dice1, Player->Dice2,
                       [] { C().highOrLow().CreateEntity().isPlayerDiceAnimationCompleted(true); });
    }

    void ShowKeys() {
        HighOrLowContext& game = C().highOrLow();
        const bool isPlaying = game.isPlayHolInProgress();
        _up->interactable(!isPlaying && CanStep(game, 1));
        _down->interactable(!isPlaying && CanStep(game, -1));
        // A choice needs the landed dice of the house, a known win and no play under way. Steps of
        // the bet don't wait for the dice.
        for (const auto& stone : {_high, _low})
            stone->interactable(!isPlaying && _isHouseKnown && game.hasPotentialWin());
    }

    DataGroup<HighOrLowEntity, BetsCalculatedComponent> Bets{*this, &HighOrLowView::UpdatedBet};
    DataGroup<HighOrLowEntity, PotentialWinComponent> Win{*this, &HighOrLowView::UpdatedWin};
    DataGroup<HighOrLowEntity, OpponentDicesComponent> House{*this, &HighOrLowView::UpdatedHouse};
    DataGroup<HighOrLowEntity, PlayerDicesComponent> Player{*this, &HighOrLowView::UpdatedPlayer, AddedOrRemoved};
    DataGroup<HighOrLowEntity, PlayHolInProgressComponent> Play{*this, &HighOrLowView::ShowKeys, AddedOrRemoved};

    engine::Ref<HolDiceView> _house, _player;
    engine::Ref<engine::Text> _bet, _winHigh, _winLow;
    engine::Ref<engine::Selectable> _up, _down, _high, _low;
    std::pair<int, int> _known;
    bool _isHouseKnown = false, _isBack = false;
};

const engine::ComponentClass HolDiceView::type =
    engine::Describe<HolDiceView>("HolDiceView", {{"pair", &HolDiceView::_pair},
                                                  {"left", &HolDiceView::_left},
                                                  {"right", &HolDiceView::_right},
                                                  {"sum", &HolDiceView::_sum}});
const engine::ComponentClass HighOrLowView::type =
    engine::Describe<HighOrLowView>("HighOrLowView",
                                    {{"house", &HighOrLowView::_house},
                                     {"player", &HighOrLowView::_player},
                                     {"bet", &HighOrLowView::_bet},
                                     {"win-high", &HighOrLowView::_winHigh},
                                     {"win-low", &HighOrLowView::_winLow},
                                     {"up", &HighOrLowView::_up},
                                     {"down", &HighOrLowView::_down},
                                     {"high", &HighOrLowView::_high},
                                     {"low", &HighOrLowView::_low}},
                                    {}, &ReactiveViewBase::type);

const ViewInput input(ViewsLookup::HighOrLowViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    using namespace ViewsLookup::HighOrLowView;
    HighOrLowContext& game = contexts.highOrLow();
    const auto step = [&](int direction) {
        // Checks again what ShowKeys checks, so a click that comes through at the wrong time
        // changes nothing. The direction is copied, as the handler outlives this call.
        return [&game, direction] {
            if (!game.isPlayHolInProgress() && CanStep(game, direction))
                game.Put(Step(game.betsCalculated(), direction));
        };
    };
    on.OnClick(BetStepDownButton, step(-1));
    on.OnClick(BetStepUpButton, step(1));
    // The flag is true for low and false for high.
    on.OnClick(HighButton, [&] { game.CreateEntity().AddPlayHol(false); });
    on.OnClick(LowButton, [&] { game.CreateEntity().AddPlayHol(true); });
});

}  // namespace
}  // namespace game
