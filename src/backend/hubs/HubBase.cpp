/*
 * Keeps one function for each method name and runs it when the server calls that method, while
 * calls to the server go out through whichever connection is there at the time.
 */
#include "backend/hubs/HubBase.h"

#include <boost/json.hpp>

#include "util/Logger.h"

namespace game {

std::uint64_t HubBase::CallServer(HubCall call) { return _connection ? _connection->Send(_name, std::move(call)) : 0; }

// A second listener for the same name takes the place of the first.
engine::Subscription HubBase::Listen(const std::string& method, Method heard) {
    (*_methods)[method] = std::move(heard);
    // The subscription may outlive the hub, so it holds the methods weakly.
    return engine::Subscription([all = std::weak_ptr(_methods), method] {
        if (const auto methods = all.lock()) methods->erase(method);
    });
}

void HubBase::Receive(const std::string& method, const boost::json::value& argument) {
    static const Logger logger(typeid(HubBase));
    logger.Debug("{0}.{1}: {2}", _name, method, boost::json::serialize(argument));
    const auto known = _methods->find(method);
    // A call that nobody has registered for is logged and dropped, and doesn't reach OnNonsense.
    if (known == _methods->end()) return logger.Warning("Nobody knows {0}.{1}.", _name, method);
    try {
        // Reading the argument and the listener's own work both happen in here, so an exception
        // from either ends up below and doesn't reach the connection.
        known->second(argument);
    } catch (const std::exception& failure) {
        logger.Warning("{0}.{1} makes no sense: {2}", _name, method, failure.what());
        OnNonsense.Next(method);
    }
}

}  // namespace game
