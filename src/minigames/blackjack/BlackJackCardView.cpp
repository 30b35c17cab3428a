/*
 * Draws a playing card and animates it. Show puts a card up at once; FlyFrom and TurnOver only set
 * a progress to 0, and OnLateFrame carries it to 1. The two run independently and may overlap.
 * ShowFace decides by the rank which side is drawn.
 */
#include "minigames/blackjack/BlackJackCardView.h"

#include "engine/scene/Fields.h"
#include "engine/scene/Stage.h"
#include "util/Format.h"

namespace game {

const engine::ComponentClass BlackJackCardView::type =
    engine::Describe<BlackJackCardView>("BlackJackCardView", {{"picture", &BlackJackCardView::_picture},
                                                              {"face", &BlackJackCardView::_face},
                                                              {"background", &BlackJackCardView::_background},
                                                              {"suit", &BlackJackCardView::_suit},
                                                              {"rank", &BlackJackCardView::_rank},
                                                              {"red", &BlackJackCardView::_red},
                                                              {"black", &BlackJackCardView::_black}});

/// Flights and turns take a third of a second.
constexpr float Speed = 3;

static const char* NameOf(CardSuitType suit) {
    switch (suit) {
        case CardSuitType::Spades: return "spade";
        case CardSuitType::Hearts: return "heart";
        case CardSuitType::Diamonds: return "diamond";
        case CardSuitType::Clubs: return "club";
        case CardSuitType::None: break;
    }
    return "";
}

static std::string LetterOf(CardRankType rank) {
    switch (rank) {
        case CardRankType::None: return "";
        case CardRankType::Ace: return "A";
        case CardRankType::Jack: return "J";
        case CardRankType::Queen: return "Q";
        case CardRankType::King: return "K";
        // The remaining ranks print their enum value, so these values must equal the numbers on
        // the cards.
        default: return std::to_string(static_cast<int>(rank));
    }
}

void BlackJackCardView::Show(const CardData& card) {
    _card = card;
    ShowFace();
}

void BlackJackCardView::ShowFace() {
    // Remembers what is drawn, which may differ from the card's data: after TurnOver the card is
    // known, but its back shows until half the turn is done.
    _isFaceShown = !isCovered();
    _background->sprite(engine::Sprite::Find(_isFaceShown ? "cards/front" : "cards/back"));
    _suit->object().SetActive(_isFaceShown);
    _rank->object().SetActive(_isFaceShown);
    if (!_isFaceShown) return;
    _suit->sprite(engine::Sprite::Find(Format("cards/{0}", NameOf(_card.Suit))));
    _rank->text(LetterOf(_card.Rank));
    // The letter's colour depends on the suit, so the light is applied again for the new card.
    SetActive(_isLit);
}

void BlackJackCardView::TurnOver(const CardData& card) {
    _card = card;
    _turned = 0;
}

void BlackJackCardView::FlyFrom(engine::Vector3 place) {
    _from = place;
    _flown = 0;
    // Moved at once, so that the picture isn't seen at its destination before the flight begins.
    _picture->transform().position(place);
}

void BlackJackCardView::SetActive(bool value) {
    _isLit = value;
    // Only the colours are halved. The alpha stays, so a dark card doesn't become transparent.
    const float light = value ? 1 : .5f;
    const bool isRed = _card.Suit == CardSuitType::Hearts || _card.Suit == CardSuitType::Diamonds;
    const engine::Color letter = isRed ? _red : _black;
    for (const auto& image : {_background, _suit}) image->color({light, light, light, 1});
    _rank->color({letter.r * light, letter.g * light, letter.b * light, letter.a});
}

void BlackJackCardView::OnLateFrame() {
    // A frame of 1/60 second adds 0.05, so 20 frames complete a movement.
    const float step = engine::Stage::current().clock().deltaTime() * Speed;
    if (_flown < 1) {
        _flown = std::min(1.f, _flown + step);
        // Its place may still move: cards make room for one another.
        const engine::Vector3 to = object().transform().position();
        _picture->transform().position(_from + (to - _from) * _flown);
    }
    if (_turned < 1) {
        _turned = std::min(1.f, _turned + step);
        // The angle runs from -180 through -90 at the half to 0. There the card stands edge-on, so
        // the change of sides just after it isn't noticed.
        _face->transform().localAngles({0, -180 * (1 - _turned), 0});
        if (_turned > .5f && !_isFaceShown) ShowFace();
    }
}

}  // namespace game
