#include "platform/identity/PracticeSignInView.h"

#include "app/ViewsLookup.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Text.h"
#include "ui/input/HandleViewInputSystem.h"
#include "ui/widgets/UrlImage.h"

namespace game {

const engine::ComponentClass PracticeSignInView::type = engine::Describe<PracticeSignInView>(
    "PracticeSignInView", {{"places", &PracticeSignInView::_places}}, {}, &ViewBase::type);

void PracticeSignInView::Ask(std::vector<PracticePerson> people, OnChoice onChoice) {
    _people = std::move(people);
    _onChoice = std::move(onChoice);
    for (std::size_t i = 0; i < _places.size(); ++i) {
        engine::SceneObject& place = *_places[i];
        place.SetActive(i < _people.size());
        if (i >= _people.size()) continue;
        place.Find("Name")->GetComponent<engine::Text>()->text(_people[i].Name);
        place.Find("Portrait")->GetComponent<UrlImage>()->Show(_people[i].Picture);
    }
}

void PracticeSignInView::Answer(int place) {
    object().Destroy();
    const OnChoice onChoice = std::exchange(_onChoice, nullptr);
    if (onChoice) onChoice(place >= 0 && place < std::ssize(_people) ? &_people[place] : nullptr);
}

bool PracticeSignInView::AnswerOpen(int place) {
    const auto pages = engine::Stage::current().FindAll<PracticeSignInView>();
    for (PracticeSignInView* page : pages) page->Answer(place);
    return !pages.empty();
}

static const ViewInput input(ViewsLookup::PracticeSignInViewName, [](Contexts&, HandleViewInputSystem& on) {
    using namespace ViewsLookup::PracticeSignInView;
    const int people[] = {FirstPerson, SecondPerson, ThirdPerson, FourthPerson};
    for (int i = 0; i < 4; ++i) on.OnClick(people[i], [i] { PracticeSignInView::AnswerOpen(i); });
    on.OnClick(CancelButton, [] { PracticeSignInView::AnswerOpen(-1); });
});

}  // namespace game
