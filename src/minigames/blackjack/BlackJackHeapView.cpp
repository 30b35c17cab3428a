/*
 * Keeps one heap of cards in the scene: it copies card views from a pattern card, lets dealt ones
 * fly in from the deck, turns a covered one over and writes the points. The list of views and the
 * objects under the container stand for the same cards, so Add, TakeFrom and Clear change both
 * together. The list keeps the order in which cards came, which the first and last card of a pair
 * depend on when it is split.
 */
#include "minigames/blackjack/BlackJackHeapView.h"

#include <random>

#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "engine/scene/Fields.h"
#include "resources/ISoundManager.h"
#include "resources/SoundFeature.h"
#include "util/Format.h"

namespace game {

const engine::ComponentClass BlackJackHeapView::type =
    engine::Describe<BlackJackHeapView>("BlackJackHeapView", {{"card", &BlackJackHeapView::_card},
                                                              {"container", &BlackJackHeapView::_container},
                                                              {"deck", &BlackJackHeapView::_deck},
                                                              {"points", &BlackJackHeapView::_points},
                                                              {"point-text", &BlackJackHeapView::_pointText}});

/// Whatever the file shows as an example goes.
void BlackJackHeapView::OnCreated() {
    for (BlackJackCardView* example : _container->GetComponentsInChildren<BlackJackCardView>())
        example->object().DestroyNow();
    Clear();
}

std::vector<CardData> BlackJackHeapView::cards() const {
    std::vector<CardData> cards;
    for (const auto& view : _cards) cards.push_back(view->card());
    return cards;
}

static void PlayCardSound() {
    // One generator serves all heaps and starts from its default seed, so the sequence of sounds
    // repeats in each run of the program.
    static std::minstd_rand random;
    constexpr GameSoundKey sounds[] = {GameSoundKey::CardFlipA, GameSoundKey::CardFlipB, GameSoundKey::CardFlipC};
    Contexts::sharedInstance().dI().soundManager()->PlayOnce(GetSoundName(sounds[random() % std::size(sounds)]),
                                                             SoundGroup::SoundEffect);
}

void BlackJackHeapView::Add(const CardData& card, bool isDealt) {
    // The covered card takes the face where it lies: no object is made, nothing flies, and the
    // heap keeps its size.
    for (const auto& covered : _cards)
        if (covered->isCovered()) return covered->TurnOver(card);
    engine::SceneObject& object = _card->object().Copy(_container.get());
    auto& view = *object.GetComponent<BlackJackCardView>();
    object.SetActive(true);
    view.Show(card);
    _cards.emplace_back(view);
    if (!isDealt) return;
    PlayCardSound();
    view.FlyFrom(engine::Vector3(_deck->transform().worldRectangle().center()));
}

void BlackJackHeapView::TakeFrom(BlackJackHeapView& other, BlackJackCardView& card) {
    std::erase(other._cards, engine::Ref(card));
    // The place must be read before the parent changes, as the flight starts where the card lay in
    // the other heap.
    const engine::Vector3 place = card.transform().position();
    card.object().parent(_container.get());
    card.FlyFrom(place);
    _cards.emplace_back(card);
}

void BlackJackHeapView::Clear() {
    for (const auto& card : _cards) card->object().DestroyNow();
    _cards.clear();
    _points->SetActive(false);
    // SetActive may have dimmed the text, and it leaves the text of an empty heap alone, so the
    // brightness is restored here.
    _pointText->alpha(1);
}

void BlackJackHeapView::ShowPoints(int points, int lowerPoints) {
    // With 17 and 7 the text is "7/17"; with 24 and 14 only "14", as the higher count is over;
    // with 24 and 0 it is "24".
    constexpr int most = 21;
    _points->SetActive(!_cards.empty());
    _pointText->text(lowerPoints < 1 ? std::to_string(points)
                     : points > most ? std::to_string(lowerPoints)
                                     : Format("{0}/{1}", lowerPoints, points));
}

void BlackJackHeapView::SetActive(bool value) {
    for (const auto& card : _cards) card->SetActive(value);
    if (!_cards.empty()) _pointText->alpha(value ? 1 : .5f);
}

}  // namespace game
