#pragma once

#include <functional>
#include <vector>

#include "app/ViewBase.h"
#include "engine/rx/Subscription.h"
#include "platform/identity/PracticePeople.h"

namespace engine {
class Button;
class Text;
}  // namespace engine

namespace game {

/// The page of the practice service. It stands above everything, as that of a real one would.
class PracticePeopleView final : public ViewBase {
public:
    static const engine::ComponentClass type;

    using OnChoice = std::function<void(const PracticePerson* person)>;

    /// Null when the player thinks better of it.
    void Ask(const std::string& question, std::vector<PracticePerson> people, OnChoice onChoice);

private:
    void OnEnabled() override;
    /// -1: nobody.
    void Answer(int place);

    std::vector<engine::Ref<engine::Button>> _places;
    engine::Ref<engine::Button> _cancel;
    engine::Ref<engine::Text> _question;
    engine::Subscriptions _taps;
    std::vector<PracticePerson> _people;
    OnChoice _onChoice;
};

}  // namespace game
