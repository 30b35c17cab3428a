/*
 * Chooses between lobby music, level music and silence from the game state, the match status and
 * the matching popup. Each change ends in one of the Play or Stop methods, and each Play method
 * stops the other music first, so the two overlap only while one fades out. The source references
 * double as state: a set one means that music is already on.
 */
#include "app/DataGroup.h"
#include "contexts/Backend.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/GameResources.h"
#include "contexts/Gameplay.h"
#include "contexts/Popup.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundClip.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Stage.h"
#include "popups/MultiplayerPopup.h"
#include "resources/ISoundManager.h"

namespace game {
namespace {

/// Of the first music until the one that goes on and on.
constexpr double LobbyStartLength = 6;

ISoundManager& Sounds(Contexts& contexts) { return *contexts.dI().soundManager(); }

/// Plays the music of the lobby and of the board. One is enough for the whole game.
class MusicView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

    DataGroup<GameFlowEntity, GameStateComponent> GameState{*this, &MusicView::UpdatedGameState};
    DataGroup<GameplayEntity, MatchComponent> Match{*this, &MusicView::UpdatedMatch};
    DataGroup<PopupEntity, PopupRequestComponent, PopupShowingComponent> MatchingPopup{
        *this, &MusicView::UpdatedMatchingPopup, ecs::GroupEvent::Added,
        [](const PopupEntity& popup) { return popup.popupRequest().Alias == MultiplayerPopup::Matching; }};
    // A failed search for an opponent goes through the state handler, which starts the lobby music
    // again if the game is still in a lobby state.
    DataGroup<BackendEntity, MatchingFailedComponent> MatchingFailed{*this, &MusicView::UpdatedGameState};

private:
    void UpdatedGameState() {
        if (!GameState) return;
        switch (GameState->State) {
            case GameState::Lobby:
            case GameState::Challenge:
            case GameState::BlackJack: return PlayLobbyMusic();
            case GameState::Gameplay: return PlayGamePlayMusic();
            default: StopGamePlayMusic(); StopLobbyMusic();
        }
    }

    void UpdatedMatch() {
        if (Match->Status == MatchStatus::Started)
            PlayGamePlayMusic();
        else
            StopGamePlayMusic();
    }

    /// Without a board there is no match after it.
    void UpdatedMatchingPopup() {
        // Show silences the lobby while the popup is up. When it goes, the music returns only if
        // no start level is set.
        if (MatchingPopup->Show)
            StopLobbyMusic();
        else if (!C().gameFlow().hasStartLevel())
            UpdatedGameState();
    }

    void PlayLobbyMusic() {
        // During the opening piece there is no source yet, so the pending timer counts as playing
        // too. Without that check a second state change would start the opening twice.
        if (_lobbySource || _lobbyMusicDelayedStart) return;
        StopGamePlayMusic();
        const auto play = [this](bool fadeIn) {
            _lobbySource = Sounds(C()).Play(_lobbyMainMusic, SoundGroup::Music, true, fadeIn, 0);
        };
        // exchange returns the old flag: false on the first call, which plays the opening, and
        // true on later ones, which fade the looping piece straight in.
        if (std::exchange(_isLobbyStartMusicPlayed, true)) return play(true);
        Sounds(C()).PlayOnce(_lobbyStartMusic, SoundGroup::Music);
        // The play closure is captured by value, since this method has long returned when the
        // timer fires. There is no fade here because the loop takes over from the opening.
        _lobbyMusicDelayedStart = engine::Stage::current().After(LobbyStartLength, [this, play] {
            play(false);
            _lobbyMusicDelayedStart.End();
        });
    }

    void PlayGamePlayMusic() {
        if (_gamePlaySource) return;
        // The lobby music stops even if no level music turns up below; then it stays silent and a
        // later call tries again.
        StopLobbyMusic();
        const auto music = C().gameResources().GetGroup(GameResourcesMatcher::LevelMusicResources()).entities();
        if (music.size() == 0) return;
        _gamePlaySource = Sounds(C()).Play(music[0].levelMusicResources().AudioClip, SoundGroup::Music, true, true, 0);
    }

    void StopLobbyMusic() {
        // Ends the wait as well, or the loop would start after the lobby was left.
        _lobbyMusicDelayedStart.End();
        Sounds(C()).ReleaseAudioSource(_lobbySource.get(), true);
        _lobbySource = nullptr;
    }

    void StopGamePlayMusic() {
        Sounds(C()).ReleaseAudioSource(_gamePlaySource.get(), true);
        _gamePlaySource = nullptr;
    }

    engine::SoundClipPtr _lobbyStartMusic, _lobbyMainMusic;
    engine::Ref<engine::AudioSource> _lobbySource, _gamePlaySource;
    bool _isLobbyStartMusicPlayed = false;
    engine::Subscription _lobbyMusicDelayedStart;
};

const engine::ComponentClass MusicView::type = engine::Describe<MusicView>(
    "MusicView", {{"lobby-start", &MusicView::_lobbyStartMusic}, {"lobby", &MusicView::_lobbyMainMusic}}, {},
    &ReactiveViewBase::type);

}  // namespace
}  // namespace game
