#pragma once

#include <functional>

#include "app/ViewBase.h"
#include "engine/rx/Subscription.h"

namespace engine {
class Button;
class Image;
class Text;
}  // namespace engine

namespace game {

struct PracticeProduct;

/// The sheet of the practice shop. It stands above everything, as that of a device would.
class PracticePurchaseView final : public ViewBase {
public:
    static const engine::ComponentClass type;

    void Ask(const PracticeProduct& product, const std::string& price, std::function<void(bool isPaying)> onAnswer);
    /// Whether there was a sheet to answer.
    static bool AnswerOpen(bool isPaying);

private:
    void OnEnabled() override;
    void Answer(bool isPaying);

    engine::Ref<engine::Image> _picture;
    engine::Ref<engine::Text> _what, _price;
    engine::Ref<engine::Button> _buy, _cancel;
    engine::Subscriptions _taps;
    std::function<void(bool isPaying)> _onAnswer;
};

}  // namespace game
