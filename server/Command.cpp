/*
 * Keeps the server's commands by name and runs them from a line of text. Static Command objects
 * enter themselves as they are constructed. Run splits a line at whitespace, finds the command by
 * the first word, passes on the rest, and saves the players when the command hasn't thrown.
 */
#include "server/Command.h"

#include <cstdio>
#include <map>
#include <sstream>
#include <stdexcept>

#include "server/PracticeServer.h"

namespace game::practice {

namespace {

struct Entry {
    std::string example, help;
    std::function<void(PracticeServer&, const Command::Words&)> run;
};

}  // namespace

static std::map<std::string, Entry, std::less<>>& All() {
    // Local to the function, so that it exists before the first command enters, whichever file
    // that stands in.
    static std::map<std::string, Entry, std::less<>> commands;
    return commands;
}

Command::Command(std::string example, std::string help, std::function<void(PracticeServer&, const Words&)> run) {
    // Has to be copied out before the example is moved away. A second command of the same name
    // replaces the first.
    std::string name = example.substr(0, example.find(' '));
    All()[std::move(name)] = {std::move(example), std::move(help), std::move(run)};
}

Command::Command(std::string example, std::string help, std::function<void(PracticeServer&, Player&, const Words&)> run)
    : Command(std::move(example), std::move(help), [run = std::move(run)](PracticeServer& server, const Words& words) {
          // Without players the function is never called, so its words go unchecked.
          for (Player* player : server.players.All()) run(server, *player, words);
      }) {}

void Command::Run(PracticeServer& server, const std::string& line) {
    std::istringstream stream(line);
    Words words;
    for (std::string word; stream >> word;) words.push_back(word);
    const auto command = words.empty() ? All().end() : All().find(words[0]);
    if (command == All().end()) throw std::runtime_error("The server doesn't know the command '" + line + "'.");
    words.erase(words.begin());
    try {
        command->second.run(server, words);
    } catch (const std::logic_error&) {
        // std::stoi and vector::at throw logic errors for malformed or missing words. A
        // runtime_error passes through with its own message.
        throw std::runtime_error("It is said so: " + command->second.example);
    }
    server.players.Save();
}

std::string Command::Join(const Words& words) {
    std::string text;
    for (const std::string& word : words) text += (text.empty() ? "" : " ") + word;
    return text;
}

static const Command help("help", "lists these commands, each with an example",
                          [](PracticeServer&, const Command::Words&) {
                              for (const auto& [name, command] : All())
                                  std::printf("%-42s %s\n", command.example.c_str(), command.help.c_str());
                          });

}  // namespace game::practice
