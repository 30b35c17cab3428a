/*
 * Plays the progress of one quest as a pause at the old value followed by steady growth to the new
 * one. Show first puts text, icon, mark and bar into their starting state, so the same strip can
 * serve one quest after another. The final text and the completion mark wait for the tween's end.
 */
#include "progression/QuestProgressStrip.h"

#include "contexts/Contexts.h"
#include "contexts/Sound.h"
#include "engine/animation/Tween.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Text.h"
#include "resources/GameSoundKey.h"
#include "ui/widgets/UrlImage.h"
#include "util/Format.h"

namespace game {

const engine::ComponentClass QuestProgressStrip::type =
    engine::Describe<QuestProgressStrip>("QuestProgressStrip", {{"title", &QuestProgressStrip::_name},
                                                                {"progress", &QuestProgressStrip::_progress},
                                                                {"icon", &QuestProgressStrip::_icon},
                                                                {"bar", &QuestProgressStrip::_bar},
                                                                {"complete", &QuestProgressStrip::_complete}});

static float ShareOf(int progress, int goal) {
    // A goal of zero gives an empty bar instead of a division by zero, and 12 of 10 gives 1, so
    // the bar stays within its full width.
    return goal > 0 ? std::clamp(static_cast<float>(progress) / static_cast<float>(goal), 0.f, 1.f) : 0;
}

static void Play(GameSoundKey sound) { Contexts::sharedInstance().sound().CreateEntity().AddPlaySound(sound); }

void QuestProgressStrip::Show(const Quest& quest) {
    constexpr float pause = .75f, growing = 1;
    const float from = ShareOf(quest.from, quest.goal), to = ShareOf(quest.to, quest.goal);
    _name->text(quest.name);
    _progress->text(Format("{0}/{1}", quest.from, quest.goal));
    _icon->Show(quest.iconUrl);
    _complete->SetActive(false);
    Grow(from);

    const auto begin = [](float share) {
        // The pause reaches 1 just when the growth begins, so the sound starts with the moving
        // bar.
        if (share >= 1) Play(GameSoundKey::QuestProgress);
    };
    // From 2 to 5 of 10 the share runs from .2 to .5; halfway it is .35, which makes the bar 56
    // wide.
    const auto grow = [this, from, to](float share) { Grow(from + (to - from) * share); };
    // Holds a copy of the quest, since the caller's may be gone when the tween ends.
    const auto end = [this, quest] {
        _progress->text(Format("{0}/{1}", quest.to, quest.goal));
        if (quest.to < quest.goal) return;
        _complete->SetActive(true);
        Play(GameSoundKey::QuestCompleted);
    };
    // A run still going from an earlier call would pull the same bar towards another value.
    engine::CancelTweens(object());
    engine::StartTween(object(), {{.seconds = pause, .change = begin}, {.seconds = growing, .change = grow}}, end);
}

void QuestProgressStrip::Grow(float share) {
    constexpr float width = 160;
    _bar->size({width * share, _bar->size().y});
}

}  // namespace game
