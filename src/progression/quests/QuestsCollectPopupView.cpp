#include "contexts/GameInfo.h"
#include "contexts/Sound.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Routine.h"
#include "gameinfo/Quests.h"
#include "popups/PopupRequests.h"
#include "popups/ProgressionPopup.h"
#include "popups/views/PopupView.h"
#include "progression/quests/ClassicQuests.h"
#include "progression/quests/QuestBarView.h"
#include "resources/GameSoundKey.h"
#include "ui/input/HandleViewInputSystem.h"
#include "views/QuestsCollectPopupView.h"

namespace game {
namespace {

/// Deals the quests that are done, three at a time and one after the other, until the player has collected all of them.
class QuestsCollectPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;

    PopupAlias GetPopupAlias() const override { return ProgressionPopup::QuestsCollectPopup; }

private:
    void ViewEnable() override {
        C().sound().CreateEntity().AddPlaySound(GameSoundKey::QuestReadyToCollect);
        StartRoutine(Deal());
    }
    void ViewDisable() override {
        for (engine::SceneObject* note : _notes->children()) note->Destroy();
    }

    /// Without any the popup waits for a moment: they may be on their way.
    engine::Routine Deal() {
        constexpr std::size_t pageSize = 3;
        constexpr float start = .25f, pause = 1.5f;
        const auto isAnyReady = [] { return IsAnyQuestReady(C().gameInfo()); };
        co_await engine::Until(isAnyReady);
        while (isAnyReady()) {
            // The others that the match has finished are heard of now.
            co_await engine::Seconds(start);
            std::vector<GameInfoEntity*> quests = SortedQuests(C().gameInfo());
            std::erase_if(quests, [](const GameInfoEntity* quest) { return !IsReadyToCollect(quest->questInfo()); });
            quests.resize(std::min(quests.size(), pageSize));
            float delay = 0;
            for (GameInfoEntity* quest : quests)
                QuestBarView::Pin(*_template, *_notes, *quest, std::exchange(delay, delay + pause));
            co_await engine::Until([this] { return _notes->childCount() == 0; });
        }
        ClosePopup(C().popup(), GetPopupAlias(), *this);
    }

    engine::Ref<engine::SceneObject> _template, _notes;
};

const engine::ComponentClass QuestsCollectPopupView::type = engine::Describe<QuestsCollectPopupView>(
    "QuestsCollectPopupView",
    {{"template", &QuestsCollectPopupView::_template}, {"notes", &QuestsCollectPopupView::_notes}}, {},
    &PopupView::type);

const ViewInput input(ViewsLookup::QuestsCollectPopupViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::QuestsCollectPopupView::CloseButton,
               [&] { ClosePopup(contexts.popup(), ProgressionPopup::QuestsCollectPopup); });
});

}  // namespace
}  // namespace game
