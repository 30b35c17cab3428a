#pragma once

#include <memory>

/// What is loaded once and shared by all who show or play it.
namespace engine {

class AssetBundle;
class SoundClip;
class Sprite;

using AssetBundlePtr = std::shared_ptr<const AssetBundle>;
using SoundClipPtr = std::shared_ptr<const SoundClip>;
using SpritePtr = std::shared_ptr<const Sprite>;

}  // namespace engine
