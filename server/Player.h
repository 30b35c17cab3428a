#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>

#include "backend/records/RecordType.h"
#include "practice/StoredPlayer.h"

namespace game::practice {

/// Somebody whom the server knows. Each feature keeps a record of its own in here, which comes and stays by itself:
///
///     player.Get<practice::Wallet>().Coins -= bet;
class Player {
public:
    explicit Player(StoredPlayer stored);

    std::int64_t id() const { return _id; }

    template <class T>
    T& Get() {
        return *static_cast<T*>(
            Get(T::type.name, valueType<T>, [] { return std::shared_ptr<void>(std::make_shared<T>()); }));
    }

    StoredPlayer Store() const;

private:
    struct Part {
        std::shared_ptr<void> value;
        const ValueType* type;
        /// As long as nobody has asked for it.
        std::string stored;
    };

    void Read(const std::string& name, Part& part, std::shared_ptr<void> (*make)());
    void* Get(const std::string& name, const ValueType& type, std::shared_ptr<void> (*make)());

    std::int64_t _id;
    std::map<std::string, Part> _parts;
};

}  // namespace game::practice
