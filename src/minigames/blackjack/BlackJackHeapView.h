#pragma once

#include <vector>

#include "minigames/blackjack/BlackJackCardView.h"

namespace game {

/// The cards that lie before somebody, with their points.
class BlackJackHeapView final : public engine::Component {
public:
    static const engine::ComponentClass type;

    std::vector<CardData> cards() const;

    /// A covered card of the heap becomes this one; otherwise it comes from the deck, or lies there at once.
    void Add(const CardData& card, bool isDealt);
    /// The card leaves the other heap for this one.
    void TakeFrom(BlackJackHeapView& other, BlackJackCardView& card);
    BlackJackCardView* firstCard() const { return _cards.empty() ? nullptr : _cards.front().get(); }
    BlackJackCardView* lastCard() const { return _cards.empty() ? nullptr : _cards.back().get(); }
    void Clear();

    /// An ace that may count as eleven gives a lower count too.
    void ShowPoints(int points, int lowerPoints);
    void SetActive(bool value);

private:
    void OnCreated() override;

    std::vector<engine::Ref<BlackJackCardView>> _cards;

    engine::Ref<BlackJackCardView> _card;
    engine::Ref<engine::SceneObject> _container, _points, _deck;
    engine::Ref<engine::Text> _pointText;
};

}  // namespace game
