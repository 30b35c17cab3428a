/*
 * Writes the contexts as JSON text: a member for each context, in it one for each entity, and in
 * that the components under their names. DumpEntity makes the innermost part, and DumpContexts
 * wraps the rest with Lines.
 */
#include "diagnostics/ContextsDump.h"

#include "ecs/Context.h"
#include "ecs/Json.h"
#include "util/Format.h"

namespace game {

/// Members of a JSON object, each on a line of its own.
static std::string Lines(const std::vector<std::string>& members) {
    std::string text = "{";
    // A text longer than the opening brace already has a member, so a comma comes first. No
    // members give just the two braces, each on its own line.
    for (const std::string& member : members) text += (text.size() > 1 ? ",\n" : "\n") + member;
    return text + "\n}";
}

static std::string DumpEntity(const ecs::Entity& entity) {
    std::string names, components;
    for (int index = 0; index < entity.context().componentCount(); index++) {
        if (!entity.has(index)) continue;
        const ecs::ComponentType& type = entity.context().componentType(index);
        const std::string name = type.name;
        // The match heeds case and hides the whole value, while the name is still listed.
        const bool isSecret = name.find("Token") != name.npos;
        names += (names.empty() ? "" : ", ") + name;
        components += (components.empty() ? "" : ",") + ecs::ToJson(std::string_view(name)) + ": " +
                      (isSecret ? "\"***\"" : type.toJson(entity.component(index)));
    }
    // Doubled braces stand for literal ones, so {{{3}}} puts the components in braces.
    return Format("\"Entity_{0}(*{1})({2})\":{{{3}}}", entity.creationIndex(), entity.retainCount(), names, components);
}

std::string DumpContexts(std::span<ecs::Context* const> contexts) {
    std::vector<std::string> dumps;
    for (const ecs::Context* context : contexts) {
        std::vector<std::string> entities;
        for (const ecs::Entity* entity : context->entities()) entities.push_back(DumpEntity(*entity));
        dumps.push_back(Format("\"{0} ({1} entities, {2} reusable)\":\n", context->name(), context->count(),
                               context->reusableCount()) +
                        Lines(entities));
    }
    return Lines(dumps);
}

}  // namespace game
