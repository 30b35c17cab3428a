#include "server/Command.h"

#include <map>
#include <sstream>
#include <stdexcept>

namespace game::practice {

static auto& All() {
    static std::map<std::string, std::function<void(PracticeServer&, const Command::Words&)>, std::less<>> commands;
    return commands;
}

Command::Command(std::string_view name, std::function<void(PracticeServer&, const Words&)> run) {
    All().emplace(name, std::move(run));
}

void Command::Run(PracticeServer& server, const std::string& line) {
    std::istringstream stream(line);
    Words words;
    for (std::string word; stream >> word;) words.push_back(word);
    const auto command = words.empty() ? All().end() : All().find(words[0]);
    if (command == All().end()) throw std::runtime_error("The server doesn't know the command '" + line + "'.");
    words.erase(words.begin());
    command->second(server, words);
}

}  // namespace game::practice
