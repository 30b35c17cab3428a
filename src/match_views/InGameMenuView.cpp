#include "match_views/InGameMenuView.h"

#include "app/ViewsLookup.h"
#include "contexts/Popup.h"
#include "engine/animation/Animator.h"
#include "engine/scene/Fields.h"
#include "gameflow/SoundSettings.h"
#include "match/MatchLevel.h"
#include "popups/Consts.h"
#include "popups/PopupRequests.h"

namespace game {

const engine::ComponentClass InGameMenuView::type =
    engine::Describe<InGameMenuView>("InGameMenuView",
                                     {{"menu", &InGameMenuView::_menu},
                                      {"music", &InGameMenuView::_musicToggle},
                                      {"sounds", &InGameMenuView::_soundEffectsToggle}},
                                     {}, &ReactiveViewBase::type);

void InGameMenuView::ViewEnable() { UpdatedMenu(); }

void InGameMenuView::UpdatedMenu() {
    _menu->SetActive(Menu && Menu->IsOpened);
    if (_menu->activeSelf()) ShowToggles(true);
}

void InGameMenuView::ShowToggles(bool isForced) {
    if (!SoundSettings || !_menu->activeSelf()) return;
    using Consts::Gameplay::Menu::GetToggleAnimatorTriggerName;
    _musicToggle->SetTrigger(GetToggleAnimatorTriggerName(SoundSettings->IsMusicEnabled, isForced));
    _soundEffectsToggle->SetTrigger(GetToggleAnimatorTriggerName(SoundSettings->IsSoundEffectsEnabled, isForced));
}

HandleInGameMenuViewInputSystem::HandleInGameMenuViewInputSystem(Contexts& contexts)
    : HandleViewInputSystem(contexts, ViewsLookup::InGameMenuViewName) {
    using namespace ViewsLookup::InGameMenuView;
    GameplayContext& gameplay = contexts.gameplay();
    OnClick(OpenMenu, [&] {
        if (gameplay.hasGameMenu()) gameplay.ReplaceGameMenu(!gameplay.gameMenu().IsOpened);
    });
    OnClick(Resign, [&] {
        if (PopupEntity* popup = OpenPopup(contexts.popup(), PopupAlias::Resign, *this))
            popup->AddResignPopup(false, PotentialLostValue(contexts));
        gameplay.ReplaceGameMenu(false);
    });
    OnClick(Sound, [&] { SwitchSoundEffects(contexts.gameFlow()); });
    OnClick(Music, [&] { SwitchMusic(contexts.gameFlow()); });
}

}  // namespace game
