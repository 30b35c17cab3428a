/*
 * Draws the lobby's entrance to the quests as locked or open, and answers a click on it. The
 * button view redraws itself whole whenever one of its data groups reports a change in the quests
 * context. A click reads the same lock: while it is on, a bubble is requested that names the level
 * needed, otherwise the wish to go to the quests is written to the game flow context.
 */
#include "app/DataGroup.h"
#include "contexts/GameFlow.h"
#include "contexts/Popup.h"
#include "contexts/Quests.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Text.h"
#include "progression/timed_quests/TimedQuests.h"
#include "ui/bubbles/BubbleViewBase.h"
#include "ui/input/HandleViewInputSystem.h"
#include "util/Format.h"
#include "views/TimedQuestsLobbyButtonView.h"

namespace game {
namespace {

/// The plate on the lobby's sill.
class TimedQuestsLobbyButtonView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    void Update() {
        QuestsContext& quests = C().quests();
        const bool isLocked = quests.isFeaturedLocked();
        _locked->SetActive(isLocked);
        _open->SetActive(!isLocked);
        // When no level is known the text stays as it was, since there is nothing to put in its
        // place.
        if (quests.hasLevelToUnlockFeature()) _level->text(Format("LEVEL {0}", quests.levelToUnlockFeature().Value));
        // News is held back while the plate is locked, even if a section has some, because a click
        // couldn't lead to it.
        _news->SetActive(!isLocked &&
                         (HasNews(quests, TimedQuestSection::Daily) || HasNews(quests, TimedQuestSection::Weekly)));
    }

    DataGroup<QuestsEntity, LevelToUnlockFeatureComponent> Level{*this, &TimedQuestsLobbyButtonView::Update};
    // The lock counts by being there or not, so its removal has to redraw the plate as much as its
    // arrival; otherwise the plate would stay locked after the feature opens.
    DataGroup<QuestsEntity, FeaturedLockedComponent> Lock{*this, &TimedQuestsLobbyButtonView::Update, AddedOrRemoved};
    DataGroup<QuestsEntity, QuestCardStateComponent> Cards{*this, &TimedQuestsLobbyButtonView::Update};
    DataGroup<QuestsEntity, AcknowledgedComponent> Seen{*this, &TimedQuestsLobbyButtonView::Update, AddedOrRemoved};

    engine::Ref<engine::SceneObject> _locked, _open, _news;
    engine::Ref<engine::Text> _level;
};

/// Why the plate doesn't open yet.
class TimedQuestsNotificationBubbleView final : public BubbleViewBase {
public:
    static const engine::ComponentClass type;

    BubbleAlias Alias() const override { return BubbleAlias::TimedQuestsNotification; }
    bool Single() const override { return true; }

    // The text is written before the base class activates the bubble, and at each request, so it
    // names the level that holds at that moment.
    void Activate(const PopupEntity& request) override {
        _message->text(Format("Reach level {0} to unlock", C().quests().levelToUnlockFeature().Value));
        BubbleViewBase::Activate(request);
    }

private:
    engine::Ref<engine::Text> _message;
};

const engine::ComponentClass TimedQuestsLobbyButtonView::type =
    engine::Describe<TimedQuestsLobbyButtonView>("TimedQuestsLobbyButtonView",
                                                 {{"locked", &TimedQuestsLobbyButtonView::_locked},
                                                  {"open", &TimedQuestsLobbyButtonView::_open},
                                                  {"level", &TimedQuestsLobbyButtonView::_level},
                                                  {"news", &TimedQuestsLobbyButtonView::_news}},
                                                 {}, &ReactiveViewBase::type);
const engine::ComponentClass TimedQuestsNotificationBubbleView::type =
    engine::Describe<TimedQuestsNotificationBubbleView>("TimedQuestsNotificationBubbleView",
                                                        {{"message", &TimedQuestsNotificationBubbleView::_message}}, {},
                                                        &BubbleViewBase::type);

// A global, built during static initialization with the view's name and the function that binds
// its clicks. The unnamed namespace keeps it apart from inputs of the same name in other files.
const ViewInput input(ViewsLookup::TimedQuestsLobbyButtonViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::TimedQuestsLobbyButtonView::TimedQuestsButton, [&] {
        // The lock is read at the click and not when the handler is bound, so the same button
        // serves both states.
        if (contexts.quests().isFeaturedLocked()) {
            PopupEntity& bubble = contexts.popup().CreateEntity();
            bubble.AddBubbleDuration(3);
            bubble.AddShowBubble(BubbleAlias::TimedQuestsNotification);
            return;
        }
        // Nothing is opened here: the flag asks for the quests, and the source beside it tells
        // that the request came from the lobby.
        contexts.gameFlow().isGoToQuestsAction(true);
        contexts.gameFlow().ReplaceSourceOfGoToAction(ActionSource::Lobby, {});
    });
});

}  // namespace
}  // namespace game
