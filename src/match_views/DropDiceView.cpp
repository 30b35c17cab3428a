/*
 * Plays a dice roll from the shaken cup to dice at rest, driven by changes in the gameplay and
 * virtual item contexts. A roll request or a cup animation shakes the cup, ShowDiceDrop leads to
 * ThrowDice, and Roll raises isDiceDropped once the throw has ended. A new move order or Hide
 * lowers that flag again. The steps are routines on one view, so handlers call StopRoutines before
 * they start the next, or an old shake would go on beneath the throw. Mark then shows on the dice
 * what is left to play.
 */
#include <array>
#include <cmath>
#include <limits>

#include "app/DataGroup.h"
#include "contexts/DI.h"
#include "contexts/GameInfo.h"
#include "contexts/Gameplay.h"
#include "contexts/VirtualItems.h"
#include "economy/virtual_items/VirtualItems.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/assets/AssetBundle.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Routine.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Image.h"
#include "gameinfo/FeatureSwitches.h"
#include "match/Turns.h"
#include "match_views/DiceView.h"
#include "resources/ISoundManager.h"
#include "resources/SoundsEnum.h"

namespace game {
namespace {

using engine::Vector2;

// Gives the bundle of the first cup in use, or null when no cup is in use or the cups feature is
// off. SetCup takes null as a wish for the leather cup.
engine::AssetBundlePtr OwnCup(Contexts& contexts) {
    for (const GameInfoEntity& entity : contexts.gameInfo().GetGroup(GameInfoMatcher::VirtualItem()).entities()) {
        const VirtualItemComponent& item = entity.virtualItem();
        if (item.Category == Categories::Cups && item.IsInUse && IsEngineCupsFeatureOn(contexts.gameInfo()))
            return FindItemBundle(contexts.virtualItems(), item.Id);
    }
    return nullptr;
}

/// Throws the dice of the side that moves: the player's from the cup onto the right half of the board, the opponent's
/// onto the left one. When they lie still, the match goes on. The inn lends its cup to a player who has none.
class DropDiceView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    // Roll moves the view to the front of its siblings and needs this index to put it back.
    void ViewAwake() override { _order = object().siblingIndex(); }

    void ViewEnable() override {
        constexpr auto whileEnabled = ObserveFlags::DisposeOnDisable;
        // Starts from a known state: no routine running, dice hidden, cup upright and the dropped
        // flag down.
        Hide();
        DiceView::Prepare(nullptr);
        SubscribeEntityWithComponents(
            GameplayMatcher::ShowDiceDrop(), [this](GameplayEntity&) { ThrowDice(); }, whileEnabled);
        SubscribeEntityWithComponents(
            GameplayMatcher::MakeDiceRoll(),
            [this](GameplayEntity&) {
                StopRoutines();
                // Until the server has rolled.
                StartRoutine(ShakeCup(std::numeric_limits<float>::infinity()));
            },
            whileEnabled);
        SubscribeEntityWithComponents(
            VirtualItemsMatcher::CupsAnimation(),
            [this](VirtualItemsEntity& entity) {
                // ShowCup ends by writing this component with the flag set, which comes back here.
                // Without this return the shaking would start over again and again.
                if (entity.cupsAnimation().IsDiceReadyToThrow) return;
                StopRoutines();
                StartRoutine(ShowCup(entity.cupsAnimation()));
            },
            whileEnabled);
        SubscribeEntityWithComponents(
            GameplayMatcher::MoveOrder(),
            [this](GameplayEntity&) {
                StopRoutines();
                // Lowered before the dice leave, so that Mark and the player's input stop treating
                // them as lying on the board.
                C().gameplay().isDiceDropped(false);
                RestCup();
                StartRoutine(_dice->Leave(1.2f));
            },
            whileEnabled);
        SubscribeEntityWithComponents(
            GameplayMatcher::Match(),
            [this](GameplayEntity& entity) {
                // Relies on the order of MatchStatus: Finished itself leaves the dice where they
                // are, later values clear them.
                if (entity.match().Status > MatchStatus::Finished) Hide();
            },
            whileEnabled);
        SubscribeEntitiesWithComponents(
            GameplayMatcher::PassOption(), [this](const auto&) { Mark(); }, whileEnabled);
    }

    void ViewDisable() override { Hide(); }

    void UpdatedBundle() {
        UpdatedOwnCup();
        if (Bundles->Type == VirtualItemType::Dice) DiceView::Prepare(Bundles->Bundle);
    }

    void UpdatedOwnCup() {
        // During a cup animation the cup shown may be the roller's, so a change in the player's
        // items must not replace it.
        if (!C().virtualItems().hasCupsAnimation()) SetCup(OwnCup(C()));
    }

    void ThrowDice() {
        const GameplayEntity* roll = GetCurrentDice(C().gameplay());
        if (!roll) return;
        // Copied, because Roll and Mark use the values after this call has returned.
        _values = {roll->diceDrop().Dice1Num, roll->diceDrop().Dice2Num};
        const bool isPlayers = IsMoveBy(C().gameplay(), GameplayPlayerType::Player);
        const VirtualItemsEntity* used =
            FindUsedItem(C().virtualItems(), VirtualItemType::Dice,
                         isPlayers ? GameplayPlayerType::Player : GameplayPlayerType::Opponent);
        _dice->design = used ? FindItemBundle(C().virtualItems(), used->virtualItemUsed().ItemId) : nullptr;
        StopRoutines();
        // The opponent's dice come from the cup only if the context says so; the player's do every
        // time.
        const bool isFromCup = isPlayers || C().gameplay().isThrowDiceFromCup();
        if (isFromCup)
            StartRoutine(TipCup());
        else
            RestCup();
        // Runs alongside TipCup, so the dice are already flying while the cup is still tipped.
        StartRoutine(Roll(isPlayers, isFromCup));
    }

    engine::Routine ShakeCup(float seconds) {
        StartRoutine(_dice->Leave(0));
        for (float time = 0; time < seconds; time += engine::Stage::current().clock().deltaTime()) {
            // Unequal rates for x and y keep the cup from swinging along one straight line. It
            // moves at most 7 sideways and 6 up or down.
            _standingCup->transform().anchoredPosition({7 * std::sin(time * 41), 6 * std::sin(time * 33)});
            co_await engine::NextFrame();
        }
    }

    /// What the roller throws from.
    engine::Routine ShowCup(CupsAnimationComponent cup) {
        SetCup(cup.Bundle);
        co_await ShakeCup(.5f);
        // Sets the ready flag after the shake. The component was passed by value, so the routine
        // keeps its own copy across the wait.
        C().virtualItems().ReplaceCupsAnimation(cup.ItemId, cup.Bundle, cup.PlayerType, true);
    }

    engine::Routine TipCup() {
        PlaceCup(true);
        co_await engine::Seconds(.35);
        RestCup();
    }

    engine::Routine Roll(bool isPlayers, bool isFromCup) {
        // From the cup, the throw starts at nine tenths of its parent's position, a little nearer
        // the origin. Otherwise it starts at a fixed place on the left.
        const Vector2 from =
            isFromCup ? _standingCup->parent()->transform().anchoredPosition() * .9f : Vector2(-800, 200);
        // Dice hop over full points, and checkers are carried over dice that lie.
        object().siblingIndex(object().parent()->childCount() - 1);
        co_await _dice->Throw(_values, from, isPlayers ? Vector2(254, 0) : Vector2(-358, 0));
        object().siblingIndex(_order);
        // Must come before Mark, which returns while the flag is down. The player's moves on the
        // board wait for it too.
        C().gameplay().isDiceDropped(true);
        if (_values[0] == _values[1] && IsMoveBy(C().gameplay(), GameplayPlayerType::Player))
            C().dI().soundManager()->PlayOnce(SoundsEnum::DoubleDice, SoundGroup::SoundEffect);
        Mark();
    }

    void Hide() {
        // Stopped first, since a Roll still under way could raise the dropped flag again after it
        // is cleared below.
        StopRoutines();
        _dice->object().SetActive(false);
        RestCup();
        C().gameplay().isDiceDropped(false);
    }

    void PlaceCup(bool isTipped) {
        _standingCup->SetActive(!isTipped);
        _tippedCup->SetActive(isTipped);
        // Removes the offset at which an interrupted shake left the cup.
        _standingCup->transform().anchoredPosition({0, 0});
    }

    /// Between two rolls the player's own cup stands there.
    void RestCup() {
        PlaceCup(false);
        SetCup(OwnCup(C()));
    }

    /// Null is the inn's.
    void SetCup(const engine::AssetBundlePtr& design) {
        // The order must match "cup-parts" in the scene, as images and names are paired by index.
        // Index 2 without a design loads "cups/leather-tipped".
        static constexpr const char* names[] = {"standing", "standing-inside", "tipped", "tipped-inside"};
        const engine::SpritePtr before = _cupParts[0]->sprite();
        for (std::size_t i = 0; i < _cupParts.size(); ++i)
            _cupParts[i]->sprite(design ? design->LoadSprite(names[i])
                                        : engine::Sprite::Find(std::string("cups/leather-") + names[i]));
        // RestCup calls this often with the same cup, so the clip plays only when the standing
        // sprite has really changed.
        if (_cupParts[0]->sprite() != before) _standingCup->GetComponent<engine::ClipPlayer>()->Play("put-down");
    }

    /// Lights the dice that can still be played.
    void Mark() {
        GameplayContext& gameplay = C().gameplay();
        const GameplayEntity* step = GetLastActionEntity(gameplay);
        // Pass options and the end of the throw may come in either order. Both call Mark, and the
        // later one gets past this check.
        if (!gameplay.isDiceDropped() || !step || !step->hasPassOption()) return;
        // Counts how often a value is still available, or gives 0 when no pass uses it, even if
        // the value itself is unspent.
        const auto moves = [step](int value) -> int {
            const bool isPossible = std::ranges::any_of(step->passOption().AvailablePasses, [value](const Pass& pass) {
                return std::ranges::find(pass.UsedValues, value) != pass.UsedValues.end();
            });
            return isPossible ? static_cast<int>(std::ranges::count(step->action().AvailableValues, value)) : 0;
        };
        const bool isDouble = _values[0] == _values[1];
        for (int i = 0; i < 2; ++i) {
            // In a double, two dice stand for up to four moves, so the second is counted two
            // lower. With four 5s left the dice get 4 and 2, with three 3 and 1, with one 1 and
            // -1. For a 6 and a 2, each die gets its own count.
            const int left = moves(_values[i]) - (isDouble ? 2 * i : 0);
            _dice->ShowMoves(i, isDouble ? left : 0, left);
        }
    }

    DataGroup<VirtualItemsEntity, VirtualItemAssetBundleComponent> Bundles{*this, &DropDiceView::UpdatedBundle};
    // Items decide which cup is in use and bundles bring its pictures, so a change in either one
    // chooses the cup anew.
    DataGroup<GameInfoEntity, VirtualItemComponent> Items{*this, &DropDiceView::UpdatedOwnCup};

    engine::Ref<DiceView> _dice;
    engine::Ref<engine::SceneObject> _standingCup, _tippedCup;
    /// The cup from outside and inside, as it stands and tipped.
    std::vector<engine::Ref<engine::Image>> _cupParts;
    // Set by ThrowDice before Roll starts.
    std::array<int, 2> _values{};
    int _order = 0;
};

const engine::ComponentClass DropDiceView::type =
    engine::Describe<DropDiceView>("DropDiceView",
                                   {{"dice", &DropDiceView::_dice},
                                    {"standing-cup", &DropDiceView::_standingCup},
                                    {"tipped-cup", &DropDiceView::_tippedCup},
                                    {"cup-parts", &DropDiceView::_cupParts}},
                                   {}, &ReactiveViewBase::type);

}  // namespace
}  // namespace game
