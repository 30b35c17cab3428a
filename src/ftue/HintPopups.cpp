#include "contexts/PlayerData.h"
#include "engine/scene/Fields.h"
#include "engine/ui/Text.h"
#include "gameinfo/Profiles.h"
#include "popups/views/PopupView.h"
#include "util/Format.h"

namespace game {
namespace {

/// It only shows and hides: what a hint says stands in its file, and when it comes in the table of hints.
template <PopupAlias Alias>
class HintPopupView : public PopupView {
public:
    PopupAlias GetPopupAlias() const override { return Alias; }
};

class FtueShowXpPopupView final : public HintPopupView<PopupAlias::FtueShowXp> {
public:
    static const engine::ComponentClass type;

private:
    void ViewEnable() override {
        _text->text(
            Format("You've reached level {0}. Play to increase your XP!\nMore XP = more unlocked boards & a "
                   "step closer to the top of the leaderboard!",
                   PlayerProfile(C().playerData()).level().Value));
    }

    engine::Ref<engine::Text> _text;
};

template <PopupAlias Alias>
engine::ComponentClass Describe(const char* name) {
    return engine::Describe<HintPopupView<Alias>>(name, {}, {}, &PopupView::type);
}

const engine::ComponentClass views[] = {
    Describe<PopupAlias::FtueShowCollect>("FtueCollectPopupView"),
    Describe<PopupAlias::FtueShowVirtualItemStore>("FtueVirtualItemStorePopupView"),
    Describe<PopupAlias::FtueInviteFriend>("FtueInviteFriendPopupView"),
    Describe<PopupAlias::FtueShowBuyButton>("FtueShowBuyButtonPopupView"),
};

}  // namespace

const engine::ComponentClass FtueShowXpPopupView::type = engine::Describe<FtueShowXpPopupView>(
    "FtueShowXpPopupView", {{"text", &FtueShowXpPopupView::_text}}, {}, &PopupView::type);

}  // namespace game
