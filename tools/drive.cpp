// Plays the game by a script, with the server inside and a clock of its own: ten minutes pass in seconds. A line is a
// command; "#" begins a comment. The first one that fails ends it, with what the screen shows.

#include <unistd.h>

#include <boost/json.hpp>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <functional>
#include <map>
#include <random>
#include <sstream>

#include "app/Client.h"
#include "app/ViewBase.h"
#include "contexts/Contexts.h"
#include "contexts/Gameplay.h"
#include "contexts/Popup.h"
#include "ecs/Context.h"
#include "engine/render/Picture.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Screen.h"
#include "match/Turns.h"
#include "server/Command.h"
#include "server/PracticeServer.h"
#include "ui/input/InputBase.h"
#include "util/ContextsDump.h"
#include "util/Enum.h"
#include "util/Format.h"
#include "util/Logger.h"

using namespace engine;
using namespace game;
namespace fs = std::filesystem;

static constexpr char Help[] = R"(usage: drive [--size WIDTHxHEIGHT] [--pictures FOLDER] [--data FOLDER] [--log] SCRIPT

  wait state Lobby 60          seconds of game time, at most
  wait popup EndGameYouWon 900
  wait no popup Waiting 20
  wait Matching.MatchingFlow.CurrentState Active 30
  expect GameFlow.GameState.State Lobby
  tap SettingsPopupView.MusicToggle      a control, or any object of the view
  tap PointView.Point 18                 the third word: the view's ViewId
  drag PointView.Point 0 3               from one view to the other
  play match 900               moves, rolls and answers as a hand would, until the result shows
  play on 30                   the same for so many seconds
  key Escape
  server dice 3 1              what the practice server understands
  run 2.5                      seconds
  picture lobby.png
  show Gameplay                a context's entities
  restart                      closes the game and opens it again
  measure lobby                draws every frame from here on, and tells what they cost at the next one
)";

struct Failure : std::runtime_error {
    using std::runtime_error::runtime_error;
};

struct Settings {
    int width = 1280, height = 720;
    fs::path pictures = ".", data;
    bool isLogged = false;
};

/// What the frames of a part of the script cost.
class Measurement {
public:
    explicit Measurement(std::string name) : _name(std::move(name)) {}
    ~Measurement();

    void Add(double ownTime, double wholeTime) {
        _ownTimes.push_back(ownTime);
        _wholeTimes.push_back(wholeTime);
    }

private:
    std::string _name;
    std::vector<double> _ownTimes, _wholeTimes;
};

/// In megabytes.
static double MemoryInUse() {
    std::ifstream file("/proc/self/statm");
    double all = 0, resident = 0;
    file >> all >> resident;
    return resident * static_cast<double>(sysconf(_SC_PAGESIZE)) / 1e6;
}

static std::string Summary(std::vector<double> times) {
    std::ranges::sort(times);
    const auto at = [&](double share) { return times[static_cast<std::size_t>(share * (times.size() - 1))] * 1000; };
    char text[50];
    std::snprintf(text, sizeof text, "%.2f %.2f %.2f", at(.5), at(.95), at(1));
    return text;
}

Measurement::~Measurement() {
    if (_ownTimes.empty()) return;
    std::printf("%s: %zu frames, ms (median, 95 %%, worst): own %s, whole %s; %.0f MB\n", _name.c_str(),
                _ownTimes.size(), Summary(_ownTimes).c_str(), Summary(_wholeTimes).c_str(), MemoryInUse());
}

class Driver {
public:
    explicit Driver(const Settings& settings);

    void Run(const std::string& line);
    /// What a person would see and could do.
    std::string Describe();
    void TakePicture(const std::string& name);

private:
    using Words = std::vector<std::string>;

    void Start();
    void Step(std::vector<WindowEvent> events = {});
    void WaitUntil(const std::function<bool()>& condition, const std::string& seconds, const std::string& what);

    void Wait(const Words& words);
    void Expect(const Words& words);
    void Tap(const Words& words);
    void Drag(const Words& words);
    void Press(const Words& words);
    void RunFor(const Words& words);
    void Play(const Words& words);
    void Measure(const Words& words);
    /// Touches what the turn asks for now.
    void PlayTurn();

    static std::string ValueOf(const std::string& path);
    static bool IsPopupShown(const std::string& alias);
    static SceneObject* Find(const std::string& path, const std::string& viewId);
    /// Where a finger would touch it. Fails when something else lies there.
    Vector2 PlaceOf(const std::string& path, const std::string& viewId);

    Settings _settings;
    std::unique_ptr<Client> _client;
    std::unique_ptr<practice::PracticeServer> _server;
    std::minstd_rand _random;
    std::optional<Measurement> _measurement;
};

Driver::Driver(const Settings& settings) : _settings(settings) { Start(); }

void Driver::Start() {
    static const fs::path build = fs::canonical("/proc/self/exe").parent_path();
    _client = std::make_unique<Client>(Client::Settings{.buildFolder = build,
                                                        .dataFolder = _settings.data / "client",
                                                        .loop = {.title = "drive",
                                                                 .width = _settings.width,
                                                                 .height = _settings.height,
                                                                 .step = 1. / 60,
                                                                 .drawsFrames = false}});
    if (!_settings.isLogged) Logger::Targets().clear();
    _server = std::make_unique<practice::PracticeServer>(
        practice::PracticeServer::Settings{.dataFolder = _settings.data / "server", .buildFolder = build});
    _client->network.server = &_server->http;
    _client->Start(_server->http.url());
}

void Driver::Step(std::vector<WindowEvent> events) {
    const auto start = std::chrono::steady_clock::now();
    _client->loop.Step(std::move(events));
    if (_measurement) Renderer::current()->Read(1, 1);  // waits until the picture is done
    const std::chrono::duration<double> time = std::chrono::steady_clock::now() - start;
    if (_measurement) _measurement->Add(_client->loop.ownTime(), time.count());
}

void Driver::Run(const std::string& line) {
    static const std::map<std::string, void (Driver::*)(const Words&)> commands = {
        {"wait", &Driver::Wait}, {"expect", &Driver::Expect}, {"tap", &Driver::Tap},   {"drag", &Driver::Drag},
        {"key", &Driver::Press}, {"run", &Driver::RunFor},    {"play", &Driver::Play}, {"measure", &Driver::Measure},
    };
    std::istringstream stream(line.substr(0, line.find('#')));
    std::string command;
    if (!(stream >> command)) return;
    if (command == "server") {
        std::string rest;
        std::getline(stream >> std::ws, rest);
        return practice::Command::Run(*_server, rest);
    }
    Words words;
    for (std::string word; stream >> word;) words.push_back(word);
    if (command == "picture") return TakePicture(words.at(0));
    if (command == "show") {
        for (ecs::Context* context : Contexts::sharedInstance().allContexts())
            if (context->name() == words.at(0)) std::puts(DumpContexts({&context, 1}).c_str());
        return;
    }
    if (command == "restart") {
        _client.reset();
        _server.reset();
        return Start();
    }
    const auto found = commands.find(command);
    if (found == commands.end()) throw Failure("there is no command '" + command + "'");
    (this->*found->second)(words);
}

/// "GameFlow.GameState.State": of the first entity with that component.
std::string Driver::ValueOf(const std::string& path) {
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

bool Driver::IsPopupShown(const std::string& alias) {
    for (const PopupEntity& popup :
         Contexts::sharedInstance().popup().GetGroup(PopupMatcher::PopupRequest()).entities())
        if (popup.isPopupShowing() && popup.popupRequest().Show && ToText(popup.popupRequest().Alias) == alias)
            return true;
    return false;
}

void Driver::WaitUntil(const std::function<bool()>& condition, const std::string& seconds, const std::string& what) {
    const double end = _client->loop.stage().clock().time() + std::stod(seconds);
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
    for (std::size_t i = 2; i < words.size(); ++i) expected += " " + words[i];
    const std::string value = words[0] == "popup" ? (IsPopupShown(expected) ? expected : "none") : ValueOf(words[0]);
    if (value != expected) throw Failure(words[0] + " is " + value);
}

SceneObject* Driver::Find(const std::string& path, const std::string& viewId) {
    const std::string viewName = path.substr(0, path.find('.')), name = path.substr(path.find('.') + 1);
    for (ViewBase* view : Stage::current().FindAll<ViewBase>()) {
        if (view->GetAliasName() != viewName && view->GetAliasName() != viewName + "View") continue;
        if (!viewId.empty() && view->ViewId != viewId) continue;
        for (InputBase* element : view->object().GetComponentsInChildren<InputBase>())
            if (element->ElementAlias == name) return &element->object();
        SceneObject* object = view->object().name() == name ? &view->object() : view->object().Find(name);
        if (object && object->activeInHierarchy()) return object;
    }
    return nullptr;
}

Vector2 Driver::PlaceOf(const std::string& path, const std::string& viewId) {
    SceneObject* object = Find(path, viewId);
    if (!object) throw Failure("there is no " + path + (viewId.empty() ? "" : " " + viewId) + " to be seen");
    const Vector2 place = object->transform().worldRectangle().center();
    SceneObject* touched = Canvas::ObjectAt(place);
    for (const SceneObject* other = touched; other != object; other = other->parent())
        if (!other) throw Failure(path + " lies under " + (touched ? touched->path() : "nothing that can be touched"));
    return Screen::current().ToPixels(place);
}

void Driver::Tap(const Words& words) {
    const Vector2 place = PlaceOf(words.at(0), words.size() > 1 ? words[1] : "");
    Step({{.kind = WindowEvent::Kind::PointerMoved, .position = place}});
    Step({{.kind = WindowEvent::Kind::PointerDown, .position = place}});
    Step({{.kind = WindowEvent::Kind::PointerUp, .position = place}});
    Step();
}

void Driver::Drag(const Words& words) {
    const Vector2 from = PlaceOf(words.at(0), words.at(1)), to = PlaceOf(words.at(0), words.at(2));
    Step({{.kind = WindowEvent::Kind::PointerMoved, .position = from}});
    Step({{.kind = WindowEvent::Kind::PointerDown, .position = from}});
    for (int i = 1; i <= 12; ++i)
        Step(
            {{.kind = WindowEvent::Kind::PointerMoved, .position = from + (to - from) * (static_cast<float>(i) / 12)}});
    Step({{.kind = WindowEvent::Kind::PointerUp, .position = to}});
    Step();
}

void Driver::Press(const Words& words) {
    static const std::map<std::string, Key> keys = {{"Escape", Key::Escape}, {"Enter", Key::Enter},
                                                    {"Tab", Key::Tab},       {"Space", Key::Space},
                                                    {"Left", Key::Left},     {"Right", Key::Right}};
    const auto key = keys.find(words.at(0));
    if (key == keys.end()) throw Failure("there is no key '" + words[0] + "'");
    Step({{.kind = WindowEvent::Kind::KeyDown, .key = key->second}});
    Step({{.kind = WindowEvent::Kind::KeyUp, .key = key->second}});
}

void Driver::RunFor(const Words& words) {
    const double end = _client->loop.stage().clock().time() + std::stod(words.at(0));
    while (_client->loop.stage().clock().time() < end) Step();
}

void Driver::PlayTurn() {
    for (const char* key : {"DoubleOfferPopupView.YesButton", "RollButtonView.RollButton", "DoneButtonView.DoneButton"})
        if (Find(key, "")) return Tap({key});
    GameplayContext& gameplay = Contexts::sharedInstance().gameplay();
    const GameplayEntity* step = GetLastActionEntity(gameplay);
    if (!step || !gameplay.isDiceDropped() || !IsMoveBy(gameplay, GameplayPlayerType::Player)) return;
    const std::vector<Pass>& passes = step->action().AvailablePasses;
    if (!passes.empty()) Tap({"PointView.Point", std::to_string(passes[_random() % passes.size()].From)});
}

void Driver::Play(const Words& words) {
    const bool isWhole = words.at(0) == "match";
    const auto isOver = [] { return IsPopupShown("EndGameYouWon") || IsPopupShown("YouLost"); };
    const double end = _client->loop.stage().clock().time() + std::stod(words.at(1));
    while (!isOver()) {
        if (_client->loop.stage().clock().time() >= end) {
            if (isWhole) throw Failure("the match isn't over after " + words[1] + " s");
            return;
        }
        PlayTurn();
        RunFor({"0.4"});
    }
}

void Driver::Measure(const Words& words) {
    _client->loop.drawsFrames = true;
    std::string name = words.at(0);
    for (std::size_t i = 1; i < words.size(); ++i) name += " " + words[i];
    _measurement.emplace(name);
}

void Driver::TakePicture(const std::string& name) {
    fs::create_directories(_settings.pictures);
    WritePicture(_client->loop.Screenshot(), _settings.pictures / name);
}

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
    return text;
}

static bool Read(int argc, char** argv, Settings& settings, std::string& script) {
    for (int i = 1; i < argc; ++i) {
        const std::string word = argv[i];
        if (word == "--log") {
            settings.isLogged = true;
        } else if (word.starts_with("--")) {
            if (++i == argc) return false;
            if (word == "--size" && std::sscanf(argv[i], "%dx%d", &settings.width, &settings.height) == 2) continue;
            if (word == "--pictures")
                settings.pictures = argv[i];
            else if (word == "--data")
                settings.data = argv[i];
            else
                return false;
        } else {
            script = word;
        }
    }
    return !script.empty();
}

static int Play(const Settings& settings, const std::string& script) {
    std::ifstream file(script);
    if (!file) return std::fprintf(stderr, "There is no script %s\n", script.c_str()), 2;
    Driver driver(settings);
    int number = 0;
    for (std::string line; std::getline(file, line);) {
        ++number;
        try {
            driver.Run(line);
        } catch (const std::exception& failure) {
            std::fprintf(stderr, "%s:%d: %s\n    %s\n%s\n", script.c_str(), number, line.c_str(), failure.what(),
                         driver.Describe().c_str());
            driver.TakePicture(fs::path(script).stem().string() + "-failed.png");
            return 1;
        }
    }
    return 0;
}

int main(int argc, char** argv) {
    Settings settings;
    std::string script;
    if (!Read(argc, argv, settings, script)) return std::fputs(Help, stderr), 2;
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    if (!settings.data.empty()) return Play(settings, script);
    std::string folder = fs::temp_directory_path() / "drive.XXXXXX";
    settings.data = mkdtemp(folder.data());
    const int result = Play(settings, script);
    fs::remove_all(settings.data);
    return result;
}
