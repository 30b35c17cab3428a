#include "app/Features.h"

namespace game {

/// Who writes to whom stays between them: only the buttons count.
void ChatBIFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
