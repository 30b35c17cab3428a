// What a hand does with the game: it touches, drags, presses keys, and plays.

#include <algorithm>
#include <map>
#include <random>

#include "Driver.h"
#include "app/ViewBase.h"
#include "contexts/Contexts.h"
#include "contexts/Gameplay.h"
#include "contexts/PlayerData.h"
#include "contexts/Popup.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Screen.h"
#include "engine/ui/Selectable.h"
#include "gameinfo/Profiles.h"
#include "match/Turns.h"
#include "popups/EconomyPopup.h"
#include "popups/EventsPopup.h"
#include "popups/GamePopup.h"
#include "popups/LobbyPopup.h"
#include "popups/MatchPopup.h"
#include "popups/MultiplayerPopup.h"
#include "popups/PlatformPopup.h"
#include "popups/PopupRequests.h"
#include "popups/PopupTable.h"
#include "server/Command.h"
#include "ui/input/InputBase.h"
#include "util/Enum.h"

// The text before the first dot picks views by alias, with or without "View" at the end, and the
// rest names something inside them. Without a dot, find gives npos and npos + 1 is 0, so both
// halves are the whole path. Null means that nothing fits: PlayTurn takes it for a plain no, while
// PlaceOf and MoveFinger make a Failure of it.
SceneObject* Driver::Find(const std::string& path, const std::string& viewId) {
    const std::string viewName = path.substr(0, path.find('.')), name = path.substr(path.find('.') + 1);
    for (ViewBase* view : Stage::current().FindAll<ViewBase>()) {
        if (view->GetAliasName() != viewName && view->GetAliasName() != viewName + "View") continue;
        if (!viewId.empty() && view->ViewId != viewId) continue;
        // The aliases of controls go before the names of objects, so within a view a control wins
        // over an object of the same name.
        for (InputBase* element : view->object().GetComponentsInChildren<InputBase>())
            if (element->ElementAlias == name) return &element->object();
        // An inactive object doesn't end the search: the next view that fits is tried.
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

Vector2 Driver::PlaceOf(SceneObject& object) {
    const Vector2 place = object.transform().worldRectangle().center();
    SceneObject* touched = Canvas::ObjectAt(place);
    // What is touched may be a part of the object, such as its label, so the walk goes up through
    // the parents. Meeting the object means that the touch is its own; running out of parents
    // means that something else covers it. When nothing was hit at all, the walk fails at once.
    for (const SceneObject* other = touched; other != &object; other = other->parent())
        if (!other)
            throw Failure(object.path() + " lies under " + (touched ? touched->path() : "nothing that can be touched"));
    // The canvas is asked in its own units, but window events carry pixels, so the place is
    // converted last.
    return Screen::current().ToPixels(place);
}

void Driver::Touch(Vector2 place) {
    // Each event has a Step of its own, in the order of a real touch, and an empty Step follows
    // before the caller looks at the result.
    Step({{.kind = WindowEvent::Kind::PointerMoved, .position = place}});
    Step({{.kind = WindowEvent::Kind::PointerDown, .position = place}});
    Step({{.kind = WindowEvent::Kind::PointerUp, .position = place}});
    Step();
}

void Driver::Tap(const Words& words) { Touch(PlaceOf(words.at(0), words.size() > 1 ? words[1] : "")); }

void Driver::Drag(const Words& words) {
    // Both ends are looked up before the pointer goes down, so a covered or absent end fails with
    // nothing held.
    const Vector2 from = PlaceOf(words.at(0), words.at(1)), to = PlaceOf(words.at(0), words.at(2));
    Step({{.kind = WindowEvent::Kind::PointerMoved, .position = from}});
    Step({{.kind = WindowEvent::Kind::PointerDown, .position = from}});
    // Twelve even moves: the third is a quarter of the way, and the twelfth is exactly at the end,
    // where the pointer then goes up.
    for (int i = 1; i <= 12; ++i)
        Step(
            {{.kind = WindowEvent::Kind::PointerMoved, .position = from + (to - from) * (static_cast<float>(i) / 12)}});
    Step({{.kind = WindowEvent::Kind::PointerUp, .position = to}});
    Step();
}

void Driver::MoveFinger(const Words& words) {
    // This asks Find and not PlaceOf, so the place may be covered, for instance by what is being
    // dragged. A first word other than "down" or "up" just moves the pointer.
    SceneObject* object = Find(words.at(1), words.size() > 2 ? words[2] : "");
    if (!object) throw Failure("there is no " + words[1] + " to be seen");
    const Vector2 place = Screen::current().ToPixels(object->transform().worldRectangle().center());
    Step({{.kind = WindowEvent::Kind::PointerMoved, .position = place}});
    if (words[0] == "down") Step({{.kind = WindowEvent::Kind::PointerDown, .position = place}});
    if (words[0] == "up") Step({{.kind = WindowEvent::Kind::PointerUp, .position = place, .isFinger = true}});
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

void Driver::Type(const Words& words) {
    Step({{.kind = WindowEvent::Kind::Typed, .text = practice::Command::Join(words)}});
}

void Driver::Minimise(const Words& words) {
    Step({{.kind = WindowEvent::Kind::Minimised, .isOn = true}});
    RunFor(words);
    Step({{.kind = WindowEvent::Kind::Minimised, .isOn = false}});
}

void Driver::PlayTurn() {
    // The first of these that is found gets the only touch of this call. The popups stand before
    // the buttons, since they can lie over them, and an offered double is accepted. When the one
    // found is covered, Tap fails and the later ones aren't tried.
    for (const char* key : {"FtueShowAgainstTheClockPopupView.RightArrow", "DoubleOfferPopupView.YesButton",
                            "RollButtonView.RollButton", "DoneButtonView.DoneButton"})
        if (Find(key, "")) return Tap({key});
    GameplayContext& gameplay = Contexts::sharedInstance().gameplay();
    const GameplayEntity* step = GetLastActionEntity(gameplay);
    // When there is no checker to move yet, this returns quietly, so it can be called again and
    // again at any moment.
    if (!step || !gameplay.isDiceDropped() || !IsMoveBy(gameplay, GameplayPlayerType::Player)) return;
    const std::vector<Pass>& passes = step->action().AvailablePasses;
    // The pass with the smallest From decides, and its number as text is the ViewId: passes from
    // 5, 12 and 18 lead to a tap on point 5.
    if (!passes.empty()) Tap({"PointView.Point", std::to_string(std::ranges::min(passes, {}, &Pass::From).From)});
}

std::vector<Vector2> Driver::Controls() {
    std::vector<Vector2> places;
    for (const Selectable* control : Stage::current().FindAll<Selectable>()) {
        const Vector2 place = control->transform().worldRectangle().center();
        // The same walk as in PlaceOf, but a covered control is just left out.
        const SceneObject* touched = Canvas::ObjectAt(place);
        while (touched && touched != &control->object()) touched = touched->parent();
        const InputBase* input = control->object().GetComponent<InputBase>();
        // A control without an InputBase answers for itself; with one, both must allow the touch.
        const bool isUsable = control->isInteractable() && (!input || input->Interactable);
        const bool endsGame = input && input->ElementAlias == "ExitButton";
        if (touched && isUsable && !endsGame) places.push_back(Screen::current().ToPixels(place));
    }
    return places;
}

/// What kept it from being played: a popup may just be going.
std::string Driver::TryTurn() {
    try {
        PlayTurn();
        return "";
    } catch (const Failure& failure) {
        // The text begins with a colon because Play puts it behind its own message. Only a Failure
        // is caught here; other exceptions go on to the caller.
        return ": " + std::string(failure.what());
    }
}

/// Until the match is over, unless a turn or a popup is enough.
void Driver::Play(const Words& words) {
    if (words.at(0) == "anything") return PlayAnything(std::stod(words.at(1)), std::stoul(words.at(2)));
    if (words.at(0) == "next") return SitDown();
    if (words.at(0) == "home") return GoHome(std::stoi(words.at(1)));
    // The last word is the time limit in each of the three ways that follow; "until" has the
    // popup's name in between.
    const std::string &what = words.at(0), &seconds = words.back();
    const auto isMoving = [] { return IsMoveBy(Contexts::sharedInstance().gameplay(), GameplayPlayerType::Player); };
    if (what != "match" && what != "turn" && what != "until") throw Failure("there is no way to play '" + what + "'");
    // Without this wait "turn" would be over at once, since isOver takes it as done when the
    // player isn't moving.
    if (what == "turn") WaitUntil(isMoving, seconds, "the turn");
    // The end of the match ends "turn" and "until" as well, so neither waits for something that
    // can't come any more.
    const auto isOver = [&] {
        return (what == "turn" && !isMoving()) || (what == "until" && IsPopupShown(words.at(1))) ||
               IsPopupShown("EndGameYouWon") || IsPopupShown("YouLost") ||
               ValueOf("GameFlow.GameState.State") != "Gameplay";
    };
    const double end = _client->loop.stage().clock().time() + std::stod(seconds);
    // Only the latest trouble is kept, for the message at the time limit. The limit is in game
    // time and the pause is 0.4 s, so "play match 900" makes at most about 2250 tries.
    for (std::string trouble; !isOver(); RunFor({"0.4"})) {
        if (_client->loop.stage().clock().time() >= end)
            throw Failure("it isn't over after " + seconds + " s" + trouble);
        trouble = TryTurn();
    }
}

/// What belongs to a match, what a tap at the board leads to, and what goes in a moment.
static constexpr PopupAlias ofTheTable[] = {GamePopup::Waiting,
                                            GamePopup::Generic,
                                            MatchPopup::DiceSelect,
                                            MatchPopup::Resign,
                                            MatchPopup::DoubleOffer,
                                            MatchPopup::DoubleOfferTimer,
                                            MatchPopup::DoubleOfferAcceptResponse,
                                            MatchPopup::PlayerProfile,
                                            MatchPopup::PlayerStatsWidget,
                                            MatchPopup::OpponentStatsWidget,
                                            MultiplayerPopup::EmojiChat,
                                            MultiplayerPopup::MessageChat,
                                            EconomyPopup::VirtualItemsStore,
                                            EconomyPopup::UseVirtualItem,
                                            EconomyPopup::OutOfCoins,
                                            EconomyPopup::PurchaseResult,
                                            EventsPopup::BtbBenchmarkCompleted,
                                            LobbyPopup::YouWonJackpotPopup};
// While one of these shows, Intruder finds no fault with what covers the board.
static constexpr PopupAlias ofTheLine[] = {PlatformPopup::Reconnection, PlatformPopup::ConnectionLost,
                                           PlatformPopup::SessionExpired, PlatformPopup::SwitchSessionPopup};

std::string Driver::Intruder() {
    GameplayContext& gameplay = Contexts::sharedInstance().gameplay();
    PopupContext& popups = Contexts::sharedInstance().popup();
    const auto isShown = [&](PopupAlias alias) { return IsShowingNow(popups, alias); };
    // Something over the board matters only while the match runs and the player has to move;
    // otherwise the answer is empty.
    if (ValueOf("GameFlow.GameState.State") != "Gameplay" || !MatchIs(gameplay, MatchStatus::Started) ||
        !IsMoveBy(gameplay, GameplayPlayerType::Player) || std::ranges::any_of(ofTheLine, isShown))
        return "";
    for (const PopupEntity& popup : popups.GetGroup(PopupMatcher::PopupRequest()).entities()) {
        const auto [alias, show] = popup.popupRequest();
        // The popup must be wanted and on the screen, so one that is only asked for doesn't count.
        // News, hints, tutorials and the popups of the table are excused.
        if (show && popup.isPopupShowing() && !IsNews(alias) && !IsFtue(alias) && !IsTutorial(alias) &&
            !std::ranges::count(ofTheTable, alias))
            return ToText(alias) + " lies over the board";
    }
    // A double that is offered, or about to be, must be answerable: PlaceOf fails when its button
    // is absent or covered, and the text of that failure becomes the answer.
    if (!IsShowingNowOrPending(popups, MatchPopup::DoubleOffer)) return "";
    try {
        PlaceOf("DoubleOfferPopupView.YesButton", "");
        return "";
    } catch (const Failure& failure) {
        return failure.what();
    }
}

/// A child with the phone, while the server comes and goes: taps, often twice, the back key, and now and then the phone
/// is put away.
void Driver::PlayAnything(double seconds, unsigned seed) {
    static constexpr const char* troubles[] = {"cut 20", "fail * 3", "garble * 2", "delay * 5 3", "stop"};
    static constexpr const char* surprises[] = {"server present 300", "server xp 200", "server vault full",
                                                "link vale:open?coupon=HEARTH"};
    // In seconds of game time, for the controls and for the purse alike.
    static constexpr double Patience = 200;
    // Rounds in a row with an intruder that are still forgiven; the fourth fails.
    static constexpr int Glances = 3;
    const Clock& clock = _client->loop.stage().clock();
    // The same seed gives the same row of random numbers, so the choices can be drawn again.
    std::minstd_rand random(seed);
    // In tenths of a percent: chance(.5) is true for 5 of the 1000 remainders, chance(10) for 100.
    const auto chance = [&random](double percent) { return random() % 1000 < percent * 10; };
    double lastControl = clock.time(), lastRightPurse = lastControl;
    int disturbed = 0;
    for (const double end = clock.time() + seconds; clock.time() < end; RunFor({chance(10) ? "3" : "0.4"})) {
        if (clock.time() > lastControl + Patience) throw Failure("nothing can be touched any more");
        // While nothing moves in the lobby, it must become right some time.
        const std::string wrongPurse = ValueOf("GameFlow.GameState.State") == "Lobby" ? WrongPurse() : "";
        // Away from the lobby the text is empty, so the patience starts anew there. Only a purse
        // that stays wrong in the lobby for more than 200 s fails.
        if (wrongPurse.empty()) lastRightPurse = clock.time();
        if (clock.time() > lastRightPurse + Patience) throw Failure(wrongPurse);
        const std::string intruder = Intruder();
        disturbed = intruder.empty() ? 0 : disturbed + 1;
        if (disturbed > Glances) throw Failure("the player's clock runs, and " + intruder);
        if (!_server && chance(5)) Command("start");
        if (_server && chance(1)) Command(troubles[random() % std::size(troubles)]);
        // These are whole lines of a script and go through Run, while the troubles are words for
        // the server and go to Command. They wait until the player has a profile.
        if (_server && chance(1) && IsPlayerProfileExist(Contexts::sharedInstance().playerData()))
            Run(surprises[random() % std::size(surprises)]);
        if (chance(3)) Press({"Escape"});
        if (chance(.5)) Minimise({std::to_string(random() % 30)});
        if (chance(50)) TryTurn();
        // Gathered only after the turn, the key and the pause, since each of them can change what
        // is on the screen.
        std::vector<Vector2> places = Controls();
        if (!places.empty()) lastControl = clock.time();
        const Screen& screen = Screen::current();
        // One place anywhere on the screen joins the controls. So the list is never empty for the
        // remainder below, and with nine controls one touch in ten goes astray.
        places.emplace_back(random() % static_cast<unsigned>(screen.width),
                            random() % static_cast<unsigned>(screen.height));
        const Vector2 place = places[random() % places.size()];
        // The second tap goes to the same place even when the first has changed what lies there.
        for (int taps = chance(30) ? 2 : 1; taps > 0; --taps) Touch(place);
    }
    // The lines that follow in the script find a server again.
    if (!_server) Command("start");
}
