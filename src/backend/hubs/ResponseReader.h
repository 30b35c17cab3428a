#pragma once

#include <any>

namespace boost::json {
class value;
}

namespace game {

/// Turns a hub's answer into a value for ResponseData. Throws when the answer makes no sense.
using ResponseReader = std::any (*)(const boost::json::value& answer);

}  // namespace game
