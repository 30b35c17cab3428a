/*
 * Declares a view that listens to four groups of entities and turns their changes into music. The
 * game state, the match, the matching popup and a failed matching each lead to a handler, and the
 * handlers share the sources and the timer below.
 */
#pragma once

#include "app/DataGroup.h"
#include "contexts/Backend.h"
#include "contexts/GameFlow.h"
#include "contexts/Gameplay.h"
#include "contexts/Popup.h"
#include "popups/PopupAlias.h"

namespace engine {
class AudioSource;
}

namespace game {

/// Plays the music of the lobby and of the board. One is enough for the whole game.
class MusicView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    DataGroup<GameFlowEntity, GameStateComponent> GameState{*this, &MusicView::UpdatedGameState};
    DataGroup<GameplayEntity, MatchComponent> Match{*this, &MusicView::UpdatedMatch};
    // The filter reads the popup's request, while the handler reads its Show value, so the group
    // needs both components.
    DataGroup<PopupEntity, PopupRequestComponent, PopupShowingComponent> MatchingPopup{
        *this, &MusicView::UpdatedMatchingPopup, ecs::GroupEvent::Added,
        [](const PopupEntity& popup) { return popup.popupRequest().Alias == PopupAlias::Matching; }};
    DataGroup<BackendEntity, MatchingFailedComponent> MatchingFailed{*this, &MusicView::UpdatedGameState};

private:
    void UpdatedGameState();
    void UpdatedMatch();
    void UpdatedMatchingPopup();

    void PlayLobbyMusic();
    void PlayGamePlayMusic();
    void StopLobbyMusic();
    void StopGamePlayMusic();

    engine::SoundClipPtr _lobbyStartMusic, _lobbyMainMusic;
    // Null while that music isn't playing; the Play methods return early on a set one.
    engine::Ref<engine::AudioSource> _lobbySource, _gamePlaySource;
    bool _isLobbyStartMusicPlayed = false;
    // Pending between the opening piece and the loop; stopping the lobby music must end it.
    engine::Subscription _lobbyMusicDelayedStart;
};

}  // namespace game
