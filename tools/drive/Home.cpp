// From the end of a match to the next board: what a player has to close on the way.

#include <algorithm>
#include <cstdio>

#include "Driver.h"
#include "app/ViewBase.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/PlayerData.h"
#include "contexts/Popup.h"
#include "ecs/Context.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Screen.h"
#include "gameflow/GameStates.h"
#include "gameinfo/Profiles.h"
#include "lobby/LobbyLevelIconListViewItem.h"
#include "popups/PopupTable.h"
#include "practice/Wallet.h"
#include "ui/animators/IAnimatedPopup.h"
#include "ui/input/InputBase.h"
#include "util/Enum.h"
#include "util/Format.h"

static bool IsReachable(SceneObject& object) {
    const SceneObject* touched = Canvas::ObjectAt(object.transform().worldRectangle().center());
    while (touched && touched != &object) touched = touched->parent();
    return touched;
}

/// What is offered is taken; else it is closed.
static InputBase* WayOut(ViewBase& view) {
    std::vector<InputBase*> controls = view.object().GetComponentsInChildren<InputBase>();
    // What can't be touched goes first, so that the control returned is one that a tap would
    // reach.
    std::erase_if(controls,
                  [](const InputBase* control) { return !control->Interactable || !IsReachable(control->object()); });
    // The wishes are the outer loop, so a "Collect" wins over a "Close" that stands before it in
    // the view.
    for (const char* wanted : {"Collect", "Close", ""})
        for (InputBase* control : controls)
            if (control->ElementAlias.find(wanted) != std::string::npos) return control;
    return nullptr;
}

/// The lobby's middle belongs to one.
static bool CanChooseBoard() {
    // The walk up ends at the first parent that is a board of the list, or at null, which means
    // no.
    const SceneObject* touched = Canvas::ObjectAt({});
    while (touched && !touched->GetComponent<LobbyLevelIconListViewItem>()) touched = touched->parent();
    return touched;
}

void Driver::SitDown() {
    if (!CanChooseBoard()) throw Failure("no board stands in the middle");
    Touch(Screen::current().ToPixels({}));
    // Either popup may come, so the name is worked out anew at each look.
    const auto description = [&] {
        return IsPopupShown("AchievementsPregamePopup") ? "AchievementsPregamePopup" : "BoardDescriptionPopup";
    };
    WaitUntil([&] { return IsPopupShown(description()); }, "20", "what is known about the board");
    // Tap takes the button's place as it is at that moment, so the popup gets a second to settle.
    RunFor({"1"});
    Tap({std::string(description()) + "View.PlayButton"});
    Wait({"Gameplay.Match.Status", "Started", "90"});
}

/// Hints leave the way to the next match free.
static bool IsAnythingInTheWay() {
    const auto popups = Contexts::sharedInstance().popup().GetGroup(PopupMatcher::PopupRequest()).entities();
    // Requests count as soon as they ask to be shown, even before anything is on the screen.
    return std::ranges::any_of(popups, [](const PopupEntity& popup) {
        return popup.popupRequest().Show && !IsTutorial(popup.popupRequest().Alias);
    });
}

/// The first popup that the player can leave, and how.
static InputBase* NextTap(const std::function<bool(const std::string&)>& isShown, std::string& popup) {
    for (ViewBase* view : Stage::current().FindAll<ViewBase>())
        if (const auto* shown = dynamic_cast<const IAnimatedPopup*>(view))
            if (popup = ToText(shown->GetPopupAlias()); isShown(popup))
                if (InputBase* control = WayOut(*view)) return control;
    // The name would otherwise be that of the last popup tried, and GoHome compares it from look
    // to look.
    popup.clear();
    return nullptr;
}

void Driver::GoHome(int mostTaps) {
    constexpr double patience = 120;
    const Clock& clock = _client->loop.stage().clock();
    GameFlowContext& gameFlow = Contexts::sharedInstance().gameFlow();
    const double end = clock.time() + patience;
    std::string told, seen;
    int taps = 0;
    // "quiet" is when something last stood in the way. The loop ends once the board has been free
    // for two seconds, so a popup that comes a moment later is still met.
    for (double quiet = clock.time(); clock.time() < quiet + 2; RunFor({"0.5"})) {
        if (clock.time() > end) throw Failure("no board can be chosen after" + told);
        if (IsLobbyQuiet(gameFlow) && CanChooseBoard() && !IsAnythingInTheWay()) continue;
        quiet = clock.time();
        std::string popup;
        InputBase* control = NextTap(IsPopupShown, popup);
        // What has just come may still be moving.
        if (std::exchange(seen, popup) != popup || !control) continue;
        // Taken before the tap. The count goes on from call to call and begins at 101, so the
        // names sort in order.
        TakePicture("news-" + std::to_string(100 + ++_news) + "-" + popup + ".png");
        told += " " + popup + "." + control->ElementAlias;
        // Checked before the touch: with 2 allowed, the third isn't made, but the message names
        // it.
        if (++taps > mostTaps) throw Failure("there is more to close than " + std::to_string(mostTaps) + ":" + told);
        // If the popup is still there after the tap, it must be seen twice again before the next
        // one.
        seen.clear();
        Touch(Screen::current().ToPixels(control->transform().worldRectangle().center()));
        if (control->ElementAlias.find("Collect") == std::string::npos) continue;
        // The coins have the time to fly.
        RunFor({"4"});
        // The four seconds have used up the two of quiet, so without this the loop would end with
        // no further look.
        quiet = clock.time();
    }
    // Only now, with the coins landed, must the purse agree with the server.
    if (const std::string trouble = WrongPurse(); !trouble.empty()) throw Failure(trouble);
    std::printf("%d taps:%s; beside: %s; %s\n", taps, told.c_str(), ShownPopups().c_str(), Figures().c_str());
    std::fflush(stdout);
}

std::string Driver::WrongPurse() const {
    Contexts& contexts = Contexts::sharedInstance();
    // Without a server in this process, or before the player has a profile, there is nothing to
    // compare, and that counts as right.
    if (!_server || !IsPlayerProfileExist(contexts.playerData())) return "";
    practice::Player* player = _server->players.Find(PlayerProfile(contexts.playerData()).id().Value);
    if (!player) return "";
    const std::int64_t shown = Coins(contexts.playerData()), owned = player->Get<practice::Wallet>().Coins;
    return shown == owned ? "" : Format("{0} coins are shown, and the player has {1}", shown, owned);
}

std::string Driver::Figures() {
    std::size_t entities = 0;
    for (const ecs::Context* context : Contexts::sharedInstance().allContexts()) entities += context->count();
    return Format("{0} coins, {1} entities, {2} components, {3} MB", Coins(Contexts::sharedInstance().playerData()),
                  entities, Stage::current().FindAll<Component>(true).size(), static_cast<int>(MemoryInUse()));
}
