/*
 * Brings the heaps on the table to the state it is given, by working out which cards each place
 * lacks and adding just those. Deal adds them one at a time in a routine, Lay all at once; both
 * start with Set, which stores the target and fills the waiting lists. A pair is parted before
 * other cards are added, and each added card restarts the delayed points of its place.
 */
#include "minigames/blackjack/CardTable.h"

#include "engine/scene/Fields.h"
#include "engine/scene/Routine.h"
#include "minigames/blackjack/BlackJackHeapView.h"

namespace game {

const engine::ComponentClass CardTable::type =
    engine::Describe<CardTable>("CardTable", {{"right", &CardTable::_right},
                                              {"left", &CardTable::_left},
                                              {"house", &CardTable::_house},
                                              {"splits-first", &CardTable::_splitsFirst}});

BlackJackHeapView& CardTable::Heap(int place) const {
    return place == Right ? *_right : place == Left ? *_left : *_house;
}

static bool AreEqual(const CardData& a, const CardData& b) { return a.Suit == b.Suit && a.Rank == b.Rank; }

/// Each card that is shown stands for one of the same suit and rank.
static std::vector<CardData> Without(std::vector<CardData> cards, const std::vector<CardData>& shown) {
    // Cards are matched one for one, so of two equal cards one shown takes away only one. A shown
    // card without a match takes away nothing.
    for (const CardData& one : shown) {
        const auto found = std::ranges::find_if(cards, [&](const CardData& card) { return AreEqual(card, one); });
        if (found != cards.end()) cards.erase(found);
    }
    return cards;
}

void CardTable::Set(Cards cards) {
    std::vector<CardData>& house = cards.Hands[House].Cards;
    // While the hand goes on, a house with one known card gets a blank second one, which lies
    // covered.
    if (!cards.IsOver && house.size() == 1) house.emplace_back();
    _cards = std::move(cards);
    for (int place = Right; place < PlaceCount; ++place) Compare(place);
}

void CardTable::Compare(int place) { _waiting[place] = Without(_cards.Hands[place].Cards, Heap(place).cards()); }

void CardTable::Deal(Cards cards, std::function<void()> dealt) {
    Set(std::move(cards));
    // A deal that is already running goes on with the new target and keeps its own callback; a
    // second routine would add cards twice as fast.
    if (!std::exchange(_isDealing, true)) StartRoutine(DealCards(std::move(dealt)));
}

engine::Routine CardTable::DealCards(std::function<void()> dealt) {
    do co_await engine::Seconds(.2);
    while (DealNext());
    // This comes before the callback, which may ask isDealing to decide on its keys.
    _isDealing = false;
    ShowActiveHand();
    dealt();
}

bool CardTable::DealNext() {
    if (Split()) return true;
    // One card is added per call, and _next remembers whose turn it is. With two cards waiting for
    // the right hand and two for the house, the order is right, house, right, house; the empty
    // left place is skipped without a pause.
    while (_next < PlaceCount) {
        const auto place = static_cast<Place>(_next++);
        if (_waiting[place].empty()) continue;
        Add(place, true);
        break;
    }
    if (_next < PlaceCount) return true;
    _next = Right;
    return !std::ranges::all_of(_waiting, &std::vector<CardData>::empty);
}

bool CardTable::Split() {
    const bool isPairThere = _right->cards().size() == 2 && !_left->firstCard();
    if (!_cards.IsSplit || !isPairThere) return false;
    _left->TakeFrom(*_right, _splitsFirst ? *_right->firstCard() : *_right->lastCard());
    for (const Place place : {Right, Left}) {
        // Set compared before the card moved, so the left hand still waits for it. If the pair was
        // A and B and the left hand is now B and D, its list shrinks from B, D to D.
        Compare(place);
        Count(place);
    }
    return true;
}

void CardTable::Add(Place place, bool isDealt) {
    Heap(place).Add(_waiting[place].front(), isDealt);
    _waiting[place].erase(_waiting[place].begin());
    Count(place);
}

void CardTable::Count(Place place) {
    // A newer count replaces the one still waiting, so a place has one pending at most.
    StopRoutine(_counting[place]);
    _counting[place] = StartRoutine(ShowPoints(place));
}

engine::Routine CardTable::ShowPoints(Place place) {
    co_await engine::Seconds(.3);
    Heap(place).ShowPoints(_cards.Hands[place].Points, _cards.Hands[place].LowerPoints);
}

void CardTable::Lay(Cards cards) {
    Set(std::move(cards));
    Split();
    for (const Place place : {Right, Left, House}) {
        while (!_waiting[place].empty()) Add(place, false);
        // This also shows the points of a place to which nothing was added.
        Count(place);
    }
    ShowActiveHand();
}

void CardTable::ShowActiveHand() {
    if (!_cards.IsSplit) return;
    _right->SetActive(_cards.IsOver || _cards.ActiveHand == HandSign::Right);
    _left->SetActive(_cards.IsOver || _cards.ActiveHand == HandSign::Left);
}

void CardTable::Clear() {
    // A deal that is cut off here never reaches its callback. The waiting lists can stay as they
    // are, since Set fills them anew.
    StopRoutines();
    _isDealing = false;
    _next = Right;
    for (int place = Right; place < PlaceCount; ++place) Heap(place).Clear();
}

}  // namespace game
