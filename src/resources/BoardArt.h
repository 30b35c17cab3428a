#pragma once

#include <functional>
#include <map>
#include <string>

#include "engine/assets/Assets.h"
#include "engine/rx/Observable.h"

namespace game {

class Contexts;
class IAssetBundleLoader;
struct LevelInfoComponent;

/// What a board looks and sounds like. Boards can be played without music.
struct BoardArt {
    /// By their names, which may have more in front: "Boards/white-piece".
    std::map<std::string, engine::SpritePtr> sprites;
    engine::SoundClipPtr music;

    /// Null when there is none.
    engine::SpritePtr Find(const std::string& name) const;
};

/// The board's own bundle, or the one that its address names: boards may share one. Empty when there is neither.
std::string BundleOf(const LevelInfoComponent& board, const IAssetBundleLoader& bundles);

/// From the bundle of the board's name or, without one, from its atlas and its soundtrack. Loads it once, or fails.
engine::Observable<BoardArt> LoadBoardArt(Contexts& contexts, const LevelInfoComponent& board,
                                          std::function<void(float)> progress);
void UnloadBoardArt(Contexts& contexts, const LevelInfoComponent& board);

}  // namespace game
