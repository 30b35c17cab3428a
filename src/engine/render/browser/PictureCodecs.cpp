#include "engine/render/Picture.h"

namespace engine {

/// The browser decodes them (PictureLoading).
Picture PictureFile::Read() const { throw PictureError("it isn't there yet"); }

}  // namespace engine
