/*
 * Keeps the register that each answer enters as it is constructed, and looks answers up there by
 * path and method.
 */
#include "server/Answer.h"

#include <map>

namespace game::practice {

/// By path.
static std::multimap<std::string, const AnswerBase*, std::less<>>& All() {
    // Made at the first call, so that static answers can enter whatever order their files are
    // initialized in.
    static std::multimap<std::string, const AnswerBase*, std::less<>> answers;
    return answers;
}

/// "/mobile/login{0}" and "/wallet?api_token=" without what follows the path.
static std::string PathOf(const RequestTarget& target) {
    const std::string_view path(target.path);
    // A backend target "/mobile/login{0}" becomes "/api/mobile/login".
    return (target.type == RequestType::BACKEND ? "/api" : "") + std::string(path.substr(0, path.find_first_of("?{")));
}

AnswerBase::AnswerBase(const RequestTarget& target, std::string_view path)
    : _path(path.empty() ? PathOf(target) : std::string(path)),
      _needsPlayer(std::string_view(target.path).ends_with("?api_token=")) {
    All().emplace(_path, this);
}

const AnswerBase* AnswerBase::Find(std::string_view path, std::string_view method) {
    const auto [begin, end] = All().equal_range(path);
    if (begin == end) return nullptr;
    for (auto each = begin; each != end; ++each)
        if (each->second->method() == method) return each->second;
    // When no method fits, the answer that was registered first for the path is taken.
    return begin->second;
}

}  // namespace game::practice
