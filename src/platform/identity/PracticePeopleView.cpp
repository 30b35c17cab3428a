/*
 * Puts a question with people to tap on the screen and reports who was chosen. Taps are wired up
 * when the view is enabled, Ask fills the places, and the first answer removes the page and calls
 * back.
 */
#include "platform/identity/PracticePeopleView.h"

#include "engine/scene/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "ui/widgets/UrlImage.h"

namespace game {

const engine::ComponentClass PracticePeopleView::type =
    engine::Describe<PracticePeopleView>("PracticePeopleView",
                                         {{"people", &PracticePeopleView::_places},
                                          {"cancel", &PracticePeopleView::_cancel},
                                          {"question", &PracticePeopleView::_question}},
                                         {}, &ViewBase::type);

void PracticePeopleView::OnEnabled() {
    // The number is captured by value, so each button keeps its own index into _people.
    for (int i = 0; i < std::ssize(_places); ++i) _taps += _places[i]->clicked([this, i](engine::Unit) { Answer(i); });
    _taps += _cancel->clicked([this](engine::Unit) { Answer(-1); });
}

void PracticePeopleView::Ask(const std::string& question, std::vector<PracticePerson> people, OnChoice onChoice) {
    _question->text(question);
    _people = std::move(people);
    _onChoice = std::move(onChoice);
    // With 4 places and 3 people the fourth place is hidden; with 5 people the fifth can't be
    // chosen.
    for (std::size_t i = 0; i < _places.size(); ++i) {
        engine::SceneObject& place = _places[i]->object();
        place.SetActive(i < _people.size());
        if (i >= _people.size()) continue;
        place.Find("Name")->GetComponent<engine::Text>()->text(_people[i].Name);
        place.Find("Portrait")->GetComponent<UrlImage>()->Show(_people[i].Picture);
    }
}

void PracticePeopleView::Answer(int place) {
    object().Destroy();
    // Emptying _onChoice leaves a second tap nothing to call. The person passed on lives in
    // _people, so the callback must copy what it wants to keep.
    const OnChoice onChoice = std::exchange(_onChoice, nullptr);
    if (onChoice) onChoice(place >= 0 && place < std::ssize(_people) ? &_people[place] : nullptr);
}

}  // namespace game
