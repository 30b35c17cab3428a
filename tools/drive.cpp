// Plays the game by a script, with the server inside and a clock of its own: ten minutes pass in seconds. A line is a
// command; "#" begins a comment. The first one that fails ends it, with what the screen shows.

#include <unistd.h>

#include <boost/algorithm/string/replace.hpp>
#include <boost/json.hpp>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <functional>
#include <iterator>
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
#include "engine/ui/Selectable.h"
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

// Shown by main on stderr when the arguments can't be used, with exit code 2. Most commands are
// taken apart in Driver::Run; "do" is the exception, as PlayLines follows it before a line reaches
// the driver. A new command needs a line here as well as its place in Run.
static constexpr char Help[] = R"(usage: drive [--size WIDTHxHEIGHT] [--pictures FOLDER] [--data FOLDER] [--log] SCRIPT

  wait state Lobby 60          seconds of game time, at most
  wait popup EndGameYouWon 900
  wait no popup Waiting 20
  wait Matching.MatchingFlow.CurrentState Active 30
  expect GameFlow.GameState.State Lobby
  expect PlayerData.Wallet.Coins 5000 + Popup.MatchResultPopup.Coins
  tap SettingsPopupView.MusicToggle      a control, or any object of the view
  tap PointView.Point 18                 the third word: the view's ViewId
  drag PointView.Point 0 3               from one view to the other
  finger down PointView.Point 18         or moves there, or up: for what happens in between
  fumble 600 7                 touches whatever there is for so many seconds, in another way for another number
  play match 900               moves, rolls and answers as a hand would, until the result shows or the game is home
  play turn 60                 just the next turn
  play until DoubleOffer 900   or until a popup shows
  play anything 7 600          touches whatever there is, while the server comes and goes; 7 is one way to do so
  key Escape
  server dice 3 1              what the practice server understands
  server stop                  it is gone, but its players are kept
  server start                 again, where it was
  run 2.5                      seconds
  minimise 30                  puts the window away for so many seconds
  hurry 20                     lets time pass so many times as fast from now on
  picture lobby.png
  show Gameplay                a context's entities
  restart                      closes the game and opens it again
  measure lobby                draws every frame from here on, and says at the next one what they cost
  do steps/enter               the lines of another script beside this one; "$1" there is the first word that follows
)";

// What a command throws when the game doesn't do what the script expects. PlayLines catches every
// std::exception and adds the place in the script, but the loops of Driver::Play and PlayAnything
// forgive only this type, so a missing word (std::out_of_range) still ends the script there.
struct Failure : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// Filled by Read. An empty data folder makes main create a temporary one and remove it afterwards;
// a given one is kept, with the subfolders "client" and "server".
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

    // Both times are in seconds; Summary turns them into milliseconds. The two lists grow
    // together, so the length of one is the number of frames for both.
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
    // The file counts in pages, the whole size first and then the resident part, of which only the
    // latter is used. With pages of 4096 bytes, 50000 resident pages give 204.8. If it can't be
    // read, the result is 0.
    std::ifstream file("/proc/self/statm");
    double all = 0, resident = 0;
    file >> all >> resident;
    return resident * static_cast<double>(sysconf(_SC_PAGESIZE)) / 1e6;
}

// Takes a copy because it sorts. The list mustn't be empty, as size() - 1 would wrap around; the
// destructor of Measurement sees to that. The index is rounded down: of 10 times, the median is at
// 4 (from 4.5), the 95 % at 8 (from 8.55) and the worst at 9.
static std::string Summary(std::vector<double> times) {
    std::ranges::sort(times);
    const auto at = [&](double share) { return times[static_cast<std::size_t>(share * (times.size() - 1))] * 1000; };
    char text[50];
    std::snprintf(text, sizeof text, "%.2f %.2f %.2f", at(.5), at(.95), at(1));
    return text;
}

// The report comes when the measurement ends: when the next "measure" replaces it, or when the
// driver goes. A copy of a measurement would print a report of its own, which is why Measure
// builds it in place.
Measurement::~Measurement() {
    if (_ownTimes.empty()) return;
    std::printf("%s: %zu frames, ms (median, 95 %%, worst): own %s, whole %s; %.0f MB\n", _name.c_str(),
                _ownTimes.size(), Summary(_ownTimes).c_str(), Summary(_wholeTimes).c_str(), MemoryInUse());
    // Output that goes to a pipe or a file is held back in a buffer; this way the report is out
    // even if the program ends abruptly later on.
    std::fflush(stdout);
}

// Owns the client and the server and lets the game advance frame by frame through Step. The client
// keeps a plain pointer to the server's http, so whoever replaces or ends the server has to keep
// that pointer in order.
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
    // With 0 the server settles the port itself; another number is used to come back where it was.
    void StartServer(int port);
    void StopServer();
    void Command(const std::string& line);
    void Step(std::vector<WindowEvent> events = {});
    // The seconds stay text, so that the failure can repeat them as the script has them. "what"
    // begins the sentence of the failure.
    void WaitUntil(const std::function<bool()>& condition, const std::string& seconds, const std::string& what);

    void Wait(const Words& words);
    void Expect(const Words& words);
    void Tap(const Words& words);
    void Drag(const Words& words);
    void MoveFinger(const Words& words);
    void Press(const Words& words);
    void RunFor(const Words& words);
    void Minimise(const Words& words);
    void Fumble(const Words& words);
    void Play(const Words& words);
    void Measure(const Words& words);
    /// Touches what the turn asks for now. The rearmost checkers go first.
    void PlayTurn();
    /// Like an impatient child. Fails when nothing can be touched any more.
    void PlayAnything(unsigned seed, double seconds);

    static std::string ValueOf(const std::string& path);
    static bool IsPopupShown(const std::string& alias);
    // Null when nothing fits. An empty viewId accepts any view of that name.
    static SceneObject* Find(const std::string& path, const std::string& viewId);
    /// The middle of each control that a finger would reach.
    static std::vector<Vector2> Controls();
    void Touch(Vector2 place);
    /// Where a finger would touch it. Fails when something else lies there.
    Vector2 PlaceOf(const std::string& path, const std::string& viewId);
    static Vector2 PlaceOf(SceneObject& object);

    Settings _settings;
    std::unique_ptr<Client> _client;
    // Null between "server stop" and "server start".
    std::unique_ptr<practice::PracticeServer> _server;
    // The port that the running or last server really had. The client was given its address once
    // in Start, so a server that starts again must use the same one.
    int _port = 0;
    // Empty until the first "measure"; Step adds a frame only when there is one.
    std::optional<Measurement> _measurement;
};

Driver::Driver(const Settings& settings) : _settings(settings) { Start(); }

// The link leads to the running program, so the result doesn't depend on the folder from which it
// was called.
static std::string BuildFolder() { return fs::canonical("/proc/self/exe").parent_path(); }

// The client has to exist before the server, because StartServer writes the server's http into it,
// and the server before the client's own Start, which needs its address.
void Driver::Start() {
    // The fixed step separates game time from real time: at normal speed, ten minutes are 36000
    // steps, done as fast as the machine can. Frames aren't drawn until Measure asks for them,
    // which saves most of the work a script doesn't look at.
    _client = std::make_unique<Client>(Client::Settings{.buildFolder = BuildFolder(),
                                                        .dataFolder = _settings.data / "client",
                                                        .loop = {.title = "drive",
                                                                 .width = _settings.width,
                                                                 .height = _settings.height,
                                                                 .step = 1. / 60,
                                                                 .drawsFrames = false}});
    // Done after the client is built, so that targets which were added by then go too.
    if (!_settings.isLogged) Logger::Targets().clear();
    StartServer(0);
    _client->Start(_server->http.url());
}

void Driver::StartServer(int port) {
    // The data folder is the same at each start, which is how the players outlive the server.
    _server = std::make_unique<practice::PracticeServer>(practice::PracticeServer::Settings{
        .port = port, .dataFolder = _settings.data / "server", .buildFolder = BuildFolder()});
    // Most scripts begin in the lobby, without a word of welcome.
    _server->switches.emplace("welcome", false);
    _client->network.server = &_server->http;
    // Read back because the port that was asked for may have been 0.
    _port = _server->http.port();
}

void Driver::StopServer() {
    // Has to come before the reset, or the client would keep a pointer to an http that is gone.
    _client->network.server = nullptr;
    _server.reset();
}

// "stop" and "start" are answered here because they end or build the server object itself;
// everything else is left to the practice server, which must be running for it. The qualified name
// below is needed since Command alone means this method.
void Driver::Command(const std::string& line) {
    if (line == "stop") return StopServer();
    if (line == "start") return StartServer(_port);
    if (!_server) throw Failure("the server has been stopped");
    practice::Command::Run(*_server, line);
}

// One frame of the game with the given events. While measuring, the whole time runs from before
// the step until one pixel has been read back, while the own time is what the loop itself reports.
void Driver::Step(std::vector<WindowEvent> events) {
    const auto start = std::chrono::steady_clock::now();
    _client->loop.Step(std::move(events));
    if (!_measurement) return;
    Renderer::current()->Read(1, 1);  // waits until the picture is done
    const std::chrono::duration<double> time = std::chrono::steady_clock::now() - start;
    _measurement->Add(_client->loop.ownTime(), time.count());
}

// Begins a new part; emplace destroys the measurement before it, which prints its report. All
// words together are the name, so it may contain spaces.
void Driver::Measure(const Words& words) {
    _client->loop.drawsFrames = true;
    std::string name = words.at(0);
    for (std::size_t i = 1; i < words.size(); ++i) name += " " + words[i];
    _measurement.emplace(name);
}

void Driver::Run(const std::string& line) {
    // Only commands that take nothing but their words are in the table. The others are answered
    // one by one below, before the table is searched.
    static const std::map<std::string, void (Driver::*)(const Words&)> commands = {
        {"wait", &Driver::Wait},     {"expect", &Driver::Expect},     {"tap", &Driver::Tap},
        {"drag", &Driver::Drag},     {"finger", &Driver::MoveFinger}, {"key", &Driver::Press},
        {"run", &Driver::RunFor},    {"play", &Driver::Play},         {"minimise", &Driver::Minimise},
        {"fumble", &Driver::Fumble}, {"measure", &Driver::Measure},
    };
    // Without a "#", find gives npos and substr keeps the whole line. A "#" cuts the line wherever
    // it stands, also within a word.
    std::istringstream stream(line.substr(0, line.find('#')));
    std::string command;
    if (!(stream >> command)) return;
    if (command == "server") {
        std::string rest;
        // The server gets the rest as it was written, not split into words, since it takes its
        // commands apart itself.
        std::getline(stream >> std::ws, rest);
        return Command(rest);
    }
    Words words;
    for (std::string word; stream >> word;) words.push_back(word);
    if (command == "picture") return TakePicture(words.at(0));
    if (command == "hurry") return _client->loop.stage().clock().timeScale(std::stod(words.at(0)));
    if (command == "show") {
        // A name that no context has prints nothing and is no failure.
        for (ecs::Context* context : Contexts::sharedInstance().allContexts())
            if (context->name() == words.at(0)) std::puts(DumpContexts({&context, 1}).c_str());
        return;
    }
    if (command == "restart") {
        // The stage hears of the end while everything still exists. Then the client goes before
        // the server, as it points to the server's http. The data folders stay, so the new client
        // and server find what the old ones stored.
        _client->loop.stage().Quit();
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
    // For "PlayerData.Wallet.Coins" the dots are at 10 and 17, so the component is the 6
    // characters from 11, "Wallet", and the field begins at 18. With one dot only, second is npos
    // and the component reaches to the end of the path.
    const std::size_t first = path.find('.'), second = path.find('.', first + 1);
    if (first == path.npos) throw Failure("'" + path + "' isn't CONTEXT.COMPONENT.FIELD");
    const std::string component = path.substr(first + 1, second - first - 1);
    for (const ecs::Context* context : Contexts::sharedInstance().allContexts()) {
        if (context->name() != path.substr(0, first)) continue;
        for (int index = 0; index < context->componentCount(); ++index) {
            if (context->componentType(index).name != component) continue;
            for (const ecs::Entity* entity : context->entities()) {
                if (!entity->has(index)) continue;
                // Without a field the question is just whether an entity has the component:
                // "there" or "absent".
                if (second == path.npos) return "there";
                const boost::json::value fields =
                    boost::json::parse(context->componentType(index).toJson(entity->component(index)));
                const boost::json::value& value = fields.at(path.substr(second + 1));
                // Text comes without quotation marks; everything else as JSON writes it, such as
                // 5000 or true. A script has to write the value in just this form.
                return value.is_string() ? std::string(value.as_string()) : boost::json::serialize(value);
            }
            return "absent";
        }
    }
    // A component that no entity has now is "absent", which a script may wait for. A name that no
    // context knows is a mistake in the script and fails.
    throw Failure("there is no component '" + path + "'");
}

// Both are needed: the popup is showing, and its request still asks for it. One that waits its
// turn doesn't count, nor does one whose request no longer wants it shown.
bool Driver::IsPopupShown(const std::string& alias) {
    for (const PopupEntity& popup :
         Contexts::sharedInstance().popup().GetGroup(PopupMatcher::PopupRequest()).entities())
        if (popup.isPopupShowing() && popup.popupRequest().Show && ToText(popup.popupRequest().Alias) == alias)
            return true;
    return false;
}

// The condition is tested before the time, so what is true already costs no frame, and what comes
// with the very last frame still counts. The limit is in time of the stage's clock.
void Driver::WaitUntil(const std::function<bool()>& condition, const std::string& seconds, const std::string& what) {
    const double end = _client->loop.stage().clock().time() + std::stod(seconds);
    while (!condition()) {
        if (_client->loop.stage().clock().time() >= end) throw Failure(what + " didn't come within " + seconds + " s");
        Step();
    }
}

void Driver::Wait(const Words& words) {
    // A short form of the general one at the end: "state Lobby 60" waits for
    // GameFlow.GameState.State to be Lobby.
    if (words.at(0) == "state") return Wait({"GameFlow.GameState.State", words.at(1), words.at(2)});
    if (words.at(0) == "popup") {
        WaitUntil([&] { return IsPopupShown(words.at(1)); }, words.at(2), "the popup " + words[1]);
        return RunFor({"0.5"});  // until it stands still
    }
    if (words.at(0) == "no")
        return WaitUntil([&] { return !IsPopupShown(words.at(2)); }, words.at(3), "the end of the popup " + words[2]);
    // The value is a single word here, because the word after it is the limit.
    WaitUntil([&] { return ValueOf(words[0]) == words.at(1); }, words.at(2), words[0] + " " + words[1]);
}

void Driver::Expect(const Words& words) {
    std::string expected = words.at(1);
    // Exactly four words with "+" in the middle are a sum. In it, a word with a dot is looked up
    // by ValueOf and another is a whole number: 5000 + Popup.MatchResultPopup.Coins expects 5250
    // while that field is 250.
    if (words.size() == 4 && words[2] == "+") {
        const auto number = [](const std::string& word) {
            return std::stoll(word.find('.') == word.npos ? word : ValueOf(word));
        };
        expected = std::to_string(number(expected) + number(words[3]));
    } else {
        // Otherwise the remaining words are joined by spaces, so a value of several words can be
        // expected.
        for (std::size_t i = 2; i < words.size(); ++i) expected += " " + words[i];
    }
    const std::string value = words[0] == "popup" ? (IsPopupShown(expected) ? expected : "none") : ValueOf(words[0]);
    if (value != expected) throw Failure(words[0] + " is " + value + ", not " + expected);
}

SceneObject* Driver::Find(const std::string& path, const std::string& viewId) {
    // Without a dot both names are the whole path, since npos + 1 is 0.
    const std::string viewName = path.substr(0, path.find('.')), name = path.substr(path.find('.') + 1);
    for (ViewBase* view : Stage::current().FindAll<ViewBase>()) {
        // The ending "View" may be left out: "SettingsPopup.MusicToggle" finds the same control as
        // "SettingsPopupView.MusicToggle".
        if (view->GetAliasName() != viewName && view->GetAliasName() != viewName + "View") continue;
        if (!viewId.empty() && view->ViewId != viewId) continue;
        // The alias of an input goes before the name of an object. Only if no input of the view
        // has it are the objects searched, and of those only an active one is taken; otherwise the
        // next view gets its chance.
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
    return PlaceOf(*object);
}

// Goes up from what a finger would touch at the middle until it meets the object, so a label or
// picture inside a button counts as the button. Reaching the top without meeting it means that
// something else covers it, or that nothing there can be touched.
Vector2 Driver::PlaceOf(SceneObject& object) {
    const Vector2 place = object.transform().worldRectangle().center();
    SceneObject* touched = Canvas::ObjectAt(place);
    for (const SceneObject* other = touched; other != &object; other = other->parent())
        if (!other)
            throw Failure(object.path() + " lies under " + (touched ? touched->path() : "nothing that can be touched"));
    // The rectangle is in the world's units, while the events of the window are in pixels.
    return Screen::current().ToPixels(place);
}

void Driver::Tap(const Words& words) { Touch(PlaceOf(words.at(0), words.size() > 1 ? words[1] : "")); }

// Each event has a frame of its own, so the game sees the finger arrive, press and lift one after
// the other. The last frame lets it act on the touch before the next command looks.
void Driver::Touch(Vector2 place) {
    Step({{.kind = WindowEvent::Kind::PointerMoved, .position = place}});
    Step({{.kind = WindowEvent::Kind::PointerDown, .position = place}});
    Step({{.kind = WindowEvent::Kind::PointerUp, .position = place}});
    Step();
}

void Driver::Drag(const Words& words) {
    // Both ends are looked up before the finger goes down, so a covered target fails without
    // leaving a drag half done.
    const Vector2 from = PlaceOf(words.at(0), words.at(1)), to = PlaceOf(words.at(0), words.at(2));
    Step({{.kind = WindowEvent::Kind::PointerMoved, .position = from}});
    Step({{.kind = WindowEvent::Kind::PointerDown, .position = from}});
    // Twelve equal parts, one in each frame: over 120 pixels the finger moves 10 at a time, and
    // the last move ends exactly on the target.
    for (int i = 1; i <= 12; ++i)
        Step(
            {{.kind = WindowEvent::Kind::PointerMoved, .position = from + (to - from) * (static_cast<float>(i) / 12)}});
    Step({{.kind = WindowEvent::Kind::PointerUp, .position = to}});
    Step();
}

// Uses Find rather than PlaceOf, so the place may lie under something else, as it can in the
// middle of a drag. The finger always moves there first; any word but "down" and "up" does no more
// than that.
void Driver::MoveFinger(const Words& words) {
    SceneObject* object = Find(words.at(1), words.size() > 2 ? words[2] : "");
    if (!object) throw Failure("there is no " + words[1] + " to be seen");
    const Vector2 place = Screen::current().ToPixels(object->transform().worldRectangle().center());
    Step({{.kind = WindowEvent::Kind::PointerMoved, .position = place}});
    if (words[0] == "down") Step({{.kind = WindowEvent::Kind::PointerDown, .position = place}});
    if (words[0] == "up") Step({{.kind = WindowEvent::Kind::PointerUp, .position = place}});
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

// Ends with the first frame that reaches the time, so it may run slightly over; with 0 no frame
// passes.
void Driver::RunFor(const Words& words) {
    const double end = _client->loop.stage().clock().time() + std::stod(words.at(0));
    while (_client->loop.stage().clock().time() < end) Step();
}

void Driver::Minimise(const Words& words) {
    Step({{.kind = WindowEvent::Kind::Minimised, .isOn = true}});
    // RunFor ends by the stage's clock, so that clock has to go on while the window is away.
    RunFor(words);
    Step({{.kind = WindowEvent::Kind::Minimised, .isOn = false}});
}

// Climbs like PlaceOf, but leaves out a covered control instead of failing.
std::vector<Vector2> Driver::Controls() {
    std::vector<Vector2> places;
    for (const Selectable* control : Stage::current().FindAll<Selectable>()) {
        const Vector2 place = control->transform().worldRectangle().center();
        const SceneObject* touched = Canvas::ObjectAt(place);
        while (touched && touched != &control->object()) touched = touched->parent();
        const InputBase* input = control->object().GetComponent<InputBase>();
        // Both switches have to be on; a control without an InputBase goes by its own alone.
        const bool isUsable = control->isInteractable() && (!input || input->Interactable);
        if (touched && isUsable && touched->name() != "ExitButton") places.push_back(Screen::current().ToPixels(place));
    }
    return places;
}

/// A child with the phone: taps, often twice, the back key, and now and then the phone is put away.
void Driver::Fumble(const Words& words) {
    const Clock& clock = _client->loop.stage().clock();
    // The number decides the whole sequence of random numbers, so another one gives another way to
    // fumble.
    std::minstd_rand random(std::stoul(words.at(1)));
    const auto chance = [&random](unsigned percent) { return random() % 100 < percent; };
    double lastControl = clock.time();
    for (const double end = clock.time() + std::stod(words[0]); clock.time() < end;) {
        std::vector<Vector2> places = Controls();
        if (!places.empty()) lastControl = clock.time();
        // Counted in game time since Controls last found something, so loading and short
        // animations don't count as being stuck.
        if (clock.time() > lastControl + 120) throw Failure("nothing could be touched for two minutes");
        const Screen& screen = Screen::current();
        // Five places anywhere on the screen join the controls. They touch what isn't a control
        // too, and keep the list from being empty for the remainder below.
        for (int i = 0; i < 5; ++i)
            places.emplace_back(random() % static_cast<unsigned>(screen.width),
                                random() % static_cast<unsigned>(screen.height));
        // In 3 of 100 rounds the window goes away for 0 to 29 seconds, and in 7 % of the other 97,
        // about 6.8, Escape is pressed. The rest are touches.
        if (chance(3))
            Minimise({std::to_string(random() % 30)});
        else if (chance(7))
            Press({"Escape"});
        else
            Touch(places[random() % places.size()]);
        // Half of the rounds go on at once, which makes quick double taps; the others pause, one
        // in five of them for 3 seconds.
        if (chance(50)) RunFor({chance(20) ? "3" : "0.7"});
    }
}

void Driver::PlayTurn() {
    // At most one touch in each call. A button that is there goes before any move, in this order,
    // and Tap fails if a popup covers it; the callers catch that and try again later.
    for (const char* key : {"DoubleOfferPopupView.YesButton", "RollButtonView.RollButton", "DoneButtonView.DoneButton"})
        if (Find(key, "")) return Tap({key});
    GameplayContext& gameplay = Contexts::sharedInstance().gameplay();
    const GameplayEntity* step = GetLastActionEntity(gameplay);
    // Nothing to do until there is an action, the dice have dropped and the move is the player's.
    if (!step || !gameplay.isDiceDropped() || !IsMoveBy(gameplay, GameplayPlayerType::Player)) return;
    const std::vector<Pass>& passes = step->action().AvailablePasses;
    // The pass with the smallest From decides: with passes from 13, 8 and 6, point 6 is tapped.
    if (!passes.empty()) Tap({"PointView.Point", std::to_string(std::ranges::min(passes, {}, &Pass::From).From)});
}

void Driver::PlayAnything(unsigned seed, double seconds) {
    static constexpr const char* troubles[] = {"cut 20", "fail * 3", "garble * 2", "delay * 5 3", "stop"};
    // In seconds of game time, counted from the last touch that succeeded.
    static constexpr double patience = 200;
    std::mt19937 random(seed);
    const auto now = [this] { return _client->loop.stage().clock().time(); };
    double lastTouch = now();
    // The pause stands in the head of the loop so that "continue" passes through it too. Otherwise
    // no time would go by while there are no controls, and the loop would never end.
    for (const double end = now() + seconds; now() < end; RunFor({"0.4"})) {
        if (now() - lastTouch > patience) throw Failure("nothing can be touched any more");
        // A stopped server comes back with a chance of 1 in 20 each round, and a running one gets
        // trouble in 1 of 100, so the game spends most of its time with a server.
        if (!_server && random() % 20 == 0) Command("start");
        if (_server && random() % 100 == 0) Command(troubles[random() % std::size(troubles)]);
        if (random() % 30 == 0) Press({"Escape"});
        try {
            // Every other round makes a sensible move, so that matches get on and later screens
            // are reached. If that fails, the round's random touch is left out as well.
            if (random() % 2) PlayTurn();
            const std::vector<Selectable*> controls = Stage::current().FindAll<Selectable>();
            if (controls.empty()) continue;
            // Picks from all controls, usable or not; PlaceOf fails for a covered one, and then
            // lastTouch stays as it was.
            Touch(PlaceOf(controls[random() % controls.size()]->object()));
            lastTouch = now();
        } catch (const Failure&) {  // something lies above it
        }
    }
    // Lines that follow in the script can count on a server again.
    if (!_server) Command("start");
}

/// Until the match is over, unless a turn or a popup is enough.
void Driver::Play(const Words& words) {
    if (words.at(0) == "anything") return PlayAnything(std::stoul(words.at(1)), std::stod(words.at(2)));
    // The limit is always the last word, because "until" has the name of a popup in between.
    const std::string &what = words.at(0), &seconds = words.back();
    const auto isMoving = [] { return IsMoveBy(Contexts::sharedInstance().gameplay(), GameplayPlayerType::Player); };
    if (what != "match" && what != "turn" && what != "until") throw Failure("there is no way to play '" + what + "'");
    // The wait for the turn has the full limit for itself, and the end below is counted from when
    // it is over: "turn 60" may take up to 120 seconds.
    if (what == "turn") WaitUntil(isMoving, seconds, "the turn");
    const auto isOver = [&] {
        // Whatever was asked for, the result of the match or leaving the Gameplay state ends it
        // too, as no further turn would come.
        return (what == "turn" && !isMoving()) || (what == "until" && IsPopupShown(words.at(1))) ||
               IsPopupShown("EndGameYouWon") || IsPopupShown("YouLost") ||
               ValueOf("GameFlow.GameState.State") != "Gameplay";
    };
    const double end = _client->loop.stage().clock().time() + std::stod(seconds);
    // Holds why the last attempt failed, for the message when time runs out; an attempt that
    // succeeds clears it.
    for (std::string trouble; !isOver(); RunFor({"0.4"})) {
        if (_client->loop.stage().clock().time() >= end)
            throw Failure("it isn't over after " + seconds + " s" + trouble);
        try {
            PlayTurn();
            trouble.clear();
        } catch (const Failure& failure) {  // a popup may just be going
            trouble = ": " + std::string(failure.what());
        }
    }
}

void Driver::TakePicture(const std::string& name) {
    fs::create_directories(_settings.pictures);
    WritePicture(_client->loop.Screenshot(), _settings.pictures / name);
}

// Lists the popups that wait as well as those that show. The controls appear as "tap" wants them,
// such as "PointView.Point 18", so a line can be copied into a script; inputs without a view are
// left out.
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
            // Every option but --log takes the next argument as its value.
            if (++i == argc) return false;
            // A size that doesn't have the form 1280x720 falls through to the last branch and is
            // refused like an unknown option.
            if (word == "--size" && std::sscanf(argv[i], "%dx%d", &settings.width, &settings.height) == 2) continue;
            if (word == "--pictures")
                settings.pictures = argv[i];
            else if (word == "--data")
                settings.data = argv[i];
            else
                return false;
        } else {
            // Of several bare words the last one is the script.
            script = word;
        }
    }
    return !script.empty();
}

/// Another script's lines by "do NAME WORDS…": there "$1" is the first of the words.
static void PlayLines(Driver& driver, const fs::path& script, const std::vector<std::string>& words) {
    std::ifstream file(script);
    if (!file) throw Failure("There is no script " + script.string());
    int number = 0;
    for (std::string line; std::getline(file, line);) {
        ++number;
        // Replaced in the text before it is split, so "$1" may stand inside a word. One without a
        // word to match stays as it is.
        for (std::size_t i = 0; i < words.size(); ++i)
            boost::algorithm::replace_all(line, "$" + std::to_string(i + 1), words[i]);
        try {
            std::istringstream stream(line);
            std::vector<std::string> call{std::istream_iterator<std::string>(stream), {}};
            // The name is looked up beside the script that has the line, not in the current
            // folder, and that script sees only the words given to it here.
            if (call.size() > 1 && call[0] == "do")
                PlayLines(driver, script.parent_path() / call[1], {call.begin() + 2, call.end()});
            else
                driver.Run(line);
        } catch (const std::exception& failure) {
            // A failure in an inner script passes through here once for each script above it, so
            // the message names every line on the way down. The line is shown with its words
            // filled in.
            throw Failure(Format("{0}:{1}: {2}\n    {3}", script.string(), number, line, failure.what()));
        }
    }
}

// Returns the exit code. On failure the driver is still alive, so it can say what the screen shows
// and take a picture: the script "lobby.txt" leaves "lobby-failed.png".
static int Play(const Settings& settings, const fs::path& script) {
    Driver driver(settings);
    try {
        PlayLines(driver, script, {});
        return 0;
    } catch (const std::exception& failure) {
        std::fprintf(stderr, "%s\n%s\n", failure.what(), driver.Describe().c_str());
        driver.TakePicture(script.stem().string() + "-failed.png");
        return 1;
    }
}

int main(int argc, char** argv) {
    Settings settings;
    std::string script;
    if (!Read(argc, argv, settings, script)) return std::fputs(Help, stderr), 2;
    // The 0 keeps a value that the environment already has, so the window can be made visible from
    // outside.
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    if (!settings.data.empty()) return Play(settings, script);
    // A string of its own, because mkdtemp writes the real name over the X's.
    std::string folder = fs::temp_directory_path() / "drive.XXXXXX";
    settings.data = mkdtemp(folder.data());
    const int result = Play(settings, script);
    // The driver lived inside Play, so client and server have let go of the folder by now.
    fs::remove_all(settings.data);
    return result;
}
