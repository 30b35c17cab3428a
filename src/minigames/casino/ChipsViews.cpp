/*
 * Draws the chips of a blackjack hand and moves them as the hand goes on. The chips step decides
 * how many chips each heap shows; signals for deal, double, split and result then start routines
 * that glide the visible heaps from place to place. Positions are worked out from where the heaps
 * stand at that moment, so the routines rely on each other's timing. A session that is ready to
 * play stops everything and puts the heaps back where they started.
 */
#include <array>

#include "app/DataGroup.h"
#include "contexts/BlackjackCasino.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "engine/animation/Tween.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Routine.h"
#include "engine/ui/Image.h"
#include "minigames/ChipStackType.h"
#include "resources/ISoundManager.h"
#include "resources/SoundFeature.h"
#include "util/Enum.h"

namespace game {
namespace {

using engine::Vector3;

/// From which step of the bet on a heap grows, a chip with each.
int StepsBefore(ChipStackType type) {
    // At step 13 the counts are 13, 8, 2, 0 and 0 in the order of the cases, before each is cut to
    // the chips its heap has.
    switch (type) {
        case ChipStackType::BlueChipsBig: return 0;
        case ChipStackType::PurpleChipsBig: return 5;
        case ChipStackType::BlueChipsSmall: return 11;
        case ChipStackType::PurpleChipsSmall: return 15;
        case ChipStackType::BlackChips: return 18;
    }
    return 0;
}

// The starting point is read now, not after the delay. Tweens still running on the object are
// cancelled first, as two of them would pull it to different places; the first step without a
// change does nothing but wait.
void Glide(engine::Transform& object, Vector3 to, float seconds, float delay) {
    const Vector3 from = object.localPosition();
    engine::CancelTweens(object.object());
    engine::StartTween(
        object.object(),
        {{.seconds = delay, .change = {}},
         {.seconds = seconds,
          .change = [&object, from, to](float share) { object.localPosition(from + (to - from) * share); },
          .ease = engine::Ease::OutSine}});
}

/// Chips of one kind.
class ChipStackView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    bool isVisible() const { return _count > 0; }
    Vector3 start() const { return _start; }
    // The distance from the lowest visible chip to the highest, so a single chip gives 0. The
    // check for an empty heap also keeps the index from becoming -1.
    float Height() const {
        return _count ? _chips[_count - 1]->transform().localPosition().y - _chips[0]->transform().localPosition().y
                      : 0;
    }
    void ShowShadow(bool value) { _shadow->SetActive(value); }

    // Tweens are cancelled before the place is set, or a glide under way would carry the heap off
    // again. The scale is put back as well, since a hop may have been cut short.
    void Reset() {
        engine::CancelTweens(object());
        transform().localPosition(_start);
        transform().localScale({1, 1, 1});
        ShowShadow(isVisible());
    }

private:
    // The place from the scene is noted once, before any move, and serves both Reset and the way
    // back after a tie.
    void ViewAwake() override { _start = transform().localPosition(); }

    void UpdatedStep() {
        // A step below the start of this kind gives a negative number, which counts as an empty
        // heap; a high step stops at the number of chips there are. Height relies on this range.
        _count = std::clamp(Step->BetStep - StepsBefore(_type), 0, static_cast<int>(_chips.size()));
        for (int i = 0; i < static_cast<int>(_chips.size()); ++i) _chips[i]->SetActive(i < _count);
        ShowShadow(isVisible());
    }

    DataGroup<BlackjackCasinoEntity, ChipsBetStepComponent> Step{*this, &ChipStackView::UpdatedStep};

    ChipStackType _type{};
    std::vector<engine::Ref<engine::SceneObject>> _chips;
    engine::Ref<engine::SceneObject> _shadow;
    int _count = 0;
    Vector3 _start;
};

/// The chips of a hand, or those with which the house pays it. They go where the game goes.
class ChipsBetView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    // The subscriptions end when the view is disabled, so enabling it again doesn't make it answer
    // a signal twice.
    void ViewEnable() override {
        using Matcher = BlackjackCasinoMatcher;
        const auto on = [this](const ecs::MatcherOf<BlackjackCasinoEntity>& signal, auto act) {
            SubscribeEntityWithComponents(signal, act, ObserveFlags::DisposeOnDisable);
        };
        on(Matcher::BlackjackCasinoDealMade(), [this](BlackjackCasinoEntity&) { StartRoutine(Deal()); });
        // Before a split the heaps still lie side by side and have to be piled up first. After one
        // they are a pile already, so the hand that was doubled just moves aside.
        on(Matcher::BlackjackCasinoDoubleMade(), [this](BlackjackCasinoEntity& entity) {
            if (!_isSplit)
                StartRoutine(PileUp(true));
            else if (entity.blackjackCasinoDoubleMade().Hand == _hand)
                MoveAside();
        });
        on(Matcher::BlackjackCasinoSplitMade(), [this](BlackjackCasinoEntity&) {
            _isSplit = true;
            StartRoutine(PileUp(false));
        });
        // The result is kept for later, because the chips wait for a signal of their own. A hand
        // that wasn't split belongs to the view of the right hand.
        on(Matcher::ShowResult(), [this](BlackjackCasinoEntity& entity) {
            const ShowResultComponent& shown = entity.showResult();
            if (shown.Hand == _hand || (shown.Hand == HandSign::Single && _hand == HandSign::Right))
                _result = shown.Result;
        });
        // Each signal stands for one result, and the right hand's is shown first. The right view
        // therefore starts at the first signal and the left at the second; comparing for equality
        // lets each start once a hand.
        on(Matcher::AnimateChipsResult(), [this](BlackjackCasinoEntity&) {
            // The first hand's chips go first.
            if (++_resultsShown == (_hand == HandSign::Left ? 2 : 1)) StartRoutine(ShowResult());
        });
    }

    void UpdatedSession() {
        // An ended hand isn't ready to play yet, so its chips stay for the results; the cleanup's
        // session gets past this line.
        if (!Session->ReadyToPlay) return;
        // Routines stop before the heaps are reset, since one that is still waiting would
        // otherwise move them again afterwards.
        StopRoutines();
        for (const auto& stack : _stacks) stack->Reset();
        _isSplit = false;
        _resultsShown = 0;
        _result = Result::None;
    }

    std::vector<ChipStackView*> VisibleStacks() const {
        std::vector<ChipStackView*> visible;
        for (const auto& stack : _stacks)
            if (stack->isVisible()) visible.push_back(stack.get());
        return visible;
    }

    enum class Turn { Together, FirstToLast, LastToFirst };

    /// The heaps go one after the other, or together, in this time after the delay; the goal tells where each one goes.
    template <class TGoal>
    void Move(float seconds, float delay, Turn turn, TGoal goal) {
        // A fifth of the time goes to the staggered starts, the rest to the glide. Three heaps
        // dealt in .9 seconds start at 0, .09 and .18 and glide for .72 each, so the last arrives
        // at .9.
        constexpr float share = .2f;
        const std::vector<ChipStackView*> stacks = VisibleStacks();
        const auto count = static_cast<int>(stacks.size());
        // A single heap has nothing to wait for, and the check avoids a division by zero.
        const float pause = count > 1 ? share * seconds / static_cast<float>(count - 1) : 0;
        for (int i = 0; i < count; ++i) {
            const int before = turn == Turn::Together ? 0 : turn == Turn::FirstToLast ? i : count - i;
            // The goal is asked here at once, heap by heap in order, not when the glide starts.
            // PileUp depends on it: its goal adds up the height from one call to the next.
            const Vector3 to = goal(*stacks[i], i, count);
            Glide(stacks[i]->transform(), to, (1 - share) * seconds, delay + pause * static_cast<float>(before));
        }
    }

    /// To the middle of the table, side by side, as many as the hand's bet needs.
    engine::Routine Deal() {
        co_await engine::EndOfFrame();
        Move(.9f, 0, Turn::FirstToLast, [this](const ChipStackView&, int i, int count) {
            // Odd and even numbers of heaps have rows of their own, so both can be centred. With 3
            // heaps and 5 places the first child is (5 - 3) / 2 = 1, and places 1 to 3 are used. A
            // row needs at least as many places as there are heaps.
            engine::SceneObject& places = count % 2 ? *_oddPlaces : *_evenPlaces;
            return PlaceOf(*places.Child(i + (places.childCount() - count) / 2));
        });
    }

    /// All on one heap, which hops; a doubled one then makes room.
    engine::Routine PileUp(bool isDoubled) {
        float height = PlaceOf(*_doubleSpot).y;
        const std::vector<ChipStackView*> stacks = VisibleStacks();
        // Without heaps the lines below would read from an empty list.
        if (stacks.empty()) co_return;
        // The middle heap, or the mean of the two middle ones: 3 heaps use index 1 twice, 4 use 1
        // and 2.
        const float middle = (stacks[(stacks.size() - 1) / 2]->transform().localPosition().x +
                              stacks[stacks.size() / 2]->transform().localPosition().x) /
                             2;
        // Each heap gets the height reached so far and then adds its own. From a base of 10, heaps
        // 20 and 15 high go to 10 and 30, and a third would go to 45. Only the lowest keeps its
        // shadow.
        Move(.6f, .05f, Turn::Together, [&](ChipStackView& stack, int i, int) {
            stack.ShowShadow(i == 0);
            return Vector3(middle, std::exchange(height, height + stack.Height()));
        });
        co_await engine::Seconds(.4);
        for (ChipStackView* stack : stacks)
            engine::StartTween(
                stack->object(),
                {{.seconds = .2f,
                  .change = [stack](float way) { stack->transform().localScale(Vector3(1, 1, 1) * (1 + .2f * way)); },
                  .isPingPong = true}});
        co_await engine::Seconds(.2);
        // By now .6 seconds have passed and the glide, .05 + .48 seconds, is over. MoveAside reads
        // the heaps' present heights, so an earlier call would freeze them halfway up the pile.
        if (isDoubled) MoveAside();
    }

    // Only the sideways place changes. Each heap keeps its height, and all move together, so the
    // pile holds its shape.
    void MoveAside() {
        Move(.6f, .25f, Turn::Together, [this](const ChipStackView& stack, int, int) {
            return Vector3(PlaceOf(*_doubleSpot).x, stack.transform().localPosition().y);
        });
    }

    /// The house pays beside what was bet, then all goes to the player's purse.
    engine::Routine ShowResult() {
        // The result is taken out as it is read, so it can't serve for a second signal.
        const Result result = std::exchange(_result, Result::None);
        if (result == Result::Win || result == Result::Blackjack) {
            // The house's heaps are shifted by the height of the pay spot from wherever they lie,
            // which keeps their arrangement.
            if (_isHouse) {
                C().dI().soundManager()->PlayOnce(GetSoundName(GameSoundKey::Chips), SoundGroup::SoundEffect);
                Move(1, 0, Turn::FirstToLast, [this](const ChipStackView& stack, int, int) {
                    return stack.transform().localPosition() + Vector3(0, PlaceOf(*_paySpot).y);
                });
            }
            // The player's chips wait out this second too, so that both heaps leave for the bank
            // spot at the same time.
            co_await engine::Seconds(1);
            Move(1, 0, Turn::LastToFirst, [this](const ChipStackView&, int, int) { return PlaceOf(*_bankSpot); });
        } else if (result == Result::Tie) {
            Move(.6f, .8f, Turn::LastToFirst, [](const ChipStackView& stack, int, int) { return stack.start(); });
        } else if (!_isHouse) {
            Move(1, .8f, Turn::LastToFirst, [this](const ChipStackView& stack, int, int) {
                return Vector3(stack.transform().localPosition().x, PlaceOf(*_loseSpot).y);
            });
        }
    }

    /// As the heaps see it.
    Vector3 PlaceOf(engine::SceneObject& spot) const {
        // Heaps are moved by local position, while the spots may hang anywhere in the scene. Going
        // through the world position makes them comparable, provided the heaps lie directly under
        // _heaps.
        return _heaps->transform().worldToLocal().Point(spot.transform().position());
    }

    DataGroup<BlackjackCasinoEntity, BlackJackSessionComponent> Session{*this, &ChipsBetView::UpdatedSession};

    std::vector<engine::Ref<ChipStackView>> _stacks;
    engine::Ref<engine::SceneObject> _heaps, _oddPlaces, _evenPlaces, _doubleSpot, _loseSpot, _bankSpot, _paySpot;
    HandSign _hand{};
    bool _isHouse = false;

    // These three describe the hand on the table and are put back by UpdatedSession; the fields
    // above them come from the scene and stay.
    bool _isSplit = false;
    int _resultsShown = 0;
    Result _result{};
};

/// The first hand's chips, which make room for the second's after a split.
class BlackjackCasinoChipsTableView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    void ViewAwake() override { _start = transform().localPosition(); }
    void ViewEnable() override {
        SubscribeEntityWithComponents(
            BlackjackCasinoMatcher::BlackjackCasinoSplitMade(), [this](BlackjackCasinoEntity&) { Split(); },
            ObserveFlags::DisposeOnDisable);
    }

    // The delay lets PileUp finish first, which takes .4 + .2 seconds; then the whole group moves
    // sideways at its old height. The spot's local position is used as it is, so it needs the same
    // parent as this object.
    void Split() { Glide(transform(), {_splitSpot->transform().localPosition().x, _start.y}, 1, .65f); }

    void UpdatedSession() {
        // The group stays aside while the results of a split are shown and goes back when the
        // table is clear.
        if (!Session->ReadyToPlay) return;
        engine::CancelTweens(object());
        transform().localPosition(_start);
    }

    DataGroup<BlackjackCasinoEntity, BlackJackSessionComponent> Session{*this,
                                                                        &BlackjackCasinoChipsTableView::UpdatedSession};

    engine::Ref<engine::SceneObject> _splitSpot;
    Vector3 _start;
};

/// The light behind the cards that have won.
class BlackJackCasinoCardsHighlightView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    // The group holds only highlights for this view's hand, so the light is on while such an
    // entity exists and goes out when it is destroyed.
    void UpdatedHand() { _light->SetActive(static_cast<bool>(Hand)); }

    DataGroup<BlackjackCasinoEntity, HighlightedHandComponent> Hand{
        *this, &BlackJackCasinoCardsHighlightView::UpdatedHand, AddedOrRemoved,
        [this](const BlackjackCasinoEntity& entity) { return entity.highlightedHand().Hand == _hand; }};

    BlackjackHand _hand{};
    engine::Ref<engine::SceneObject> _light;
};

// Describe ties names to members, and that is how the kind, the chips and the shadow get their
// values; nothing in the class sets them. A renamed key has to be changed in the scene data too.
const engine::ComponentClass ChipStackView::type = engine::Describe<ChipStackView>(
    "ChipStackView",
    {{"kind", &ChipStackView::_type}, {"chips", &ChipStackView::_chips}, {"shadow", &ChipStackView::_shadow}}, {},
    &ReactiveViewBase::type);
const engine::ComponentClass ChipsBetView::type =
    engine::Describe<ChipsBetView>("ChipsBetView",
                                   {{"stacks", &ChipsBetView::_stacks},
                                    {"heaps", &ChipsBetView::_heaps},
                                    {"odd", &ChipsBetView::_oddPlaces},
                                    {"even", &ChipsBetView::_evenPlaces},
                                    {"double", &ChipsBetView::_doubleSpot},
                                    {"lose", &ChipsBetView::_loseSpot},
                                    {"bank", &ChipsBetView::_bankSpot},
                                    {"pay", &ChipsBetView::_paySpot},
                                    {"hand", &ChipsBetView::_hand},
                                    {"house", &ChipsBetView::_isHouse}},
                                   {}, &ReactiveViewBase::type);
const engine::ComponentClass BlackjackCasinoChipsTableView::type = engine::Describe<BlackjackCasinoChipsTableView>(
    "BlackjackCasinoChipsTableView", {{"split-spot", &BlackjackCasinoChipsTableView::_splitSpot}}, {},
    &ReactiveViewBase::type);
const engine::ComponentClass BlackJackCasinoCardsHighlightView::type =
    engine::Describe<BlackJackCasinoCardsHighlightView>(
        "BlackJackCasinoCardsHighlightView",
        {{"hand", &BlackJackCasinoCardsHighlightView::_hand}, {"light", &BlackJackCasinoCardsHighlightView::_light}},
        {}, &ReactiveViewBase::type);

}  // namespace
}  // namespace game
