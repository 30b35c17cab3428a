/*
 * Shows the games chest, with one tab and one game object for each row of a fixed table. A click
 * on a tab changes nothing in the view itself: it replaces the SwitchMiniGame component, and the
 * data group on that component then calls UpdatedGame, which redraws all tabs. The config decides
 * separately, through the feature switches, which tabs can be pressed.
 */
#include <array>

#include "app/DataGroup.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Selectable.h"
#include "gameinfo/FeatureSwitches.h"
#include "popups/MinigamesPopup.h"
#include "popups/PopupRequests.h"
#include "popups/views/PopupView.h"
#include "ui/input/HandleViewInputSystem.h"
#include "util/Enum.h"
#include "views/MiniGamesPopupView.h"

namespace game {
namespace {

/// The games chest. Each game has a tab and an object called after its MiniGamesEnum; only the chosen one is active.
class MiniGamesPopup final : public PopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return MinigamesPopup::MiniGames; }

private:
    struct Tab {
        MiniGamesEnum game;
        // A pointer to a member rather than an object: the table is static and shared, and each
        // view looks up its own object through it.
        engine::Ref<engine::SceneObject> MiniGamesPopup::*object;
        FeatureSwitch<BaseFeature> isOn;
    };
    static const std::array<Tab, 4> tabs;

    // Changes only whether the tabs can be pressed. The chosen game stays chosen even if its
    // feature is off.
    void UpdatedConfig() {
        for (const Tab& tab : tabs)
            (this->*tab.object)->GetComponent<engine::Selectable>()->interactable(tab.isOn(C().gameInfo()));
    }

    void UpdatedGame() {
        for (const Tab& tab : tabs) {
            // With MiniGamesEnum::None no row matches, so all tabs are idle and no game is active.
            const bool isChosen = Game->MiniGame == tab.game;
            const engine::SceneObject& object = *(this->*tab.object);
            object.Find("Idle")->SetActive(!isChosen);
            object.Find("Selected")->SetActive(isChosen);
            // The object is found by the text of the enum value, so a game renamed in the enum
            // must be renamed in the scene too.
            _games->Find(ToText(tab.game))->SetActive(isChosen);
        }
    }

    DataGroup<GameInfoEntity, ConfigComponent> Config{*this, &MiniGamesPopup::UpdatedConfig};
    DataGroup<GameFlowEntity, SwitchMiniGameComponent> Game{*this, &MiniGamesPopup::UpdatedGame};

    engine::Ref<engine::SceneObject> _blackJack, _highOrLow, _roulette, _slots, _games;
};

const std::array<MiniGamesPopup::Tab, 4> MiniGamesPopup::tabs = {{
    {MiniGamesEnum::BlackJack, &MiniGamesPopup::_blackJack, IsBlackjackMinigameFeatureOn},
    {MiniGamesEnum::HighOrLow, &MiniGamesPopup::_highOrLow, IsHolMinigameFeatureOn},
    {MiniGamesEnum::MiniRoulette, &MiniGamesPopup::_roulette, IsRouletteMinigameFeatureOn},
    {MiniGamesEnum::Slots, &MiniGamesPopup::_slots, IsSlotsMinigameFeatureOn},
}};

const engine::ComponentClass MiniGamesPopup::type =
    engine::Describe<MiniGamesPopup>("MiniGamesPopup",
                                     {{"blackjack", &MiniGamesPopup::_blackJack},
                                      {"high-or-low", &MiniGamesPopup::_highOrLow},
                                      {"roulette", &MiniGamesPopup::_roulette},
                                      {"slots", &MiniGamesPopup::_slots},
                                      {"games", &MiniGamesPopup::_games}},
                                     {}, &PopupView::type);

}  // namespace

static const ViewInput input(ViewsLookup::MiniGamesPopupViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    using namespace ViewsLookup::MiniGamesPopupView;
    const auto choose = [&](MiniGamesEnum game) {
        // The handler runs long after choose has returned, so the game is captured by value.
        return [&contexts, game] { contexts.gameFlow().ReplaceSwitchMiniGame(game); };
    };
    on.OnClick(BlackJackButton, choose(MiniGamesEnum::BlackJack));
    on.OnClick(HighLowButton, choose(MiniGamesEnum::HighOrLow));
    on.OnClick(RouletteButton, choose(MiniGamesEnum::MiniRoulette));
    on.OnClick(SlotButton, choose(MiniGamesEnum::Slots));
    on.OnClick(CloseButton, [&] { ClosePopup(contexts.popup(), MinigamesPopup::MiniGames); });
});

}  // namespace game
