#pragma once

#include <string>
#include <vector>

#include "app/ReactiveViewBase.h"

namespace engine {
class Text;
}

namespace game {

/// Shows one tip after the other once the player is signing in. The animator of its object says when.
class TipsView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    void ViewEnable() override;

    void TryShow();
    /// For the animation.
    void SetTipMessageText();
    void SetNextTipAnimation();

    engine::Ref<engine::Text> _tipMessageText;
    std::vector<std::string> _loadingTips;
    bool _tipsShown = false, _loginRequested = false;
};

}  // namespace game
