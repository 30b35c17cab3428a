/*
 * Plays the game from lines of text, against a practice server in this process or, when a host is
 * set, a server elsewhere. Run splits a line and hands its words to a command; the commands
 * advance the game through Step, read its state from the contexts and throw Failure when it isn't
 * as expected. Client and server are ended and built anew by "restart" and "server", so what must
 * outlast them, the port, the switches and secondsAhead, is kept in the driver. The client points
 * to the server's http, which ties the order in which they come and go.
 */
#include "Driver.h"

#include <boost/json.hpp>
#include <chrono>
#include <cstdio>
#include <deque>
#include <map>
#include <sstream>

#include "app/ViewBase.h"
#include "contexts/Contexts.h"
#include "contexts/Popup.h"
#include "diagnostics/ContextsDump.h"
#include "ecs/Context.h"
#include "engine/render/Picture.h"
#include "engine/render/Renderer.h"
#include "platform/links/Links.h"
#include "server/Command.h"
#include "server/answers/Calendar.h"
#include "ui/input/InputBase.h"
#include "util/Enum.h"
#include "util/Format.h"
#include "util/LogTargets.h"
#include "util/WideEnums.h"

/// Keeps what might explain a failure.
class Driver::LastWarnings final : public BaseTarget {
public:
    LastWarnings() : BaseTarget(LogLevel::Warning, {}) {}

    // Each text begins with its own line break, so Describe can append the result directly and
    // nothing follows when there were no warnings.
    std::string texts() const {
        std::string all;
        for (const std::string& text : _texts) all += "\n    " + text;
        return all;
    }

private:
    void DoWrite(const LogMessage& message) override {
        // Put together at once, so only plain text is kept and not the message with its arguments.
        _texts.push_back(message.LoggerName + ": " + Format(message.Format, message.FormatArguments));
        // The newest five stay; a sixth pushes out the oldest.
        if (_texts.size() > 5) _texts.pop_front();
    }

    std::deque<std::string> _texts;
};

// The warnings are shared with the logger's targets and outlive a restart, because Start puts the
// same object there again. They have to exist before Start runs.
Driver::Driver(const Settings& settings) : _settings(settings), _warnings(std::make_shared<LastWarnings>()) { Start(); }

/// Once found, it is known even if the program is built anew meanwhile.
static const std::string& BuildFolder() {
    static const std::string folder = fs::canonical("/proc/self/exe").parent_path();
    return folder;
}

// With a practice server every frame is a fixed 1/60 s, however long it takes; the step is 0 with
// a host, where Step keeps to real time instead.
void Driver::Start() {
    _client = std::make_unique<Client>(Client::Settings{.buildFolder = BuildFolder(),
                                                        .dataFolder = _settings.data / "client",
                                                        .loop = {.title = "drive",
                                                                 .width = _settings.width,
                                                                 .height = _settings.height,
                                                                 .step = _settings.host.empty() ? 1. / 60 : 0,
                                                                 .drawsFrames = false}});
    // Replaces all targets, so a script runs quietly. When everything is logged the warnings
    // aren't collected, and Describe has none to show.
    if (!_settings.isLogged) Logger::Targets() = {_warnings};
    // After a restart this is the port from before, so the address stays the same.
    if (_settings.host.empty()) StartServer(_port);
    _client->Start(_server ? _server->http.url() : _settings.host);
}

void Driver::StartServer(int port) {
    _server = std::make_unique<practice::PracticeServer>(practice::PracticeServer::Settings{
        .port = port, .dataFolder = _settings.data / "server", .buildFolder = BuildFolder()});
    // Takes over what StopServer kept and leaves the member empty. The emplace below adds only
    // what is missing: a script that turned "welcome" on still has it on after "stop" and "start".
    _server->switches = std::exchange(_switches, {});
    // Most scripts begin in the lobby, without a word of welcome or a sale, and their players need no hints.
    for (const char* feature : {"welcome", "sales", "tutorials"}) _server->switches.emplace(feature, false);
    // Belongs to the namespace and not to the server, so it is put back by hand once the new
    // server is built.
    practice::secondsAhead = _secondsAhead;
    _client->network.server = &_server->http;
    _port = _server->http.port();
}

void Driver::StopServer() {
    // On "restart" the client is gone already when this runs.
    if (_client) _client->network.server = nullptr;
    // Copied before the reset, since the switches end with the server.
    _switches = _server->switches;
    _secondsAhead = practice::secondsAhead;
    _server.reset();
}

void Driver::Command(const std::string& line) {
    // Even "start" is refused with a host, as the client plays against that one and not against a
    // server in here.
    if (!_settings.host.empty()) throw Failure("the server takes its commands where it runs");
    if (line == "stop") return StopServer();
    if (line == "start") return StartServer(_port);
    if (!_server) throw Failure("the server has been stopped");
    practice::Command::Run(*_server, line);
}

// With a host a frame is held until 16 ms after its start, and a measurement's whole time includes
// that wait. Otherwise the next frame may follow at once.
void Driver::Step(std::vector<WindowEvent> events) {
    const auto start = std::chrono::steady_clock::now();
    _client->loop.Step(std::move(events));
    // Others play at the same time.
    if (!_settings.host.empty()) _client->loop.waitUntil(start + std::chrono::milliseconds(16));
    if (!_measurement) return;
    Renderer::current()->Read(1, 1);  // waits until the picture is done
    const std::chrono::duration<double> time = std::chrono::steady_clock::now() - start;
    _measurement->Add(_client->loop.ownTime(), time.count());
}

void Driver::Measure(const Words& words) {
    _client->loop.drawsFrames = true;
    std::string name = words.at(0);
    for (std::size_t i = 1; i < words.size(); ++i) name += " " + words[i];
    _measurement.emplace(name);
}

void Driver::Run(const std::string& line) {
    static const std::map<std::string, void (Driver::*)(const Words&)> commands = {
        {"wait", &Driver::Wait},       {"expect", &Driver::Expect},     {"tap", &Driver::Tap},
        {"drag", &Driver::Drag},       {"finger", &Driver::MoveFinger}, {"key", &Driver::Press},
        {"run", &Driver::RunFor},      {"play", &Driver::Play},         {"minimise", &Driver::Minimise},
        {"measure", &Driver::Measure}, {"type", &Driver::Type},
    };
    std::istringstream stream(line.substr(0, line.find('#')));
    std::string command;
    if (!(stream >> command)) return;
    if (command == "server") {
        std::string rest;
        std::getline(stream >> std::ws, rest);
        return Command(rest);
    }
    Words words;
    for (std::string word; stream >> word;) words.push_back(word);
    if (command == "picture") return TakePicture(words.at(0));
    if (command == "link") return ReceiveLink(words.at(0));
    if (command == "hurry") return _client->loop.stage().clock().timeScale(std::stod(words.at(0)));
    if (command == "show") {
        for (ecs::Context* context : Contexts::sharedInstance().allContexts())
            if (context->name() == words.at(0)) std::puts(DumpContexts({&context, 1}).c_str());
        // Keeps the dump in its place among other output when stdout is a pipe or a file.
        std::fflush(stdout);
        return;
    }
    if (command == "restart") {
        _client->loop.stage().Quit();
        // The client goes first, as it points to the server's http; StopServer then keeps the
        // switches for Start. A link, if the line has one, is received while no client exists, so
        // it is there before the new one starts.
        _client.reset();
        if (_server) StopServer();
        if (!words.empty()) ReceiveLink(words[0]);
        return Start();
    }
    const auto found = commands.find(command);
    if (found == commands.end()) throw Failure("there is no command '" + command + "'");
    (this->*found->second)(words);
}

/// "GameFlow.GameState.State": of the first entity with that component.
std::string Driver::ValueOf(const std::string& path) {
    // In "GameFlow.GameState.State" the dots are at 8 and 18: the component is the 9 characters
    // from 9, "GameState", and the field begins at 19.
    const std::size_t first = path.find('.'), second = path.find('.', first + 1);
    if (first == path.npos) throw Failure("'" + path + "' isn't CONTEXT.COMPONENT.FIELD");
    const std::string component = path.substr(first + 1, second - first - 1);
    for (const ecs::Context* context : Contexts::sharedInstance().allContexts()) {
        if (context->name() != path.substr(0, first)) continue;
        for (int index = 0; index < context->componentCount(); ++index) {
            if (context->componentType(index).name != component) continue;
            for (const ecs::Entity* entity : context->entities()) {
                if (!entity->has(index)) continue;
                if (second == path.npos) return "there";
                const boost::json::value fields =
                    boost::json::parse(context->componentType(index).toJson(entity->component(index)));
                const boost::json::value& value = fields.at(path.substr(second + 1));
                return value.is_string() ? std::string(value.as_string()) : boost::json::serialize(value);
            }
            return "absent";
        }
    }
    throw Failure("there is no component '" + path + "'");
}

// The aliases in the order of the group, with one space between them, or "none". Popups that wait,
// or whose request no longer asks to be shown, are left out.
std::string Driver::ShownPopups() {
    std::string shown;
    for (const PopupEntity& popup :
         Contexts::sharedInstance().popup().GetGroup(PopupMatcher::PopupRequest()).entities())
        if (popup.isPopupShowing() && popup.popupRequest().Show)
            shown += (shown.empty() ? "" : " ") + ToText(popup.popupRequest().Alias);
    return shown.empty() ? "none" : shown;
}

bool Driver::IsPopupShown(const std::string& alias) {
    // The spaces around both make it match whole names only: "Lost" isn't found in "YouLost". With
    // nothing shown, "none" itself is found, so a script can wait for that too.
    return (" " + ShownPopups() + " ").find(" " + alias + " ") != std::string::npos;
}

void Driver::WaitUntil(const std::function<bool()>& condition, const std::string& seconds, const std::string& what) {
    // In real time a busy machine is slower than a player.
    const double patience = std::stod(seconds) * (_settings.host.empty() ? 1 : 10);
    const double end = _client->loop.stage().clock().time() + patience;
    while (!condition()) {
        if (_client->loop.stage().clock().time() >= end) throw Failure(what + " didn't come within " + seconds + " s");
        Step();
    }
}

void Driver::Wait(const Words& words) {
    if (words.at(0) == "state") return Wait({"GameFlow.GameState.State", words.at(1), words.at(2)});
    if (words.at(0) == "popup") {
        WaitUntil([&] { return IsPopupShown(words.at(1)); }, words.at(2), "the popup " + words[1]);
        return RunFor({"0.5"});  // until it stands still
    }
    if (words.at(0) == "no")
        return WaitUntil([&] { return !IsPopupShown(words.at(2)); }, words.at(3), "the end of the popup " + words[2]);
    WaitUntil([&] { return ValueOf(words[0]) == words.at(1); }, words.at(2), words[0] + " " + words[1]);
}

void Driver::Expect(const Words& words) {
    std::string expected = words.at(1);
    if (words.size() == 4 && words[2] == "+") {
        const auto number = [](const std::string& word) {
            return std::stoll(word.find('.') == word.npos ? word : ValueOf(word));
        };
        expected = std::to_string(number(expected) + number(words[3]));
    } else {
        for (std::size_t i = 2; i < words.size(); ++i) expected += " " + words[i];
    }
    // For popups the whole list is compared, so an additional popup fails the line, and two have
    // to be named in the order in which ShownPopups gives them.
    const std::string value = words[0] == "popup" ? ShownPopups() : ValueOf(words[0]);
    if (value != expected) throw Failure(words[0] + " is " + value + ", not " + expected);
}

void Driver::RunFor(const Words& words) {
    // Frames pass until the stage's clock reaches the end, so a pause is game time and may run
    // over by part of a frame.
    const double end = _client->loop.stage().clock().time() + std::stod(words.at(0));
    while (_client->loop.stage().clock().time() < end) Step();
}

void Driver::TakePicture(const std::string& name) {
    fs::create_directories(_settings.pictures);
    WritePicture(_client->loop.Screenshot(), _settings.pictures / name);
}

// Here waiting popups are listed as well, marked as such, because one that is stuck behind another
// often explains why a script got no further.
std::string Driver::Describe() {
    std::string text = "state " + ValueOf("GameFlow.GameState.State") + "; popups:";
    for (const PopupEntity& popup :
         Contexts::sharedInstance().popup().GetGroup(PopupMatcher::PopupRequest()).entities())
        text += Format(" {0}{1}", popup.popupRequest().Alias, popup.isPopupShowing() ? "" : " (waits)");
    text += "\ncontrols:";
    for (InputBase* element : Stage::current().FindAll<InputBase>())
        if (ViewBase* view = element->View())
            text += " " + view->GetAliasName() + "." + element->ElementAlias +
                    (view->ViewId.empty() ? "" : " " + view->ViewId);
    return text + "\nlast warnings:" + _warnings->texts();
}
