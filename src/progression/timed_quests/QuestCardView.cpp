/*
 * Shows one timed quest on a card and pays it out. Show sets the quest key as ViewId, and the data
 * groups let through what belongs to that key, so the card redraws itself when its quest changes.
 * A press on the collect button marks the quest entity, the button goes dead while the mark is
 * there, and the collected event starts the coins; after their flight the owner is told through
 * collected. Daily and weekly cards differ in Section and in the view their buttons belong to.
 */
#include "progression/timed_quests/QuestCardView.h"

#include "engine/animation/Animator.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "progression/timed_quests/TimedQuests.h"
#include "ui/input/HandleViewInputSystem.h"
#include "ui/particles/ParticlesSpawner.h"
#include "ui/widgets/UrlImage.h"
#include "util/Format.h"
#include "util/Numbers.h"
#include "views/DailyQuestCardView.h"
#include "views/WeeklyQuestCardView.h"

namespace game {

const engine::ComponentClass QuestCardView::type =
    engine::Describe<QuestCardView>("QuestCardView",
                                    {{"title", &QuestCardView::_name},
                                     {"description", &QuestCardView::_description},
                                     {"progress", &QuestCardView::_progress},
                                     {"progress-text", &QuestCardView::_progressText},
                                     {"reward", &QuestCardView::_reward},
                                     {"min-bet", &QuestCardView::_minBet},
                                     {"icon", &QuestCardView::_icon},
                                     {"words", &QuestCardView::_words},
                                     {"play", &QuestCardView::_play},
                                     {"collect", &QuestCardView::_collect},
                                     {"look", &QuestCardView::_look},
                                     {"coins", &QuestCardView::_coins}},
                                    {}, &ReactiveViewBase::type);

void QuestCardView::Show(const std::string& quest, float delay) {
    // Off and on again, so that ViewDisable and ViewEnable run even on a card already in view. Id
    // and delay must be set in between, as ViewEnable reads the delay and the groups filter by the
    // id.
    object().SetActive(false);
    ViewId = quest;
    _delay = delay;
    object().SetActive(true);
}

void QuestCardView::Clear() {
    ViewId.clear();
    _look->SetBool("animatePop", false);
}

void QuestCardView::ViewEnable() {
    _look->SetBool("isShown", _delay <= 0);
    // With a delay of 0.5 the card stays unshown for half a second; with 0 it is shown at once and
    // no timer is needed.
    if (_delay > 0) _next = engine::Stage::current().After(_delay, [this] { _look->SetBool("isShown", true); });
}

void QuestCardView::ViewDisable() {
    // _next serves both the delayed entrance and the payout. Ending it means the payout's callback
    // won't come, so the flag has to be lowered here.
    _next.End();
    _isPayingOut = false;
}

/// Some quests aren't done on a board.
static bool IsPlayed(TimedQuestType type) {
    // A type not named here counts as played and gets the play button while active.
    return type != TimedQuestType::InviteFriends && type != TimedQuestType::CollectXQuests;
}

void QuestCardView::UpdatedQuest() {
    const QuestsEntity* card = FindQuestCard(C().quests(), ViewId);
    if (!card) return;
    const int progress = Quest.Get<ProgressComponent>().Value, goal = Quest->ProgressCap;
    const QuestCardState state = Quest.Get<QuestCardStateComponent>().Value;
    _name->text(Quest->Name);
    _description->text(Quest->Description);
    _progressText->text(Format("{0} / {1}", progress, goal));
    // The casts keep the fraction: 3 of 4 gives 0.75, where whole numbers would give 0. A goal of
    // 0 shows an empty bar.
    _progress->value(goal > 0 ? static_cast<float>(progress) / static_cast<float>(goal) : 0);
    _reward->text(ToBalanceFormat(Quest->RewardAmount));
    _minBet->text(ToPriceFormat(GetQuestMinBet(C(), *card)));
    _icon->Show(Quest->IconUrl);
    // Of what is fully locked nobody knows what it will be.
    _words->SetActive(state != QuestCardState::Locked ||
                      Quest.Get<QuestLockOptionComponent>().Value != QuestLockOption::Full);
    _play->SetActive(state == QuestCardState::Active && IsPlayed(Quest->QuestType));
    _look->SetInt("QuestCardState", static_cast<int>(state));
}

void QuestCardView::UpdatedCollecting() { _collect->interactable(!Collecting); }

/// Its quest may be gone already.
void QuestCardView::UpdatedCollected() {
    constexpr double flight = 1.8;
    _look->SetInt("QuestCardState", static_cast<int>(QuestCardState::Completed));
    _coins->transform().position(_reward->transform().position());
    _coins->Spawn();
    _isPayingOut = true;
    _next = engine::Stage::current().After(flight, [this] {
        // Lowered first, so that isPayingOut is already false for whoever is called.
        _isPayingOut = false;
        if (collected) collected(*this);
    });
}

namespace {

// Section is the one thing the template argument decides; fields and behaviour come from
// QuestCardView.
template <TimedQuestSection section>
class SectionCardView final : public QuestCardView {
    TimedQuestSection Section() const override { return section; }
};

const engine::ComponentClass sections[] = {
    engine::Describe<SectionCardView<TimedQuestSection::Daily>>("DailyQuestCardView", {}, {}, &QuestCardView::type),
    engine::Describe<SectionCardView<TimedQuestSection::Weekly>>("WeeklyQuestCardView", {}, {}, &QuestCardView::type),
};

void Play(QuestsContext& quests, const InputEventComponent& event) { quests.ReplacePlayQuest(event.ViewId); }

void Collect(QuestsContext& quests, const InputEventComponent& event) {
    QuestsEntity* card = FindQuestCard(quests, event.ViewId);
    // Looked up again at the press: the quest may have gone or not be ready, and then nothing is
    // marked.
    if (card && IsReadyToCollect(*card)) card->isCollectQuest(true);
}

const ViewInput dailyInput(ViewsLookup::DailyQuestCardViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    using namespace ViewsLookup::DailyQuestCardView;
    on.OnClick(PlayButton, [&](const InputEventComponent& event) { Play(contexts.quests(), event); });
    on.OnClick(CollectButton, [&](const InputEventComponent& event) { Collect(contexts.quests(), event); });
});
const ViewInput weeklyInput(ViewsLookup::WeeklyQuestCardViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    using namespace ViewsLookup::WeeklyQuestCardView;
    on.OnClick(PlayButton, [&](const InputEventComponent& event) { Play(contexts.quests(), event); });
    on.OnClick(CollectButton, [&](const InputEventComponent& event) { Collect(contexts.quests(), event); });
});

}  // namespace

}  // namespace game
