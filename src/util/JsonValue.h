#pragma once

namespace boost::json {
class value;
}

namespace game {

/// A JSON value as a flag, number or text. The server mixes them up, so they turn into each other: 2.5 and "2" are the
/// int 2, 1 is true, null is 0, false or the empty text. Throws if a text is no number, or a number too large.
template <class T>
T ConvertToType(const boost::json::value& value);

}  // namespace game
