/*
 * Runs the quest screen: its two tabs, the header of each section with countdown and news, and the
 * leaflet that explains the sections. Clicks don't touch the views; they write the active tab or
 * the viewed page to the quests context, or change the game state. The views watch those
 * components through data groups and redraw themselves from the context. The tab and the page are
 * separate, so paging through the leaflet leaves the tab behind it alone.
 */
#include "app/DataGroup.h"
#include "backend/reports/ReportEvent.h"
#include "contexts/GameFlow.h"
#include "contexts/Quests.h"
#include "engine/animation/Animator.h"
#include "engine/render/Material.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Graphic.h"
#include "progression/timed_quests/TimedQuests.h"
#include "ui/input/HandleViewInputSystem.h"
#include "ui/widgets/CountdownView.h"
#include "views/TimedQuestTimerView.h"
#include "views/TimedQuestsInfoPopupView.h"
#include "views/TimedQuestsScreenView.h"

namespace game {
namespace {

// Shows the section of the active tab, and a substitute for the header when there are no sections
// at all.
class TimedQuestsScreenView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    void Update() {
        // Tab is false while no entity has an active tab, and must be tested before its Type is
        // read. Without a tab isWeekly is false, so the animator and the floor take their daily
        // look, yet neither section is shown.
        const bool isWeekly = Tab && Tab->Type == TimedQuestSection::Weekly;
        _tabs->SetBool("isDailySelected", !isWeekly);
        _daily->SetActive(Tab && !isWeekly);
        _weekly->SetActive(isWeekly);
        _floor->number("_HSVAAdjust", isWeekly ? _weeklyHue : _dailyHue);
        // A tab can be seen only while its section exists. GetSection gives a pointer, and null
        // hides the tab.
        _dailyTab->SetActive(GetSection(C().quests(), TimedQuestSection::Daily));
        _weeklyTab->SetActive(GetSection(C().quests(), TimedQuestSection::Weekly));
        // Header and empty are exact opposites, so one of them is visible at any time.
        _header->SetActive(bool{Sections});
        _empty->SetActive(!Sections);
    }

    // Removal is watched as well, so that the section disappears when the active tab is taken
    // away.
    DataGroup<QuestsEntity, ActiveTabComponent> Tab{*this, &TimedQuestsScreenView::Update, AddedOrRemoved};
    DataGroup<QuestsEntity, SectionComponent> Sections{*this, &TimedQuestsScreenView::Update, AddedOrRemoved};

    engine::Ref<engine::Animator> _tabs;
    engine::Ref<engine::SceneObject> _daily, _weekly, _header, _dailyTab, _weeklyTab, _empty;
    /// Each section has a floor of its own hue.
    std::shared_ptr<engine::Material> _floor;
    float _dailyHue = 0, _weeklyHue = 0;
};

/// The header of a section, with the time until it begins anew.
class TimedQuestTimerView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    void Update() {
        // A section may be missing while its header still exists; the countdown then keeps its
        // last value instead of reading through null.
        if (const QuestsEntity* section = GetSection(C().quests(), _section))
            _time->alertFrom(section->alertTimerCountdown().SecondsTillEnd);
        // News depends on what was acknowledged and on the state of the cards, which is why this
        // view watches both besides its timer.
        _news->SetActive(HasNews(C().quests(), _section));
    }

    DataGroup<QuestsEntity, AlertTimerCountdownComponent> Sections{*this, &TimedQuestTimerView::Update};
    DataGroup<QuestsEntity, AcknowledgedComponent> Seen{*this, &TimedQuestTimerView::Update, AddedOrRemoved};
    DataGroup<QuestsEntity, QuestCardStateComponent> Cards{*this, &TimedQuestTimerView::Update};

    // Tells which section this header belongs to, so one class serves both. It is set through the
    // field table below.
    TimedQuestSection _section{};
    engine::Ref<CountdownView> _time;
    engine::Ref<engine::SceneObject> _news;
};

/// Explains the sections, a page for each.
class TimedQuestsInfoPopupView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    void Update() {
        _leaflet->SetActive(bool{Page});
        // With no page there is no Type to read. The pages and arrows keep their last state,
        // hidden with the leaflet.
        if (!Page) return;
        QuestsContext& quests = C().quests();
        // There are two pages, so whatever isn't daily is drawn as weekly.
        const bool isDaily = Page->Type == TimedQuestSection::Daily;
        _daily->SetActive(isDaily);
        _weekly->SetActive(!isDaily);
        // An arrow appears only if the page it leads to has a section. On the daily page with a
        // weekly section, next is shown and previous is hidden; without a weekly section both are
        // hidden.
        _next->SetActive(isDaily && GetSection(quests, TimedQuestSection::Weekly));
        _previous->SetActive(!isDaily && GetSection(quests, TimedQuestSection::Daily));
    }

    DataGroup<QuestsEntity, CurrentlyViewedInfoComponent> Page{*this, &TimedQuestsInfoPopupView::Update,
                                                               AddedOrRemoved};

    engine::Ref<engine::SceneObject> _leaflet, _daily, _weekly, _next, _previous;
};

// The class itself never assigns these members. The table pairs each with a field name, and so
// lets the engine reach them although they are private; a new member of this kind needs its own
// entry.
const engine::ComponentClass TimedQuestsScreenView::type =
    engine::Describe<TimedQuestsScreenView>("TimedQuestsScreenView",
                                            {{"tabs", &TimedQuestsScreenView::_tabs},
                                             {"daily", &TimedQuestsScreenView::_daily},
                                             {"weekly", &TimedQuestsScreenView::_weekly},
                                             {"header", &TimedQuestsScreenView::_header},
                                             {"daily-tab", &TimedQuestsScreenView::_dailyTab},
                                             {"weekly-tab", &TimedQuestsScreenView::_weeklyTab},
                                             {"empty", &TimedQuestsScreenView::_empty},
                                             {"floor", &TimedQuestsScreenView::_floor},
                                             {"daily-hue", &TimedQuestsScreenView::_dailyHue},
                                             {"weekly-hue", &TimedQuestsScreenView::_weeklyHue}},
                                            {}, &ReactiveViewBase::type);
const engine::ComponentClass TimedQuestTimerView::type =
    engine::Describe<TimedQuestTimerView>("TimedQuestTimerView",
                                          {{"section", &TimedQuestTimerView::_section},
                                           {"time", &TimedQuestTimerView::_time},
                                           {"news", &TimedQuestTimerView::_news}},
                                          {}, &ReactiveViewBase::type);
const engine::ComponentClass TimedQuestsInfoPopupView::type =
    engine::Describe<TimedQuestsInfoPopupView>("TimedQuestsInfoPopupView",
                                               {{"leaflet", &TimedQuestsInfoPopupView::_leaflet},
                                                {"daily", &TimedQuestsInfoPopupView::_daily},
                                                {"weekly", &TimedQuestsInfoPopupView::_weekly},
                                                {"next", &TimedQuestsInfoPopupView::_next},
                                                {"previous", &TimedQuestsInfoPopupView::_previous}},
                                               {}, &ReactiveViewBase::type);

// Does nothing when no page is open, so callers needn't check before they close.
void CloseInfo(QuestsContext& quests) {
    if (quests.hasCurrentlyViewedInfo()) quests.RemoveCurrentlyViewedInfo();
}

void OpenTab(Contexts& contexts, TimedQuestSection section, const char* name) {
    QuestsContext& quests = contexts.quests();
    // A click on the tab that is already open is dropped here, before the report, so only real
    // changes of tab are counted and no redraw is caused.
    if (quests.hasActiveTab() && quests.activeTab().Type == section) return;
    ReportEvent(contexts.bI(), "quest_screen", "click", name);
    quests.ReplaceActiveTab(section);
}

const ViewInput screenInput(ViewsLookup::TimedQuestsScreenViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    using namespace ViewsLookup::TimedQuestsScreenView;
    QuestsContext& quests = contexts.quests();
    on.OnClick(InfoButton, [&] {
        // The leaflet opens at the page of the active tab. Without a tab there is no page to
        // choose, and the click has no effect.
        if (quests.hasActiveTab()) quests.ReplaceCurrentlyViewedInfo(quests.activeTab().Type);
    });
    // The back key comes here too.
    on.OnClick(Close, [&] {
        // Closing goes one layer at a time: with the leaflet open the first click removes it, and
        // the next one leaves for the lobby.
        if (quests.hasCurrentlyViewedInfo())
            CloseInfo(quests);
        else
            contexts.gameFlow().ReplaceGameState(GameState::Lobby);
    });
});
const ViewInput tabInput(ViewsLookup::TimedQuestTimerViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    using namespace ViewsLookup::TimedQuestTimerView;
    // The last argument is the name under which the click is reported.
    on.OnClick(DailyTab, [&] { OpenTab(contexts, TimedQuestSection::Daily, "daily"); });
    on.OnClick(WeeklyTab, [&] { OpenTab(contexts, TimedQuestSection::Weekly, "weekly"); });
});
const ViewInput infoInput(ViewsLookup::TimedQuestsInfoPopupViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    using namespace ViewsLookup::TimedQuestsInfoPopupView;
    QuestsContext& quests = contexts.quests();
    on.OnClick(CloseInfoButton, [&] { CloseInfo(quests); });
    // The arrows name their page outright instead of stepping from the current one. That is enough
    // for two pages; a third would need the current page to be considered.
    on.OnClick(InfoArrowLeft, [&] { quests.ReplaceCurrentlyViewedInfo(TimedQuestSection::Daily); });
    on.OnClick(InfoArrowRight, [&] { quests.ReplaceCurrentlyViewedInfo(TimedQuestSection::Weekly); });
});

}  // namespace
}  // namespace game
