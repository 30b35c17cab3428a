/*
 * Shows or hides the entries of the lobby's bottom bar and answers clicks on them. The data groups
 * all call the same UpdateView, which reads switches and contexts afresh, so it doesn't matter
 * which of them changed or in what order. Clicks don't touch the plates: they write to the
 * contexts, and the view follows when a component it watches changes.
 */
#include "analytics/ads/Placements.h"
#include "app/DataGroup.h"
#include "backend/records/ConfigSignature.h"
#include "backend/records/MiniGamesPopupConfig.h"
#include "challenge/ChallengeState.h"
#include "contexts/Ads.h"
#include "contexts/Challenge.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/Text.h"
#include "gameinfo/FeatureSwitches.h"
#include "popups/PopupRequests.h"
#include "popups/ProgressionPopup.h"
#include "ui/input/HandleViewInputSystem.h"
#include "util/Format.h"
#include "util/Logger.h"
#include "views/BottomBarView.h"

namespace game {
namespace {

/// What there is to do besides the boards. It says which plates lie on the sill; what stands on them is up to those who
/// own them.
class BottomBarView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    void UpdateView() {
        UpdateGames();
        UpdateQuests();
        // The component for time that is over wins: while it is there, the plate is hidden even if
        // the challenge still counts as active.
        _challenge->SetActive(IsChallengeFeatureOn(C().gameInfo()) && !TimeIsOver &&
                              IsChallengeActive(C().challenge()));
        // ShowVideo turns off the component read here, so the button goes after a click until that
        // component is set again.
        _video->SetActive(bool{LobbyAds});
        // The others stand still when the last film has been seen.
        _videoPlace->SetActive(IsAdsInLobbyFeatureOn(C().gameInfo()) && LobbyPlacement(C().ads()));
    }

    void UpdateGames() {
        GameInfoContext& gameInfo = C().gameInfo();
        // The button of large quests takes the place of the slots.
        const bool areSlotsOn =
            IsSlotsMinigameFeatureOn(gameInfo) && !(IsQuestsFeatureOn(gameInfo) && IsQuestsButtonFeatureOn(gameInfo));
        _games->SetActive(bool{GamesFeature});
        // The lock follows the presence of the component alone, and not the level shown beside it.
        _gamesLock->SetActive(!GamesUnlocked);
        // Without a config, or without its section on mini games, the label keeps the text it had.
        if (const ConfigSignature* config = FindConfig(gameInfo); config && config->MiniGamesPopup)
            _gamesLevel->text(Format("Level {0}", config->MiniGamesPopup->UnlockLevel));
        _slots->SetActive(areSlotsOn);
        // Blackjack stays in view and merely stops reacting when its feature is off, while the
        // other three games are hidden.
        _blackjack->interactable(IsBlackjackMinigameFeatureOn(gameInfo));
        _roulette->SetActive(IsRouletteMinigameFeatureOn(gameInfo));
        _highOrLow->SetActive(IsHolMinigameFeatureOn(gameInfo));
    }

    void UpdateQuests() {
        GameInfoContext& gameInfo = C().gameInfo();
        const bool areOn = IsQuestsFeatureOn(gameInfo), areTimed = IsTimedQuestsFeatureOn(gameInfo);
        // The large plate also needs a multiplier. If the quests and their button are on but the
        // multiplier is missing, the classic plate is shown instead.
        const bool areSupersized = areOn && !areTimed && IsQuestsButtonFeatureOn(gameInfo) && Multiplier;
        // Whenever this outer plate is on, exactly one of the three inside it is too. Timed quests
        // win: with both features on, the classic and the supersized plate are off.
        _quests->SetActive(areOn || areTimed);
        _classicQuests->SetActive(areOn && !areTimed && !areSupersized);
        _supersizedQuests->SetActive(areSupersized);
        _timedQuests->SetActive(areTimed);
    }

    DataGroup<GameInfoEntity, ConfigComponent> Config{*this, &BottomBarView::UpdateView};
    // Unlike the config, this group and those below also report removal, because a component that
    // goes missing changes what is shown as well.
    DataGroup<GameInfoEntity, MiniGamesFeatureEnabledComponent> GamesFeature{*this, &BottomBarView::UpdateView,
                                                                             AddedOrRemoved};
    DataGroup<GameInfoEntity, MiniGamesUnlockedComponent> GamesUnlocked{*this, &BottomBarView::UpdateView,
                                                                        AddedOrRemoved};
    DataGroup<GameInfoEntity, QuestsMultiplierComponent> Multiplier{*this, &BottomBarView::UpdateView, AddedOrRemoved};
    // UpdateView doesn't read this group or TimeLeft. They are here to run it again when the
    // challenge changes, and it then asks the challenge context itself.
    DataGroup<ChallengeEntity, ChallengeConfigComponent> Challenge{*this, &BottomBarView::UpdateView, AddedOrRemoved};
    DataGroup<ChallengeEntity, ChallengeTimerComponent> TimeLeft{*this, &BottomBarView::UpdateView, AddedOrRemoved};
    DataGroup<ChallengeEntity, ChallengeTimeIsOverComponent> TimeIsOver{*this, &BottomBarView::UpdateView,
                                                                        AddedOrRemoved};
    DataGroup<AdsEntity, ShowLobbyAdsButtonComponent> LobbyAds{*this, &BottomBarView::UpdateView, AddedOrRemoved};

    engine::Ref<engine::SceneObject> _games, _gamesLock, _slots, _roulette, _highOrLow, _quests, _classicQuests,
        _supersizedQuests, _timedQuests, _challenge, _video, _videoPlace;
    engine::Ref<engine::Text> _gamesLevel;
    engine::Ref<engine::Selectable> _blackjack;
};

const engine::ComponentClass BottomBarView::type =
    engine::Describe<BottomBarView>("BottomBarView",
                                    {{"games", &BottomBarView::_games},
                                     {"games-lock", &BottomBarView::_gamesLock},
                                     {"games-level", &BottomBarView::_gamesLevel},
                                     {"slots", &BottomBarView::_slots},
                                     {"blackjack", &BottomBarView::_blackjack},
                                     {"roulette", &BottomBarView::_roulette},
                                     {"high-or-low", &BottomBarView::_highOrLow},
                                     {"quests", &BottomBarView::_quests},
                                     {"classic-quests", &BottomBarView::_classicQuests},
                                     {"supersized-quests", &BottomBarView::_supersizedQuests},
                                     {"timed-quests", &BottomBarView::_timedQuests},
                                     {"challenge", &BottomBarView::_challenge},
                                     {"video", &BottomBarView::_video},
                                     {"video-place", &BottomBarView::_videoPlace}},
                                    {}, &ReactiveViewBase::type);

void OpenQuests(Contexts& contexts) {
    // If the popup isn't opened, the lines below are skipped, so the source of a later action
    // isn't overwritten for nothing.
    if (!OpenPopup(contexts.popup(), ProgressionPopup::QuestsPopup)) return;
    GameInfoContext& gameInfo = contexts.gameInfo();
    // With no lobby board set, the source is the plain lobby.
    const bool isSpecial = gameInfo.hasLobbyBoard() && gameInfo.lobbyBoard().Type == LobbyBoardsType::SpecialBoards;
    contexts.gameFlow().isQuestInfoIsShown(false);
    contexts.gameFlow().ReplaceSourceOfGoToAction(isSpecial ? ActionSource::LobbySpecial : ActionSource::Lobby, {});
}

void ShowVideo(AdsContext& ads) {
    // Looked up anew at the click, since the placement may have gone after the button was drawn.
    const PlacementComponent* placement = LobbyPlacement(ads);
    if (!placement)
        return Log().Error(
            "[Ads]HandleBottomBarViewInputSystem.OnAdsVideoButtonPointerClick: Placement with type Lobby(1) not "
            "found!");
    // The video is only requested here, by an entity with the placement's name. The button is
    // turned off right away, without waiting for the video to start or end.
    ads.CreateEntity().AddShowRewardedVideo(placement->PlacementName);
    ads.isShowLobbyAdsButton(false);
}

}  // namespace

static const ViewInput input(ViewsLookup::BottomBarViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    using namespace ViewsLookup::BottomBarView;
    // Makes the click handler for one game. The game is copied, as this parameter is gone by the
    // time of a click, while the contexts are kept by reference and have to outlive the handler.
    const auto play = [&](MiniGamesEnum game) {
        return [&contexts, game] { contexts.gameFlow().ReplacePlayMiniGameAction(game); };
    };
    on.OnClick(SlotsGameButton, play(MiniGamesEnum::Slots));
    on.OnClick(BlackjackGameButton, play(MiniGamesEnum::BlackJack));
    on.OnClick(RoulletGameButton, play(MiniGamesEnum::MiniRoulette));
    on.OnClick(HLGameButton, play(MiniGamesEnum::HighOrLow));
    on.OnClick(QuestsButton, [&] { OpenQuests(contexts); });
    // The click raises a flag on the challenge context and checks nothing itself.
    on.OnClick(ChallengeButton, [&] { contexts.challenge().isTryOpenChallengeScreen(true); });
    on.OnClick(AdsVideoButton, [&] { ShowVideo(contexts.ads()); });
});

}  // namespace game
