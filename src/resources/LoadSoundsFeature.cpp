/*
 * Fetches sounds for the minigames and for blackjack from the content server when the player opens
 * them, and keeps each as a SoundResource entity under its name. Both occasions go through Load,
 * which skips what is there already, so the sounds that they share are fetched once and serve
 * both.
 */
#include "backend/records/ConfigSignature.h"
#include "contexts/DI.h"
#include "contexts/GameInfo.h"
#include "contexts/GameResources.h"
#include "gameflow/OnGameState.h"
#include "gameinfo/FeatureSwitches.h"
#include "popups/MinigamesPopup.h"
#include "popups/PopupRequests.h"
#include "resources/IResourceLoader.h"
#include "resources/SoundFeature.h"
#include "util/Format.h"
#include "util/Logger.h"

namespace game {

static bool IsLoaded(GameResourcesContext& resources, const std::string& name) {
    return std::ranges::any_of(resources.GetGroup(GameResourcesMatcher::SoundResource()).entities(),
                               [&](const GameResourcesEntity& sound) { return sound.soundResource().Id == name; });
}

static void Load(Contexts& contexts, std::initializer_list<GameSoundKey> sounds) {
    const ConfigSignature* config = FindConfig(contexts.gameInfo());
    // Without a configuration there is no server address; the next opening tries again.
    if (!config) return;
    for (const GameSoundKey sound : sounds) {
        // With "cdn" as CdnUrl, a sound named "x" is asked for at "cdn/client/sounds/x.mp3".
        const std::string name = GetSoundName(sound), url = Format("{0}/client/sounds/{1}.mp3", config->CdnUrl, name);
        const auto onLoaded = [&contexts, name](const engine::SoundClipPtr& clip) {
            // Checked again on arrival: if the popup was opened twice during the download, both
            // calls get the clip, and only the first may add an entity.
            if (!IsLoaded(contexts.gameResources(), name))
                contexts.gameResources().CreateEntity().AddSoundResource(clip, name);
        };
        // Only logged. No entity is made, so the next opening asks for the sound again.
        const auto onFailure = [name, url](std::exception_ptr) {
            Log().Warning("Failed to load sound resource [{0}] with url: [{1}]", name, url);
        };
        if (!IsLoaded(contexts.gameResources(), name))
            contexts.dI().soundLoader()->LoadFromUrl(url, {})(onLoaded, onFailure).Forget();
    }
}

/// The server may have its own sounds for the games. Until they are there, those that come with the game are heard.
void LoadSoundsFeature(ecs::Feature& loading, Contexts& contexts) {
    using enum GameSoundKey;
    OnPopupOpened(loading, "LoadMinigameSoundsSystem", contexts, {MinigamesPopup::MiniGames}, [&] {
        Load(contexts, {Win, BigWin, Tie, Lose, RouletteBallSpin, RouletteBallStop});
    });
    OnGameState(loading, "InitBjLocationSoundsLoading", contexts, GameState::BlackJack, [&] {
        Load(contexts, {Win, BigWin, Tie, Lose});
    });
}

}  // namespace game
