#include "server/Player.h"

#include "backend/records/Json.h"
#include "practice/StoredPart.h"

namespace game::practice {

Player::Player(StoredPlayer stored) : _id(stored.Id) {
    for (StoredPart& part : stored.Parts) _parts[part.Name].stored = std::move(part.Content);
}

void* Player::Get(const std::string& name, const ValueType& type, std::shared_ptr<void> (*make)()) {
    Part& part = _parts[name];
    if (!part.value) {
        part.value = make();
        part.type = &type;
        if (!part.stored.empty()) ReadJson(part.stored, part.value.get(), type);
    }
    return part.value.get();
}

StoredPlayer Player::Store() const {
    StoredPlayer stored{_id, {}};
    for (const auto& [name, part] : _parts)
        stored.Parts.push_back({name, part.value ? WriteJson(part.value.get(), *part.type) : part.stored});
    return stored;
}

}  // namespace game::practice
