/*
 * Shows the pedestal's objects whose kinds are among the given lanterns, and lights those that are
 * lit.
 */
#include "progression/achievements/AchievementsPedestalView.h"

#include <algorithm>

#include "engine/scene/Fields.h"

namespace game {

const engine::ComponentClass AchievementsPedestalView::type = engine::Describe<AchievementsPedestalView>(
    "AchievementsPedestalView", {{"dice", &AchievementsPedestalView::_dice},
                                 {"cup", &AchievementsPedestalView::_cup},
                                 {"mascot", &AchievementsPedestalView::_mascot}});

void AchievementsPedestalView::Show(const std::vector<Lantern>& lanterns) {
    // Goes through the kinds and not the lanterns, so that an object whose lantern is missing from
    // the new list is switched off again.
    for (const UserVIType kind : {UserVIType::Dice, UserVIType::Cup, UserVIType::Mascot}) {
        const auto lantern = std::ranges::find(lanterns, kind, &Lantern::kind);
        engine::SceneObject& object = *Find(kind);
        object.SetActive(lantern != lanterns.end());
        // Each of the three objects needs a child named "Lit".
        object.Find("Lit")->SetActive(lantern != lanterns.end() && lantern->isLit);
    }
}

engine::SceneObject* AchievementsPedestalView::Find(UserVIType kind) const {
    switch (kind) {
        case UserVIType::Dice: return _dice.get();
        case UserVIType::Cup: return _cup.get();
        case UserVIType::Mascot: return _mascot.get();
        // Show never asks for other kinds; one added to its loop needs a case here, because the
        // result is dereferenced at once.
        default: return nullptr;
    }
}

}  // namespace game
