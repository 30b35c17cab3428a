/*
 * Plays the dice and checker sounds that suit the board in play. While the view is enabled it
 * listens for three things: a LevelInfo entity makes it prepare the clips, a ShowDiceDrop entity
 * plays one of the dice sounds, and a completed tween of a moved checker plays the checker sound.
 * The ground is looked up again for each of them by the board's name, so a change of board needs
 * no reset here.
 */
#include <random>

#include "app/ReactiveViewBase.h"
#include "contexts/DI.h"
#include "contexts/Gameplay.h"
#include "contexts/Tween.h"
#include "engine/audio/SoundClip.h"
#include "engine/scene/Fields.h"
#include "resources/ISoundManager.h"

namespace game {
namespace {

// The sounds of one kind of board. diceSounds must hold at least one name, since PlayDice takes a
// remainder by its size.
struct Ground {
    std::vector<std::string> diceSounds;
    std::string checkerSound;
};

const Ground felt{{"bg_dice_roll_1"}, "checker_drop"};
const Ground grass{{"bg_dice_roll_grass"}, "checker_drop"};
const Ground leather{{"bg_dice_roll_leather_1", "bg_dice_roll_leather_2", "bg_dice_roll_leather_3",
                      "bg_dice_roll_leather_4", "bg_dice_roll_leather_5"},
                     "bg_piece_dropped_leather"};

/// All others have felt.
const std::map<std::string, const Ground*> grounds{{"Heatherdown", &grass}, {"Lanternhollow", &grass},
                                                   {"Ambergate", &leather}, {"Kingsfall", &leather},
                                                   {"Saltmere", &leather},  {"The Snug", &leather}};

// The first LevelInfo entity whose name is listed decides. With no such entity, or only unlisted
// names, the answer is felt.
const Ground& GroundOf(GameplayContext& gameplay) {
    for (const GameplayEntity& board : gameplay.GetGroup(GameplayMatcher::LevelInfo()).entities())
        if (const auto ground = grounds.find(board.levelInfo().Name); ground != grounds.end()) return *ground->second;
    return felt;
}

void Play(Contexts& contexts, const std::string& sound) {
    contexts.dI().soundManager()->PlayOnce(sound, SoundGroup::SoundEffect);
}

/// What may be heard from the first wave of checkers on.
void PrepareSounds(const Ground& ground) {
    for (const std::string& dice : ground.diceSounds) engine::SoundClip::Prepare(dice);
    engine::SoundClip::Prepare(ground.checkerSound);
    for (const char* name : {"captured_player", "captured_opponent", "move_checker_out"})
        engine::SoundClip::Prepare(name);
}

void PlayDice(Contexts& contexts) {
    static std::minstd_rand random;
    const std::vector<std::string>& sounds = GroundOf(contexts.gameplay()).diceSounds;
    // The remainder keeps the index in range: with the five leather sounds a random 12 gives index
    // 2, "bg_dice_roll_leather_3". With a single sound it is always index 0.
    Play(contexts, sounds[random() % sounds.size()]);
}

/// Dice sound on the board when they are thrown, checkers when they land. It belongs to the board's view.
class GameBoardSoundView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    void ViewEnable() override {
        // Ending the subscriptions on disable keeps a view that is enabled again from playing each
        // sound twice.
        constexpr auto whileEnabled = ObserveFlags::DisposeOnDisable;
        SubscribeEntityWithComponents(
            GameplayMatcher::LevelInfo(), [](GameplayEntity&) { PrepareSounds(GroundOf(C().gameplay())); },
            whileEnabled);
        SubscribeEntityWithComponents(
            GameplayMatcher::ShowDiceDrop(), [](GameplayEntity&) { PlayDice(C()); }, whileEnabled);
        SubscribeEntityWithComponents(
            TweenMatcher::Completed(),
            [](TweenEntity& tween) {
                // Other tweens complete too, and some may have no MainTween, so its presence is
                // checked before its type is read.
                if (tween.hasMainTween() && tween.mainTween().Type == TweenType::MoveChecker)
                    Play(C(), GroundOf(C().gameplay()).checkerSound);
            },
            whileEnabled);
    }
};

const engine::ComponentClass GameBoardSoundView::type =
    engine::Describe<GameBoardSoundView>("GameBoardSoundView", {}, {}, &ReactiveViewBase::type);

}  // namespace
}  // namespace game
