#pragma once

#include <functional>
#include <vector>

#include "app/ViewBase.h"
#include "platform/identity/PracticePeople.h"

namespace game {

/// The page of the practice service. It stands above everything, as that of a real one would.
class PracticeSignInView final : public ViewBase {
public:
    static const engine::ComponentClass type;

    using OnChoice = std::function<void(const PracticePerson* person)>;

    /// Null when the player thinks better of it.
    void Ask(std::vector<PracticePerson> people, OnChoice onChoice);
    /// -1: nobody. Whether there was a page to answer.
    static bool AnswerOpen(int place);

private:
    void Answer(int place);

    std::vector<engine::Ref<engine::SceneObject>> _places;
    std::vector<PracticePerson> _people;
    OnChoice _onChoice;
};

}  // namespace game
