#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace game::practice {

class PracticeServer;

/// What tests and scripts tell the server to do: "dice 3 1". Each feature registers its own commands beside its
/// answers.
class Command {
public:
    using Words = std::vector<std::string>;

    /// The words behind the name; the function throws when they make no sense.
    Command(std::string_view name, std::function<void(PracticeServer&, const Words&)> run);

    /// Throws std::runtime_error when there is no such command.
    static void Run(PracticeServer& server, const std::string& line);
};

}  // namespace game::practice
