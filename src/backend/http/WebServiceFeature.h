#pragma once

#include "ecs/Systems.h"

namespace game {

class Contexts;

/// Sends requests that are entities, and makes entities of their answers.
class WebServiceFeature : public ecs::Feature {
public:
    explicit WebServiceFeature(Contexts& contexts);
};

}  // namespace game
