#pragma once

#include "engine/rx/Subscription.h"

namespace game {

class Contexts;

/// Does what the page around the game asks for. It may ask only for what is listed here, and coins, sessions and
/// purchases are what the server says, whatever the page claims.
class JsActionsCatcher {
public:
    explicit JsActionsCatcher(Contexts& contexts);

private:
    engine::Subscription _messages;
};

}  // namespace game
