#pragma once

#include "engine/render/Picture.h"

namespace engine {

/// How phones keep pictures in graphics memory: blocks of 4 x 4 pixels.
enum class EtcFormat { Rgb, RgbWithHoles, Rgba };

/// Reads version 1 and 2. Throws PictureError when there are too few blocks for the size.
Picture DecodeEtc(EtcFormat format, int width, int height, std::span<const std::byte> blocks);

}  // namespace engine
