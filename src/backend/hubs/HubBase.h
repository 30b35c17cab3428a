#pragma once

#include <map>

#include "backend/hubs/HubConnection.h"
#include "backend/records/Json.h"
#include "engine/rx/Observable.h"

namespace game {

/// One of the server's hubs. It outlives the connections that lead there, and so do those who listen to it.
class HubBase {
public:
    HubBase(const HubBase&) = delete;

    const std::string& name() const { return _name; }
    /// Hears the argument when the server calls the method, until the subscription ends.
    template <class T>
    engine::Subscription On(const std::string& method, std::function<void(const T&)> heard) {
        return Listen(method, [heard = std::move(heard)](const boost::json::value& argument) {
            if constexpr (std::is_same_v<T, engine::Unit>)
                heard({});
            else
                heard(ReadJson<T>(argument));
        });
    }
    /// The number of the call; 0 while there is no connection, and then nobody hears of it.
    std::uint64_t CallServer(HubCall call);

    /// The method whose argument made no sense.
    engine::Subject<std::string> OnNonsense;

protected:
    using Method = std::function<void(const boost::json::value& argument)>;

    explicit HubBase(std::string name) : _name(std::move(name)) {}
    ~HubBase() = default;

    /// When the server calls the method, the listeners hear its argument.
    template <class T>
    void Register(const std::string& method, const engine::Subject<T>& listeners) {
        Register<T>(method, [&listeners](const T& argument) { listeners.Next(argument); });
    }
    template <class T>
    void Register(const std::string& method, std::function<void(const T&)> heard) {
        On<T>(method, std::move(heard)).Forget();
    }
    engine::Subscription Listen(const std::string& method, Method heard);

private:
    friend class HubConnection;

    void Receive(const std::string& method, const boost::json::value& argument);

    std::string _name;
    /// By name.
    std::shared_ptr<std::map<std::string, Method>> _methods = std::make_shared<std::map<std::string, Method>>();
    /// Null without one.
    HubConnection* _connection = nullptr;
};

}  // namespace game
