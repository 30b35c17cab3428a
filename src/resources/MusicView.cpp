#include "resources/MusicView.h"

#include "contexts/DI.h"
#include "contexts/GameResources.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundClip.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Stage.h"
#include "resources/ISoundManager.h"

namespace game {

/// Of the first music until the one that goes on and on.
static constexpr double LobbyStartLength = 6;

const engine::ComponentClass MusicView::type = engine::Describe<MusicView>(
    "MusicView", {{"lobby-start", &MusicView::_lobbyStartMusic}, {"lobby", &MusicView::_lobbyMainMusic}}, {},
    &ReactiveViewBase::type);

static ISoundManager& Sounds(Contexts& contexts) { return *contexts.dI().soundManager(); }

void MusicView::UpdatedGameState() {
    if (!GameState) return;
    switch (GameState->State) {
        case GameState::Lobby:
        case GameState::Challenge:
        case GameState::BlackJack: return PlayLobbyMusic();
        case GameState::Gameplay: return PlayGamePlayMusic();
        default: StopGamePlayMusic(); StopLobbyMusic();
    }
}

void MusicView::UpdatedMatch() {
    if (Match->Status == MatchStatus::Started)
        PlayGamePlayMusic();
    else
        StopGamePlayMusic();
}

void MusicView::UpdatedMatchingPopup() {
    if (MatchingPopup->Show) StopLobbyMusic();
}

void MusicView::PlayLobbyMusic() {
    if (_lobbySource || _lobbyMusicDelayedStart) return;
    StopGamePlayMusic();
    const auto play = [this](bool fadeIn) {
        _lobbySource = Sounds(C()).Play(_lobbyMainMusic, SoundGroup::Music, true, fadeIn, 0);
    };
    if (std::exchange(_isLobbyStartMusicPlayed, true)) return play(true);
    Sounds(C()).PlayOnce(_lobbyStartMusic, SoundGroup::Music);
    _lobbyMusicDelayedStart = engine::Stage::current().After(LobbyStartLength, [this, play] {
        play(false);
        _lobbyMusicDelayedStart.End();
    });
}

void MusicView::PlayGamePlayMusic() {
    if (_gamePlaySource) return;
    StopLobbyMusic();
    const auto music = C().gameResources().GetGroup(GameResourcesMatcher::LevelMusicResources()).entities();
    if (music.size() == 0) return;
    _gamePlaySource = Sounds(C()).Play(music[0].levelMusicResources().AudioClip, SoundGroup::Music, true, true, 0);
}

void MusicView::StopLobbyMusic() {
    _lobbyMusicDelayedStart.End();
    Sounds(C()).ReleaseAudioSource(_lobbySource.get(), true);
    _lobbySource = nullptr;
}

void MusicView::StopGamePlayMusic() {
    Sounds(C()).ReleaseAudioSource(_gamePlaySource.get(), true);
    _gamePlaySource = nullptr;
}

}  // namespace game
