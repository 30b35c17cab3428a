// Plays the game by a script, with the server inside and a clock of its own: ten minutes pass in seconds. A line is a
// command; "#" begins a comment. The first one that fails ends it, with what the screen shows.

#include <boost/algorithm/string/replace.hpp>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <iterator>
#include <sstream>

#include "Driver.h"
#include "util/Format.h"

static constexpr char Help[] =
    R"(usage: drive [--size WIDTHxHEIGHT] [--pictures FOLDER] [--data FOLDER] [--log] [--host URL] SCRIPT [WORDS]

  --host URL                   plays on a server that runs already, in real time, so that several can meet there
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
  play match 900               moves, rolls and answers as a hand would, until the result shows or the game is home
  play turn 60                 just the next turn
  play until DoubleOffer 900   or until a popup shows
  play next                    sits down at the board that the lobby puts before the player
  play home 2                  closes what shows by itself until a board can be chosen, in so many taps at most
  play anything 600 7          touches whatever there is, while the server comes and goes; 7 is one way to do so
  key Escape
  type Good evening!           into the field that was tapped
  server dice 3 1              what the practice server understands
  server stop                  it is gone, but its players are kept
  server start                 again, where it was
  run 2.5                      seconds
  minimise 30                  puts the window away for so many seconds
  hurry 20                     lets time pass so many times as fast from now on
  picture lobby.png
  show Gameplay                a context's entities
  link vale:open?coupon=A      the player follows a link into the game
  restart                      closes the game and its own server and opens them again, by a link if one follows
  measure lobby                draws every frame from here on, and says at the next one what they cost
  do steps/enter               the lines of another script beside this one; "$1" there is the first word that follows
)";

/// The script may be followed by the words that "$1" and so on stand for.
static bool Read(int argc, char** argv, Settings& settings, std::vector<std::string>& script) {
    // Options and words may be mixed: what doesn't begin with "--" joins the script, whose first
    // word is the file and whose others are its "$1", "$2" and so on.
    for (int i = 1; i < argc; ++i) {
        const std::string word = argv[i];
        if (word == "--log") {
            settings.isLogged = true;
        } else if (word.starts_with("--")) {
            // Each option but --log takes the next argument, so one at the very end shows the
            // help.
            if (++i == argc) return false;
            // A size that can't be read as two numbers falls through the names below to "return
            // false".
            if (word == "--size" && std::sscanf(argv[i], "%dx%d", &settings.width, &settings.height) == 2) continue;
            if (word == "--pictures")
                settings.pictures = argv[i];
            else if (word == "--data")
                settings.data = argv[i];
            else if (word == "--host")
                settings.host = argv[i];
            else
                return false;
        } else {
            script.push_back(word);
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
        // The words are put in before the line is split, so they can be part of a longer word or
        // be handed on: with "60" as the first word, "do enter $1" gives 60 to the next script.
        for (std::size_t i = 0; i < words.size(); ++i)
            boost::algorithm::replace_all(line, "$" + std::to_string(i + 1), words[i]);
        try {
            std::istringstream stream(line);
            // Split only to recognise "do"; other lines go to the driver as they were written,
            // spaces included.
            std::vector<std::string> call{std::istream_iterator<std::string>(stream), {}};
            if (call.size() > 1 && call[0] == "do")
                PlayLines(driver, script.parent_path() / call[1], {call.begin() + 2, call.end()});
            else
                driver.Run(line);
        } catch (const std::exception& failure) {
            throw Failure(Format("{0}:{1}: {2}\n    {3}", script.string(), number, line, failure.what()));
        }
    }
}

static int Play(const Settings& settings, const std::vector<std::string>& script) {
    // Made outside the try, so that it is still there to describe the screen and take a picture
    // when a line fails.
    Driver driver(settings);
    try {
        // Read refuses an empty script, so there is a first word here.
        PlayLines(driver, script[0], {script.begin() + 1, script.end()});
        return 0;
    } catch (const std::exception& failure) {
        std::fprintf(stderr, "%s\n%s\n", failure.what(), driver.Describe().c_str());
        // Named after the outer script, even when a line of an inner one failed: "steps/enter.txt"
        // gives "enter-failed.png".
        driver.TakePicture(fs::path(script[0]).stem().string() + "-failed.png");
        return 1;
    }
}

int main(int argc, char** argv) {
    Settings settings;
    std::vector<std::string> script;
    // 2 stands for a wrong call, 1 for a script that failed.
    if (!Read(argc, argv, settings, script)) return std::fputs(Help, stderr), 2;
    // The last argument keeps a value that the environment already has, so the game can still be
    // watched in a window. It is set before Play makes the driver, and with it the client.
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    // A folder that was named is used as it is and left in place; only one made here is removed.
    if (!settings.data.empty()) return Play(settings, script);
    std::string folder = fs::temp_directory_path() / "drive.XXXXXX";
    // mkdtemp writes the name it chose over the six X at the end, so it needs the string's own
    // writable buffer.
    settings.data = mkdtemp(folder.data());
    const int result = Play(settings, script);
    // The driver lives inside Play, so the client and the server it owns are gone before their
    // folder is.
    fs::remove_all(settings.data);
    return result;
}
