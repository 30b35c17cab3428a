#include "app/Features.h"

namespace game {

/// Leads whoever wants to delete the account to the form for it, after two questions.
void DeleteAccountFlowFeature(ecs::Feature&, Contexts&) {}

}  // namespace game
