#pragma once

#include <functional>
#include <vector>

#include "engine/ui/Graphic.h"
#include "events/LuckyHeistCardType.h"

namespace engine {
class Text;
}

namespace game::luckyheist {

class AudioManager;
class LuckyHeistConfiguration;
class UIView_RewardStrip;
class UIView_SelectableRewardGridObject;

/// The safes of a level. The server has settled in which order the rewards turn up, whichever safe the player opens;
/// three of a kind win.
class MinigameScreen final : public engine::Component {
public:
    static const engine::ComponentClass type;

    struct Listener {
        /// The safe shows the level's next reward.
        std::function<void(int safe)> safeOpened;
        std::function<void(LuckyHeistCardType kind)> gameEnded;
    };

    /// Shows the level that the configuration is at; those that the player opened on an earlier visit open by
    /// themselves.
    void Show(const LuckyHeistConfiguration& config, Listener listener);
    void BlockSafeButtons();
    void EnableUnopenedSafeButtons();
    const engine::SpritePtr& RewardIcon(LuckyHeistCardType kind) const;
    int SafesOpened() const { return static_cast<int>(_openedSafes.size()); }

private:
    void OnCreated() override;

    void TryOpenSafe(int safe);
    void OpenSafe(int safe, LuckyHeistCardType kind);
    void OnLevelWon(LuckyHeistCardType kind);
    void RevealOtherSafes();
    bool IsOpened(int safe) const;

    engine::Ref<AudioManager> _audioManager;
    engine::Ref<engine::Text> _currentLevel;
    /// By kind.
    std::vector<engine::Ref<UIView_RewardStrip>> _rewardStrips;
    /// By position.
    std::vector<engine::Ref<UIView_SelectableRewardGridObject>> _safeElements;

    const LuckyHeistConfiguration* _config = nullptr;
    Listener _listener;
    struct OpenedSafe {
        int safe;
        LuckyHeistCardType kind;
    };
    std::vector<OpenedSafe> _openedSafes;
};

}  // namespace game::luckyheist
