/*
 * Holds each part of a player as JSON text until Get asks for it, and from then on as a record.
 * Store writes opened records anew and passes the other texts on untouched, so a part that nobody
 * has opened survives even if it is damaged.
 */
#include "server/Player.h"

#include "backend/records/Json.h"
#include "engine/Log.h"
#include "practice/StoredPart.h"
#include "util/Format.h"

namespace game::practice {

Player::Player(StoredPlayer stored) : _id(stored.Id) {
    for (StoredPart& part : stored.Parts) _parts[part.Name].stored = std::move(part.Content);
}

/// A damaged part begins anew, and what it was stays beside it.
void Player::Read(const std::string& name, Part& part, std::shared_ptr<void> (*make)()) try {
    ReadJson(part.stored, part.value.get(), *part.type);
} catch (const std::exception& error) {
    engine::LogError(Format("Player {0} begins anew with {1}, which is damaged: {2}", _id, name, error.what()));
    part.value = make();
    // A map keeps its references when it grows, so part is still valid here. The fresh value above
    // replaces a record that may be half read.
    _parts[name + ".damaged"].stored = part.stored;
}

void* Player::Get(const std::string& name, const ValueType& type, std::shared_ptr<void> (*make)()) {
    Part& part = _parts[name];
    if (!part.value) {
        part.value = make();
        part.type = &type;
        if (!part.stored.empty()) Read(name, part, make);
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
