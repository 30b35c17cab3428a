/*
 * Turns the rules of two feature sets into a list of heard sounds and compares that list with what
 * each scene should sound like. A test changes a context, lets Step run the frame and the systems,
 * then takes the list, which SoundsHeard fills in place of a real sound manager. Taking the list
 * empties it, so each expectation covers what has happened since the last one. The dice and
 * checker test takes it without a step, because those sounds follow at once from the change.
 */
#include "Sounds.h"
#include "app/Features.h"
#include "contexts/Backend.h"
#include "contexts/GameFlow.h"
#include "contexts/GameResources.h"
#include "contexts/Gameplay.h"
#include "contexts/Popup.h"
#include "contexts/Sound.h"
#include "contexts/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/EventSystem.h"
#include "popups/MultiplayerPopup.h"
#include "resources/SoundFeature.h"
#include "ui/input/ButtonInput.h"

namespace game {

FeatureRules ViewFeature, SoundFeature;

using testing::ElementsAre;
using testing::IsEmpty;

/// The game's own sounds.xml, with somebody who listens in place of the sound manager.
class SoundTests : public Sounds {
protected:
    // The names go to the base class, which makes a clip for each before this body runs. A name
    // left out here can't be found later and would be silent.
    SoundTests()
        : Sounds({"music_lobby_start", "music_lobby", "button_hover", "button_press", "button_click", "popup_open",
                  "board_broken", "minigame_win", "checker_drop", "bg_dice_roll_1", "bg_dice_roll_leather_1",
                  "bg_dice_roll_leather_2", "bg_dice_roll_leather_3", "bg_dice_roll_leather_4",
                  "bg_dice_roll_leather_5"}) {
        feature.Add(ViewFeature, contexts);
        feature.Add(SoundFeature, contexts);
        contexts.dI().ReplaceSoundManagerHolder(&sounds);
        files["views/widgets/sounds.xml"] = *engine::ReadFile("assets/views/widgets/sounds.xml");
        Load("<View><Include widget='sounds'/></View>");
        Step();
        // Whatever the start itself has caused is thrown away, so a test begins with an empty
        // list.
        TakeHeard();
    }

    // Cleanup belongs to each frame, not to the end of the loop, so a request that lives for one
    // frame isn't met again in the next. With 0 frames nothing runs.
    void Step(int frames = 1) {
        while (frames-- > 0) {
            Frame();
            feature.Execute();
            feature.Cleanup();
        }
    }
    std::vector<std::string> TakeHeard() { return std::exchange(sounds.heard, {}); }
    std::vector<std::string> HeardIn(GameState state) {
        contexts.gameFlow().ReplaceGameState(state);
        Step();
        return TakeHeard();
    }
    // Only the status differs from call to call, so a change in what is heard comes from it alone.
    std::vector<std::string> HeardAfter(MatchStatus status) {
        contexts.gameplay().ReplaceMatch(7, status, CheckerColor::White, false);
        Step();
        return TakeHeard();
    }
    static engine::SoundClipPtr Clip(const std::string& name) { return engine::SoundClip::Find(name); }

    SoundsHeard sounds;
    ecs::Feature feature;
};

TEST_F(SoundTests, TheLobbyBeginsOnceThenGoesOn) {
    EXPECT_THAT(HeardIn(GameState::Preloader), IsEmpty());
    EXPECT_THAT(HeardIn(GameState::Lobby), ElementsAre("music_lobby_start"));
    Step(30);
    // HeardIn takes the 30 silent frames before it as well: by then the opening clip, a second
    // long, hasn't given way to the loop, and a change of screen that keeps the music doesn't
    // start it again.
    EXPECT_THAT(HeardIn(GameState::Challenge), IsEmpty());
    Step(40);
    EXPECT_THAT(TakeHeard(), ElementsAre("music_lobby on and on"));
    EXPECT_THAT(HeardIn(GameState::TimedQuests), ElementsAre("no music_lobby"));
    // The opening isn't repeated. On a return the loop begins at once and fades in.
    EXPECT_THAT(HeardIn(GameState::Lobby), ElementsAre("music_lobby on and on, softly"));

    PopupEntity& matching = contexts.popup().CreateEntity();
    matching.AddPopupRequest(MultiplayerPopup::Matching, true);
    matching.isPopupShowing(true);
    Step();
    EXPECT_THAT(TakeHeard(), ElementsAre("no music_lobby"));
    contexts.backend().CreateEntity().isMatchingFailed(true);
    Step();
    EXPECT_THAT(TakeHeard(), ElementsAre("music_lobby on and on, softly"));
    // Both steps are gathered before the list is taken, so their order is checked too: the request
    // shown stops the music, the request withdrawn brings it back.
    for (const bool isShown : {true, false}) {
        matching.ReplacePopupRequest(MultiplayerPopup::Matching, isShown);
        Step();
    }
    EXPECT_THAT(TakeHeard(), ElementsAre("no music_lobby", "music_lobby on and on, softly")) << "the server is silent";
}

TEST_F(SoundTests, AMatchHasTheMusicOfItsBoard) {
    HeardIn(GameState::Lobby);
    GameResourcesEntity& music = contexts.gameResources().CreateEntity();
    // Any clip that exists would do. This one can't be mistaken for the lobby's music.
    music.AddLevelMusicResources(Clip("popup_open"));
    EXPECT_THAT(HeardIn(GameState::Gameplay), ElementsAre("popup_open on and on, softly"));
    EXPECT_THAT(HeardAfter(MatchStatus::Started), IsEmpty());
    // The lobby's loop was still waiting for the end of its opening when the match began. In the
    // test above it came within 71 frames, so 100 are enough to show that it no longer comes.
    Step(100);
    EXPECT_THAT(TakeHeard(), IsEmpty()) << "the lobby's music has been called off";
    EXPECT_THAT(HeardAfter(MatchStatus::Resign), ElementsAre("no popup_open"));
    EXPECT_THAT(HeardAfter(MatchStatus::Started), ElementsAre("popup_open on and on, softly"));

    // The music can still be named when it stops, since SoundsHeard reads the name from the source
    // that plays it and not from this entity.
    music.Destroy();
    EXPECT_THAT(HeardIn(GameState::Lobby), ElementsAre("no popup_open", "music_lobby on and on, softly"));
    EXPECT_THAT(HeardIn(GameState::Gameplay), ElementsAre("no music_lobby")) << "this board is silent";
}

TEST_F(SoundTests, ThePlayerDecidesWhatIsHeard) {
    // The first flag is for music, which plays at half volume when it is on. The second is for
    // effects, which play at full volume.
    contexts.gameFlow().ReplaceSoundSettings(true, false);
    Step();
    EXPECT_THAT(TakeHeard(), ElementsAre("volume 0.5 0"));
    contexts.gameFlow().ReplaceSoundSettings(false, true);
    Step();
    EXPECT_THAT(TakeHeard(), ElementsAre("volume 0 1"));
}

TEST_F(SoundTests, AskedForSoundsPlayOnceEach) {
    // The folder has a clip called minigame_win as well. The one entered here under that name is
    // expected instead, which is why popup_open is heard.
    contexts.gameResources().CreateEntity().AddSoundResource(Clip("popup_open"), "minigame_win");
    for (const GameSoundKey key :
         {GameSoundKey::SlotsSpin, GameSoundKey::Win, GameSoundKey::Tie, GameSoundKey::BoardBroken})
        contexts.sound().CreateEntity().AddPlaySound(key);
    // Three frames, so that a request which outlived its first frame would be heard again.
    Step(3);
    EXPECT_THAT(TakeHeard(), ElementsAre("popup_open", "board_broken"))
        << "the downloaded one, and the one that is here";
    EXPECT_EQ(contexts.sound().count(), 0u);
}

TEST_F(SoundTests, ControlsSoundWhenTheyAreUsed) {
    // A clip after the colon belongs to the trigger before it. PointerDown names none and gets the
    // usual button_press, while PointerClick plays popup_open although button_click exists.
    engine::SceneObject& control =
        Load("<View><Button/><SoundInput triggers='PointerDown, PointerUp, PointerClick: popup_open'/></View>");
    const auto heard = [&](engine::EventKind kind, int button = 0) {
        const auto data = std::make_shared<engine::PointerInputData>();
        data->button = button;
        engine::EventSystem::Send(&control, kind, data);
        Step(2);
        return TakeHeard();
    };
    EXPECT_THAT(heard(engine::EventKind::PointerDown), ElementsAre("button_press"));
    EXPECT_THAT(heard(engine::EventKind::PointerClick), ElementsAre("popup_open"));
    EXPECT_THAT(heard(engine::EventKind::PointerUp), IsEmpty()) << "there is no usual one";
    // The clip button_hover is there, so the silence comes from the missing trigger and not from a
    // missing file.
    EXPECT_THAT(heard(engine::EventKind::PointerEnter), IsEmpty()) << "it isn't asked for";
    EXPECT_THAT(heard(engine::EventKind::PointerDown, 1), IsEmpty()) << "the right button";
    auto& input = control.AddComponent<ButtonInput>();
    input.Interactable = false;
    EXPECT_THAT(heard(engine::EventKind::PointerDown), IsEmpty()) << "the game has blocked it";
    // Released again, so that the next silence can only come from the button itself.
    input.Interactable = true;
    control.GetComponent<engine::Button>()->interactable(false);
    EXPECT_THAT(heard(engine::EventKind::PointerDown), IsEmpty());
}

TEST_F(SoundTests, DiceAndCheckersSoundAsTheyMove) {
    Load("<View><GameBoardSoundView/></View>");
    GameplayContext& gameplay = contexts.gameplay();
    LevelInfoComponent level;
    level.Name = "Saltmere";
    GameplayEntity& board = gameplay.CreateEntity();
    board.Put(level);
    gameplay.isShowDiceDrop(true);
    // Five clips share this beginning and any of them may be chosen, so only the beginning is
    // compared.
    EXPECT_THAT(TakeHeard(), ElementsAre(testing::StartsWith("bg_dice_roll_leather_")));
    level.Name = "Mossford";
    board.Put(level);
    // The flag has to fall before it can rise again, as the roll is heard when it rises. Falling
    // makes no sound.
    gameplay.isShowDiceDrop(false);
    gameplay.isShowDiceDrop(true);
    EXPECT_THAT(TakeHeard(), ElementsAre("bg_dice_roll_1"));

    TweenEntity &checker = contexts.tween().CreateEntity(), &coins = contexts.tween().CreateEntity();
    checker.AddMainTween(TweenType::MoveChecker);
    // A second kind of tween ends together with the checker's, to show that only a moved checker
    // is heard.
    coins.AddMainTween(TweenType::CoinsAnimation);
    EXPECT_THAT(TakeHeard(), IsEmpty()) << "it is still on its way";
    checker.isCompleted(true);
    coins.isCompleted(true);
    EXPECT_THAT(TakeHeard(), ElementsAre("checker_drop"));
}

}  // namespace game
