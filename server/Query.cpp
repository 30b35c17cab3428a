/*
 * Returns the first field with that name as it stands in the address, without decoding it.
 */
#include "server/Query.h"

#include <sstream>

namespace game::practice {

std::string QueryValue(const std::string& url, const std::string& name) {
    // Without a "?" this begins at the end of the url, and no field is found.
    std::istringstream fields(url.substr(std::min(url.find('?'), url.size() - 1) + 1));
    for (std::string field; std::getline(fields, field, '&');)
        if (field.starts_with(name + '=')) return field.substr(name.size() + 1);
    return {};
}

}  // namespace game::practice
