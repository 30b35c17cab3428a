/*
 * Plays the win as one coroutine: every step, from the glowing segments to the modal, waits for
 * the pause before it.
 */
#include "events/treasure_portal/module/WinSequence.h"

#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "events/treasure_portal/module/UIView_PortalPlacements.h"
#include "events/treasure_portal/module/UIView_WinModal.h"
#include "resources/ISoundManager.h"

namespace game::treasureportal {

static void Play(const char* sound) {
    Contexts::sharedInstance().dI().soundManager()->PlayOnce(sound, SoundGroup::SoundEffect);
}

// Both references are used after suspensions, so the views must outlive the routine.
engine::Routine WinAnimationRoutine(UIView_PortalPlacements& placements, UIView_WinModal& winModal) {
    constexpr float portalGlowTime = .3f;
    co_await engine::Seconds(2.8);
    for (UIView_PortalPlacement* segment : placements.ActivePlacements()) {
        segment->Glow(portalGlowTime);
        Play("portal_glow");
        // Half of portalGlowTime, .15 s, so the next segment starts before this one's .3 s are
        // over.
        co_await engine::Seconds(portalGlowTime / 2);
    }
    Play("portal_open");
    co_await engine::Seconds(.1);
    placements.ShowOpenedPortal();
    co_await engine::Seconds(1);
    winModal.Show();
}

}  // namespace game::treasureportal
