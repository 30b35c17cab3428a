/*
 * Shows one quest entity as a note and lets the note outlive it until the payout is over. Each
 * change of the quests is compared with the copy shown last; a new key, a gain in progress or
 * another multiplier redraws the note. When the entity or its quest is gone, the note starts to
 * leave, pays out from that copy if it was ready, closes and destroys itself. Clicks carry the
 * ViewId, which is the quest's key, to the quest actions, and their effects come back through the
 * watched data.
 */
#include "progression/quests/QuestBarView.h"

#include <cmath>

#include "contexts/Sound.h"
#include "engine/animation/Animator.h"
#include "engine/animation/Tween.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Routine.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "gameinfo/Quests.h"
#include "progression/quests/ClassicQuests.h"
#include "resources/GameSoundKey.h"
#include "ui/input/HandleViewInputSystem.h"
#include "ui/particles/ParticlesSpawner.h"
#include "ui/widgets/UrlImage.h"
#include "util/Format.h"
#include "util/Numbers.h"
#include "views/QuestBarView.h"

namespace game {

const engine::ComponentClass QuestBarView::type =
    engine::Describe<QuestBarView>("QuestBarView",
                                   {{"title", &QuestBarView::_title},
                                    {"description", &QuestBarView::_description},
                                    {"progress", &QuestBarView::_progress},
                                    {"progress-text", &QuestBarView::_progressText},
                                    {"reward", &QuestBarView::_rewardAmount},
                                    {"icon", &QuestBarView::_icon},
                                    {"gold", &QuestBarView::_gold},
                                    {"seal", &QuestBarView::_seal},
                                    {"multiplier", &QuestBarView::_multiplier},
                                    {"time", &QuestBarView::_time},
                                    {"play", &QuestBarView::_play},
                                    {"collect", &QuestBarView::_collect},
                                    {"replace", &QuestBarView::_replace},
                                    {"confirmation", &QuestBarView::_confirmation},
                                    {"choice", &QuestBarView::_choice},
                                    {"message", &QuestBarView::_message},
                                    {"coins", &QuestBarView::_coins}},
                                   {}, &ReactiveViewBase::type);

QuestBarView& QuestBarView::Pin(const engine::SceneObject& note, engine::SceneObject& board, GameInfoEntity& quest,
                                float delay) {
    auto& copy = *note.Copy(&board).GetComponent<QuestBarView>();
    // Place and delay are set before the copy is activated: ViewEnable reads the delay, and
    // UpdatedQuests uses the place without testing that it was set.
    copy._place.emplace(quest);
    copy._delay = delay;
    copy.object().SetActive(true);
    return copy;
}

// Compares entities and not keys, so a place whose quest was replaced still counts as pinned. The
// notes below the board must all have come from Pin, as their place is read without a test.
bool QuestBarView::IsPinned(const engine::SceneObject& board, const GameInfoEntity& quest) {
    return std::ranges::any_of(board.GetComponentsInChildren<QuestBarView>(true),
                               [&](const QuestBarView* note) { return note->_place->get() == &quest; });
}

bool QuestBarView::IsAnyLeaving(const engine::SceneObject& board) {
    return std::ranges::any_of(board.GetComponentsInChildren<QuestBarView>(true), &QuestBarView::_isLeaving);
}

static void Play(GameSoundKey sound) { Contexts::sharedInstance().sound().CreateEntity().AddPlaySound(sound); }

void QuestBarView::ViewEnable() {
    auto* look = object().GetComponent<engine::Animator>();
    look->SetBool("waits", _delay > 0);
    // The subscription is kept so that ViewDisable can end it; the callback holds a bare pointer
    // to the animator.
    if (_delay > 0) _coming = engine::Stage::current().After(_delay, [look] { look->SetBool("waits", false); });
}

/// Nobody sees the rest of its way.
void QuestBarView::ViewDisable() {
    _coming.End();
    if (_isLeaving) object().Destroy();
}

void QuestBarView::UpdatedQuests() {
    // A note that leaves takes no more news, so Leave can't be started twice.
    if (_isLeaving) return;
    const auto* place = static_cast<const GameInfoEntity*>(_place->get());
    if (!place || !place->hasQuestInfo()) {
        _isLeaving = true;
        StartRoutine(Leave());
        return;
    }
    const QuestInfoComponent& quest = place->questInfo();
    // For the same key, progress from 3 to 5 redraws the note, but a fall from 5 to 3 doesn't, nor
    // does a change in the seconds that remain.
    if (quest.Key != _quest.Key || quest.Progress > _quest.Progress || quest.Multiplier != _quest.Multiplier)
        Show(quest);
}

/// Some quests aren't done on a board.
static bool IsPlayed(const QuestInfoComponent& quest) {
    return TypeOf(quest) != QuestType::InviteFriends && TypeOf(quest) != QuestType::CollectXQuests;
}

void QuestBarView::Show(const QuestInfoComponent& quest) {
    const bool isSame = quest.Key == _quest.Key, isReady = IsReadyToCollect(quest);
    // Sound and animation mark a change of quest on a note that already had one, not the first
    // filling of an empty note.
    if (!isSame && !ViewId.empty()) {
        Play(GameSoundKey::QuestReplace);
        object().GetComponent<engine::Animator>()->SetTrigger("replace");
    }
    ViewId = quest.Key;
    // This has to come before the copy is overwritten, because growth is measured against the old
    // progress.
    ShowProgress(quest, isSame && quest.Progress > _quest.Progress);
    // Leave and PayOut work from this copy, since the entity is gone by then.
    _quest = quest;
    _title->text(quest.Name);
    _description->text(quest.Description);
    _rewardAmount->text(ToBalanceFormat(quest.Reward));
    _icon->Show(quest.IconUrl);
    _gold->SetActive(quest.Color == QuestColor::Gold);
    _seal->SetActive(quest.Multiplier > 1);
    _multiplier->text(Format("X{0}", quest.Multiplier));
    _time->SetActive(quest.IsTop && quest.SecondsRemain > 0);
    _play->SetActive(!isReady && IsPlayed(quest));
    _collect->object().SetActive(isReady);
    _replace->object().SetActive(!isReady && !quest.IsTop);
    // The key has just changed, so whether this note is the pressed one must be judged again.
    UpdatedAnswer();
}

void QuestBarView::ShowProgress(const QuestInfoComponent& quest, bool isGrowing) {
    // A cap of 0 gives an empty bar instead of a division by zero; 3 of 4 gives 0.75.
    const float share =
        quest.ProgressCap ? static_cast<float>(quest.Progress) / static_cast<float>(quest.ProgressCap) : 0;
    _progressText->text(Format("{0} / {1}", quest.Progress, quest.ProgressCap));
    // A growth still under way would go on writing to the slider over the value set here.
    engine::CancelTweens(_progress->object());
    if (!isGrowing) return _progress->value(share);
    // Growth starts from what the slider shows, not from the old progress, so one that was
    // interrupted goes on without a jump. From .25 to .75 it stands at .5 halfway.
    const auto grow = [this, from = _progress->value(), share](float part) {
        _progress->value(std::lerp(from, share, part));
    };
    engine::StartTween(_progress->object(), {{.5f, grow}});
}

/// "QUEST", "QUESTS"
static std::string Counted(int quests) { return Format("{0} QUEST{1}", quests, quests > 1 ? "S" : ""); }

void QuestBarView::UpdatedAnswer() {
    // Every note hears of the press, but only the one with the pressed key reacts; the others hide
    // their confirmation and can be pressed.
    const bool isPressed = Pressed && Pressed->QuestKey == ViewId;
    _replace->interactable(!isPressed);
    _confirmation->SetActive(isPressed && Answer);
    if (!isPressed || !Answer) return;
    _choice->SetActive(Answer->Status);
    // A permission counts what is left, a refusal what a day allows: 2 left reads "2 QUESTS.",
    // while 1 a day reads "1 QUEST PER DAY."
    _message->text(Answer->Status ? Format("YOU CAN REPLACE ONLY\n{0}.", Counted(Answer->FreeReplacementsLeft))
                                  : Format("YOU CAN REPLACE ONLY\n{0} PER DAY.", Counted(Answer->FreeReplacements)));
}

engine::Routine QuestBarView::Leave() {
    constexpr float away = .3f, closing = .4f;
    _confirmation->SetActive(false);
    _collect->interactable(false);
    // The copy shown last decides about the coins: a quest that was ready pays out, one that
    // vanished unfinished just closes.
    if (IsReadyToCollect(_quest)) co_await PayOut();
    object().GetComponent<engine::Animator>()->SetBool("leaves", true);
    co_await engine::Seconds(away);
    // The width is taken once, before the shrinking starts. Reading it anew at each step would
    // compound: a note of 200 is 150 wide at a share of .25.
    const auto close = [this, width = transform().size().x](float share) { transform().width(width * (1 - share)); };
    engine::StartTween(object(), {{closing, close, engine::Ease::OutQuint}});
    co_await engine::Seconds(closing);
    object().Destroy();
}

// Takes 1.8 seconds, or 3 with a multiplier (.25 + .95 + 1.8). Leave waits for it and adds .7 of
// its own.
engine::Routine QuestBarView::PayOut() {
    // Tested because calling an empty std::function throws.
    if (collected) collected();
    if (_quest.Multiplier > 1) {
        object().GetComponent<engine::Animator>()->SetTrigger("multiply");
        co_await engine::Seconds(.25);
        // A reward of 1000 with a multiplier of 1.5 now reads as 1500; until here the note showed
        // the plain reward.
        _rewardAmount->text(ToBalanceFormat(std::llround(_quest.Multiplier * static_cast<float>(_quest.Reward))));
        co_await engine::Seconds(.95);
    }
    Play(GameSoundKey::GeneralCollect);
    // The coins are moved to the reward's text before they spawn, so that they start from there.
    _coins->transform().position(_rewardAmount->transform().position());
    _coins->Spawn();
    co_await engine::Seconds(1.8);
    Play(GameSoundKey::QuestDisappear);
}

static const ViewInput input(ViewsLookup::QuestBarViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    using namespace ViewsLookup::QuestBarView;
    // Turns an action that takes a key into a click handler. The function pointer is captured by
    // copy, as the parameter is gone when the click comes. Declining needs no key and so has its
    // own handler.
    const auto with = [&contexts](void (*act)(Contexts&, std::string_view)) {
        return [&contexts, act](const InputEventComponent& event) { act(contexts, event.ViewId); };
    };
    on.OnClick(PlayButton, with(PlayQuest));
    on.OnClick(CollectButton, with(CollectQuest));
    on.OnClick(Replace, with(AskToReplaceQuest));
    on.OnClick(ConfirmReplaceQuest, with(ReplaceQuest));
    on.OnClick(DeclineReplaceQuest, [&] { KeepQuests(contexts); });
});

}  // namespace game
