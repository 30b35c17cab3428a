#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <stdexcept>

#include "Measurement.h"
#include "server/PracticeServer.h"
#include "start/Client.h"

using namespace engine;
using namespace game;
namespace fs = std::filesystem;

struct Failure : std::runtime_error {
    using std::runtime_error::runtime_error;
};

struct Settings {
    /// Of a server that runs already; empty for one of its own.
    std::string host{};
    int width = 1280, height = 720;
    fs::path pictures = ".", data;
    bool isLogged = false;
};

/// Does what the lines of a script say.
class Driver {
public:
    explicit Driver(const Settings& settings);

    void Run(const std::string& line);
    /// What a person would see and could do.
    std::string Describe();
    void TakePicture(const std::string& name);

private:
    using Words = std::vector<std::string>;
    class LastWarnings;

    void Start();
    void StartServer(int port);
    void StopServer();
    void Command(const std::string& line);
    void Step(std::vector<WindowEvent> events = {});
    void WaitUntil(const std::function<bool()>& condition, const std::string& seconds, const std::string& what);

    void Wait(const Words& words);
    void Expect(const Words& words);
    void Tap(const Words& words);
    void Drag(const Words& words);
    void MoveFinger(const Words& words);
    void Press(const Words& words);
    void RunFor(const Words& words);
    void Type(const Words& words);
    void Minimise(const Words& words);
    void Play(const Words& words);
    void Measure(const Words& words);
    /// Touches what the turn asks for now. The rearmost checkers go first.
    void PlayTurn();
    std::string TryTurn();
    /// At the board that the lobby puts before the player.
    void SitDown();
    /// Closes whatever shows by itself until a board can be chosen, and says what it was.
    void GoHome(int mostTaps);
    /// Empty when it has as many coins as the server says.
    std::string WrongPurse() const;
    /// What must not grow from match to match.
    static std::string Figures();
    /// Fails when nothing can be touched any more, or coins were made or lost.
    void PlayAnything(double seconds, unsigned seed);

    static std::string ValueOf(const std::string& path);
    /// "Settings Waiting", or "none".
    static std::string ShownPopups();
    static bool IsPopupShown(const std::string& alias);
    static SceneObject* Find(const std::string& path, const std::string& viewId);
    /// The middle of each control that a finger would reach.
    static std::vector<Vector2> Controls();
    void Touch(Vector2 place);
    /// Where a finger would touch it. Fails when something else lies there.
    Vector2 PlaceOf(const std::string& path, const std::string& viewId);
    static Vector2 PlaceOf(SceneObject& object);

    Settings _settings;
    std::unique_ptr<Client> _client;
    std::unique_ptr<practice::PracticeServer> _server;
    int _port = 0;
    /// Of a server that has been stopped, for when it starts again.
    std::map<std::string, bool> _switches;
    std::int64_t _secondsAhead = 0;
    std::shared_ptr<LastWarnings> _warnings;
    std::optional<Measurement> _measurement;
    /// Pictures of what showed by itself.
    int _news = 0;
};
