/*
 * Announces jackpot wins and keeps the list of jackpots up to date. A JackpotWin message becomes
 * an input entity, and two systems react to it: one loads the winner's portrait and then asks for
 * a popup, the other restarts the jackpot or removes it. The popup may thus appear well after the
 * jackpot has changed, so it is filled from a copy of the win. A third system removes jackpots
 * whose time is up.
 */
#include "app/EntityExtentions.h"
#include "app/Features.h"
#include "backend/hubs/OnMessage.h"
#include "backend/records/JackpotWinSystemUpdate.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameInfo.h"
#include "contexts/Input.h"
#include "contexts/Popup.h"
#include "contexts/private/JackpotWinnerPopupResources.h"
#include "engine/rx/Observable.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/LevelInfos.h"
#include "gameinfo/PlayerInfos.h"
#include "popups/LobbyPopup.h"
#include "popups/PopupRequests.h"
#include "resources/IResourceLoader.h"
#include "util/Logger.h"
#include "util/Texts.h"

namespace game {

static const Logger logger("JackpotFeature");

static GameInfoEntity* FindJackpot(GameInfoContext& gameInfo, unsigned id) {
    // The ids are kept as text here and come as numbers from the server, so 7 has to match "7".
    for (GameInfoEntity& jackpot : gameInfo.GetGroup(GameInfoMatcher::JackpotInfo()).entities())
        if (jackpot.jackpotInfo().Id == std::to_string(id)) return &jackpot;
    return nullptr;
}

/// Winners wait for one another.
static void ShowWinner(Contexts& contexts, const SrJackpotWinnerDataComponent& win, const engine::SpritePtr& avatar) {
    const GameInfoEntity* player = PlayerEntity(contexts.gameInfo());
    // Looked up again although the board was there when the win came in: it may have gone while
    // the portrait was loading, and a general name then takes its place.
    const GameInfoEntity* board = GetLevelInfo(contexts.gameInfo(), std::to_string(win.LocationId));
    // While the player isn't known, every winner counts as somebody else.
    const bool isPlayer = player && player->playerInfo().Id == win.WinnerId;
    PopupEntity& popup = contexts.popup().CreateEntity();
    popup.Put(JackpotWinnerPopupResourcesComponent{
        .WinnerName = isPlayer ? "YOU" : EllipsisOverflow(win.WinnerName, 10),
        .Avatar = avatar,
        .Amount = win.Amount,
        .BoardName = EllipsisOverflow(board ? board->levelInfo().Name : "Game of boards", 18)});
    // Comes after the resources, so that whoever reacts to the request finds them on the entity.
    ReplacePopupRequest(popup, isPlayer ? LobbyPopup::YouWonJackpotPopup : LobbyPopup::JackpotWinnerPopup, true);
}

/// With the winner's portrait, if it can be had.
static void Announce(Contexts& contexts, const SrJackpotWinnerDataComponent& win) {
    // Copies the win and not the reference to it, because the input entity may be gone when the
    // portrait arrives.
    const auto onLoaded = [=, &contexts](const engine::SpritePtr& avatar) { ShowWinner(contexts, win, avatar); };
    const auto onRetry = [url = win.AvatarUrl](std::exception_ptr) {
        logger.Warning("Retry load texture at url: '{0}'", url);
    };
    const auto onFailure = [=, &contexts](std::exception_ptr failure) {
        logger.Error("Can't load texture at url: '{0}'.\nMessage: {1}", win.AvatarUrl, engine::WhatOf(failure));
        // The popup matters more than the portrait: it comes up with a null avatar.
        ShowWinner(contexts, win, nullptr);
    };
    auto& loader = *contexts.dI().spriteLoader();
    loader.LoadFromUrl(win.AvatarUrl, onRetry, 3, TimeSpan::FromSeconds(1), {})(onLoaded, onFailure).Forget();
}

/// Won, it begins anew or is gone.
static void Renew(GameInfoEntity& entity, const SrJackpotWinnerDataComponent& win) {
    // Without a next attempt the jackpot is over for good.
    if (!win.NextAttempt) return DestroyAndNotifyCleanup(entity);
    // A copy is changed and put back whole, so that those who watch the jackpot see board and
    // amount change together. With a StartAmount of 500, a jackpot won at 1800 stands at 500
    // again; the fields not named here keep their values.
    JackpotInfoComponent jackpot = entity.jackpotInfo();
    jackpot.LevelId = std::to_string(win.LocationId);
    jackpot.Amount = jackpot.StartAmount;
    entity.Put(jackpot);
}

/// Tells everybody who has won a board's jackpot, and keeps the jackpots as the wins and the time leave them.
void JackpotFeature(ecs::Feature& jackpots, Contexts& contexts) {
    GameInfoContext& gameInfo = contexts.gameInfo();

    OnMessage<JackpotWinSystemUpdate>(jackpots, contexts, "JackpotWin", [&](const JackpotWinSystemUpdate& win) {
        // The message is only passed on, so that both systems below work from the same data.
        contexts.input().CreateEntity().Put(SrJackpotWinnerDataComponent{.WinnerId = win.WinnerId,
                                                                         .WinnerName = win.WinnerName,
                                                                         .AvatarUrl = win.AvatarUrl,
                                                                         .LocationId = win.LocationId,
                                                                         .Amount = win.Amount,
                                                                         .NextAttempt = win.NextAttempt,
                                                                         .JackpotId = win.JackpotId});
    });
    // Has to stand before UpdateJackpotInfosAccordingWinnersSystem, which may destroy the very
    // jackpot that is looked up here.
    jackpots.On("AddJackpotWinnerPopupRequestSystem", contexts.input(), {InputMatcher::SrJackpotWinnerData()},
                [&](const InputEntity& news) {
                    const SrJackpotWinnerDataComponent& win = news.srJackpotWinnerData();
                    // A win is announced only for a jackpot and a board that the game knows, with
                    // the feature switched on. The update below doesn't ask for the switch or the
                    // board.
                    if (IsJackpotFeatureOn(gameInfo) && FindJackpot(gameInfo, win.JackpotId) &&
                        GetLevelInfo(gameInfo, std::to_string(win.LocationId)))
                        Announce(contexts, win);
                });
    jackpots.On("UpdateJackpotInfosAccordingWinnersSystem", contexts.input(), {InputMatcher::SrJackpotWinnerData()},
                [&](const InputEntity& news) {
                    const SrJackpotWinnerDataComponent& win = news.srJackpotWinnerData();
                    if (GameInfoEntity* jackpot = FindJackpot(gameInfo, win.JackpotId)) Renew(*jackpot, win);
                });
    jackpots.On("RemoveJackpotInfosAccordingTimeOutSystem", gameInfo, {GameInfoMatcher::JackpotInfo()},
                [](GameInfoEntity& jackpot) {
                    // The limit itself counts as over: with a Duration of 60 the jackpot stays at
                    // 59 and goes at 60.
                    if (jackpot.jackpotInfo().CurrentTime >= jackpot.jackpotInfo().Duration)
                        DestroyAndNotifyCleanup(jackpot);
                });
}

}  // namespace game
