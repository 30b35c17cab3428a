/*
 * Fills a winning box with a reward, a picture and a final-level mark, shows it, and passes the
 * tap on its button to the callback given to Show. Show must come before Collect, which calls that
 * stored callback.
 */
#include "events/lucky_heist/module/WinScreen.h"

#include "engine/scene/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/Text.h"
#include "util/Numbers.h"

namespace game::luckyheist {

const engine::ComponentClass WinScreen::type = engine::Describe<WinScreen>("WinScreen",
                                                                           {{"reward", &WinScreen::_reward},
                                                                            {"picture", &WinScreen::_picture},
                                                                            {"final", &WinScreen::_finalWin},
                                                                            {"collect", &WinScreen::_collectButton}},
                                                                           {{"Collect", &WinScreen::Collect}});

void WinScreen::Show(std::int64_t reward, const engine::SpritePtr& picture, bool isLastLevel,
                     std::function<void()> collected) {
    _reward->text(ToBalanceFormat(reward));
    _picture->sprite(picture);
    _finalWin->SetActive(isLastLevel);
    // Collect leaves the button disabled, so a box that is shown again must enable it here.
    _collectButton->interactable(true);
    _collected = std::move(collected);
    object().SetActive(true);
}

void WinScreen::Collect() {
    // Disabled before the callback runs, so that a second tap doesn't collect the same reward
    // again.
    _collectButton->interactable(false);
    _collected();
}

}  // namespace game::luckyheist
