#pragma once

#include <array>
#include <functional>
#include <vector>

#include "backend/records/CardData.h"
#include "engine/scene/SceneObject.h"
#include "minigames/HandSign.h"

namespace game {

class BlackJackHeapView;

/// Lays cards on a table, one after the other: to the player's first hand, the second and the house in turn.
class CardTable final : public engine::Component {
public:
    static const engine::ComponentClass type;

    enum Place { Right, Left, House, PlaceCount };

    struct Hand {
        std::vector<CardData> Cards;
        int Points = 0, LowerPoints = 0;
    };

    /// What the server says. A card without a rank lies covered; so does the house's second one until the end.
    struct Cards {
        std::array<Hand, PlaceCount> Hands;
        bool IsSplit = false, IsOver = false;
        HandSign ActiveHand = HandSign::Right;
    };

    /// Brings what isn't there yet from the deck.
    void Deal(Cards cards, std::function<void()> dealt);
    bool isDealing() const { return _isDealing; }
    /// Everything lies there at once: the player has come back to it.
    void Lay(Cards cards);
    void Clear();

private:
    void OnDisabled() override { _isDealing = false; }

    void Set(Cards cards);
    /// Finds out what the place still lacks.
    void Compare(int place);
    engine::Routine DealCards(std::function<void()> dealt);
    /// Whether more is to be done.
    bool DealNext();
    /// Whether a pair lay there to be parted.
    bool Split();
    void Add(Place place, bool isDealt);
    void Count(Place place);
    engine::Routine ShowPoints(Place place);
    /// After a split only the hand that is played is bright.
    void ShowActiveHand();
    BlackJackHeapView& Heap(int place) const;

    Cards _cards;
    std::array<std::vector<CardData>, PlaceCount> _waiting;
    std::array<int, PlaceCount> _counting{};
    int _next = Right;
    bool _isDealing = false;

    engine::Ref<BlackJackHeapView> _right, _left, _house;
    /// Which card of a pair goes to the second hand.
    bool _splitsFirst = false;
};

}  // namespace game
