/*
 * Draws the announcement popup and carries out what its button promises. The view waits until the
 * popup entity has both the announcement and its pictures, then sets up either the link or the
 * action button. A click on the action button goes to FollowShown, which lets Follow turn the
 * announcement's type into a request in one of the contexts, then tells the server and closes the
 * popup. A forced update stops halfway: it is neither claimed nor closed.
 */
#include <map>

#include "backend/Ask.h"
#include "backend/reports/BIAttributes.h"
#include "backend/requests/AnnouncementClaimRequest.h"
#include "contexts/Challenge.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/PlayerData.h"
#include "contexts/Popup.h"
#include "contexts/private/AnnouncementResource.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/Text.h"
#include "events/treasure_portal/TreasurePortal.h"
#include "gameinfo/FeatureSwitches.h"
#include "popups/LobbyPopup.h"
#include "popups/MultiplayerPopup.h"
#include "popups/PopupRequests.h"
#include "popups/views/PopupView.h"
#include "ui/input/HandleViewInputSystem.h"
#include "ui/widgets/OpenLink.h"
#include "util/Logger.h"
#include "views/AnnouncementPopupView.h"
#include "views/VaultWidgetView.h"

namespace game {
namespace {

using Type = AnnouncementType;

/// Those that aren't here come with a picture of their button.
const std::map<Type, const char*> buttonTexts = {{Type::Informational, "OK"},
                                                 {Type::PlayWithFriends, "Play a Friend"},
                                                 {Type::PlayMiniGame, "Play Now"},
                                                 {Type::PlayBoard, "Play Now"},
                                                 {Type::PlayTournamentBoard, "Play Now"},
                                                 {Type::TournamentLobby, "Go To Lobby"},
                                                 {Type::NewVersionAvailable, "Update Now"},
                                                 {Type::ForceUpdate, "Update Now"},
                                                 {Type::OpenBuyPanel, "Get it now"},
                                                 {Type::CrossPromotion, "OK"},
                                                 {Type::OpenCoupon, "Open Coupon"},
                                                 {Type::SpecialBoards, "See Boards"},
                                                 {Type::OpenQuests, "OK"},
                                                 {Type::OpenChallenge, "OK"}};

/// A picture of the server with one button, which may have pictures too.
class AnnouncementPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return LobbyPopup::Announcement; }

private:
    /// There is nothing to see before the pictures have come.
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override {
        // While something is missing, the base class isn't told either, so the popup stays unseen
        // until a later update finds both parts. Hiding needs no pictures and goes straight
        // through.
        if (request.Show) {
            const auto* pictures = popup.Find<AnnouncementResourceComponent>();
            if (!popup.hasAnnouncementInfo() || !pictures) return;
            Show(popup.announcementInfo(), *pictures);
        }
        PopupView::PopupUpdated(request, popup);
    }

    void Show(const AnnouncementInfoComponent& info, const AnnouncementResourceComponent& pictures) {
        // A cross promotion is opened by the link widget, whose address is the control parameter.
        // Exactly one of the two buttons is active, and both are set each time so that nothing is
        // left over from an earlier announcement.
        const bool isLink = info.Type == Type::CrossPromotion;
        _link->SetUrl(isLink ? info.ControlParameter : "");
        _link->object().SetActive(isLink);
        _action->object().SetActive(!isLink);
        _closeButton->SetActive(info.Closable);
        // The size is taken from the sprite, so it has to be set after the sprite.
        _background->sprite(pictures.Background ? pictures.Background : _defaultBackground);
        _background->SetNativeSize();

        // From here on the code works on the active button, whichever of the two it is.
        engine::Selectable& button = isLink ? *_link->object().GetComponent<engine::Selectable>() : *_action;
        const auto text = buttonTexts.find(info.Type);
        // A picture wins over words. PlayBoard without a picture reads "Play Now", with a picture
        // it has no text; OpenVault isn't in the map and has no text in either case.
        const bool hasWords = !pictures.ActionButtonRegular && text != buttonTexts.end();
        button.object().GetComponentInChildren<engine::Text>(true)->text(hasWords ? text->second : "");
        // The vertical position changes its sign: 200 in the announcement becomes -200 here.
        // Without a position the button is placed at 0 and -184.
        button.transform().anchoredPosition({static_cast<float>(info.ButtonXPosition.value_or(0)),
                                             -static_cast<float>(info.ButtonYPosition.value_or(184))});
        // The pictures of an earlier announcement may have given the button their own size, so the
        // standard size is restored first.
        button.transform().sizeDelta(_buttonSize);
        button.sprites(pictures.ActionButtonRegular ? "" : "frames/button-primary");
        // The old subscription must end before the return below. Otherwise it would go on putting
        // the earlier pictures on a button that now has words.
        _look.End();
        if (!pictures.ActionButtonRegular) return;
        // The pictures are copied because the handler lives on after this call, while the
        // component may be gone by then. The button is a component of the scene and is held by
        // reference.
        const auto look = [&button, pictures](engine::SelectionState state) {
            const engine::SpritePtr& special = state == engine::SelectionState::Pressed ? pictures.ActionButtonDown
                                               : state == engine::SelectionState::Highlighted
                                                   ? pictures.ActionButtonHover
                                                   : pictures.ActionButtonRegular;
            auto& image = *button.object().GetComponent<engine::Image>();
            // A missing picture for a state falls back to the regular one: pressed without a
            // picture of its own looks as it does at rest. States other than pressed and
            // highlighted use the regular picture anyway.
            image.sprite(special ? special : pictures.ActionButtonRegular);
            image.SetNativeSize();
        };
        // The handler runs once by hand, since the subscription reports changes and the button
        // would have no picture until the first of them.
        look(button.state());
        _look = button.stateChanged(look);
    }

    engine::Ref<engine::Image> _background;
    engine::SpritePtr _defaultBackground;
    engine::Ref<engine::Selectable> _action;
    engine::Ref<OpenLink> _link;
    engine::Ref<engine::SceneObject> _closeButton;
    // Keeps the button's pictures in step with its state; it is empty or ended while the button
    // has words.
    engine::Subscription _look;
    // The size of a button without pictures, set in the scene.
    engine::Vector2 _buttonSize;
};

const engine::ComponentClass AnnouncementPopupView::type =
    engine::Describe<AnnouncementPopupView>("AnnouncementPopupView",
                                            {{"background", &AnnouncementPopupView::_background},
                                             {"default-background", &AnnouncementPopupView::_defaultBackground},
                                             {"action", &AnnouncementPopupView::_action},
                                             {"link", &AnnouncementPopupView::_link},
                                             {"button-size", &AnnouncementPopupView::_buttonSize},
                                             {"close", &AnnouncementPopupView::_closeButton}},
                                            {}, &PopupView::type);

// Opens the vault by acting as if its widget in the lobby had been clicked, so whatever handles
// that click does the rest. Nothing happens while the feature is off or the player has no vault.
void OpenVault(Contexts& contexts) {
    if (!IsVaultOfCoinsFeatureOn(contexts.gameInfo()) || !contexts.playerData().hasVaultInfo()) return;
    contexts.input().CreateEntity().AddInputEvent(ViewsLookup::VaultWidgetViewName, "",
                                                  ViewsLookup::VaultWidgetView::VaultButton,
                                                  InputEventType::PointerClick, nullptr);
}

void OpenQuests(Contexts& contexts, int announcement) {
    // One of the two kinds of quests is enough; the request is dropped only when both are off.
    if (!IsQuestsFeatureOn(contexts.gameInfo()) && !IsTimedQuestsFeatureOn(contexts.gameInfo())) return;
    // The source is stored before the flag is raised, so whoever reacts to the flag can already
    // read which announcement led there.
    contexts.gameFlow().ReplaceSourceOfGoToAction(ActionSource::Announcement,
                                                  std::make_shared<BIAttributes>(BIAttributes{{"id", announcement}}));
    contexts.gameFlow().isGoToQuestsAction(true);
}

// The name must match a key exactly, in lower case: "slotsminigame" gives Slots. An unknown name
// still makes a request, with None, while an empty one makes none.
void PlayMiniGame(GameFlowContext& gameFlow, const std::string& name) {
    static const std::map<std::string, MiniGamesEnum> games = {{"blackjackminigame", MiniGamesEnum::BlackJack},
                                                               {"holminigame", MiniGamesEnum::HighOrLow},
                                                               {"rouletteminigame", MiniGamesEnum::MiniRoulette},
                                                               {"slotsminigame", MiniGamesEnum::Slots}};
    if (name.empty()) return;
    const auto game = games.find(name);
    gameFlow.ReplacePlayMiniGameAction(game == games.end() ? MiniGamesEnum::None : game->second);
}

// Mostly leaves a flag or a component behind for other systems instead of opening a screen itself.
// CrossPromotion has no case because its action button is hidden and the link takes its place.
void Follow(Contexts& contexts, const AnnouncementInfoComponent& info) {
    GameFlowContext& gameFlow = contexts.gameFlow();
    switch (info.Type) {
        case Type::Informational: break;
        case Type::OpenTreasurePortal: EnterTreasurePortal(contexts, ActionSource::Announcement); break;
        case Type::PlayWithFriends:
            // A second request isn't made while the popup it leads to is showing or waiting to be
            // shown.
            if (!IsShowingNowOrPending(contexts.popup(), MultiplayerPopup::PvFBoardDescriptionPopup))
                contexts.input().CreateEntity().isOpenPvFPregame(true);
            break;
        case Type::PlayMiniGame: PlayMiniGame(gameFlow, info.ControlParameter); break;
        // There is no board 0.
        case Type::PlayBoard:
            // The parameter is text: "12" becomes 12, and text that doesn't start with a number
            // becomes 0.
            gameFlow.ReplacePlayBoardAction(std::atoi(info.ControlParameter.c_str()), true, "");
            break;
        case Type::ForceUpdate: gameFlow.isForceUpdate(true); break;
        case Type::OpenBuyPanel: gameFlow.isOpenBuyPanelAction(true); break;
        case Type::SpecialBoards: gameFlow.isGoToSpecialBoardsAction(true); break;
        case Type::OpenCoupon: gameFlow.ReplacePendingCoupon(info.ControlParameter); break;
        case Type::OpenChallenge: contexts.challenge().isTryOpenChallengeScreen(true); break;
        case Type::OpenQuests: OpenQuests(contexts, info.Id); break;
        case Type::OpenVault: OpenVault(contexts); break;
        // A type without a case is only logged here, and the caller goes on to claim and close the
        // announcement.
        default:
            Log().Error("HandleAnnouncementPopupViewInputSystem.OnActionButtonPointerClick: unknown action {0}",
                        info.Type);
    }
}

void FollowShown(Contexts& contexts) {
    const PopupEntity* popup = GetPopupShowingEntity(contexts.popup(), LobbyPopup::Announcement);
    if (!popup || !popup->hasAnnouncementInfo()) return;
    // The copy keeps the id and the type readable after Follow, whatever that does to the popup's
    // entity.
    const AnnouncementInfoComponent info = popup->announcementInfo();
    Follow(contexts, info);
    // Nothing else can be done before the game is new.
    if (info.Type == Type::ForceUpdate) return;
    AnnouncementClaimRequest request;
    request.AnnouncementId = info.Id;
    Tell(contexts, std::move(request));
    ClosePopup(contexts.popup(), LobbyPopup::Announcement);
}

const ViewInput input(ViewsLookup::AnnouncementPopupViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    // Closing takes another path than following, and the queue of featured popups depends on it:
    // after the close button it goes on, after most actions it ends.
    on.OnClick(ViewsLookup::AnnouncementPopupView::CloseButton,
               [&] { CloseByButton(contexts.popup(), LobbyPopup::Announcement); });
    on.OnClick(ViewsLookup::AnnouncementPopupView::ActionButton, [&] { FollowShown(contexts); });
});

}  // namespace
}  // namespace game
