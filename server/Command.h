#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace game::practice {

class Player;
class PracticeServer;

/// What tests and scripts tell the server to do: "dice 3 1". Each feature registers its own commands beside its
/// answers; "help" lists them all.
class Command {
public:
    using Words = std::vector<std::string>;

    /// The example begins with the command's name. The function gets the words behind that, and throws when they make
    /// no sense.
    Command(std::string example, std::string help, std::function<void(PracticeServer&, const Words&)> run);
    /// For something that is done to every player.
    Command(std::string example, std::string help, std::function<void(PracticeServer&, Player&, const Words&)> run);

    /// Throws std::runtime_error when there is no such command.
    static void Run(PracticeServer& server, const std::string& line);

    /// All words as one text again.
    static std::string Join(const Words& words);
};

}  // namespace game::practice
