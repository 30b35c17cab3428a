/*
 * Shows the people of the practice service and passes the chosen one, or null, to the callback
 * given to Ask.
 */
#include "platform/identity/PracticeSignInView.h"

#include "engine/scene/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "ui/widgets/UrlImage.h"

namespace game {

const engine::ComponentClass PracticeSignInView::type = engine::Describe<PracticeSignInView>(
    "PracticeSignInView", {{"people", &PracticeSignInView::_places}, {"cancel", &PracticeSignInView::_cancel}}, {},
    &ViewBase::type);

void PracticeSignInView::OnEnabled() {
    for (int i = 0; i < std::ssize(_places); ++i) _taps += _places[i]->clicked([this, i](engine::Unit) { Answer(i); });
    _taps += _cancel->clicked([this](engine::Unit) { Answer(-1); });
}

void PracticeSignInView::Ask(std::vector<PracticePerson> people, OnChoice onChoice) {
    _people = std::move(people);
    _onChoice = std::move(onChoice);
    // Places and people are matched by index. Two people on three places leave the third inactive,
    // and people beyond the last place aren't shown.
    for (std::size_t i = 0; i < _places.size(); ++i) {
        engine::SceneObject& place = _places[i]->object();
        place.SetActive(i < _people.size());
        if (i >= _people.size()) continue;
        place.Find("Name")->GetComponent<engine::Text>()->text(_people[i].Name);
        place.Find("Portrait")->GetComponent<UrlImage>()->Show(_people[i].Picture);
    }
}

void PracticeSignInView::Answer(int place) {
    object().Destroy();
    // Taken out before it is called, so one Ask gets one answer at most. A place of -1 or past the
    // end gives null; otherwise the pointer leads into _people.
    const OnChoice onChoice = std::exchange(_onChoice, nullptr);
    if (onChoice) onChoice(place >= 0 && place < std::ssize(_people) ? &_people[place] : nullptr);
}

}  // namespace game
