/*
 * Draws a mascot and a blessing for one side of the table. The mascot view picks its picture anew
 * when used items, bundles or icons change, and runs its routine only when the shown item becomes
 * another. The blessing view follows the BlessingAnimation component and is visible while that
 * names its side and the bundle is loaded. Neither view loads anything; they take what the
 * contexts hold.
 */
#include "app/DataGroup.h"
#include "contexts/DI.h"
#include "contexts/GameResources.h"
#include "contexts/VirtualItems.h"
#include "economy/virtual_items/VirtualItems.h"
#include "engine/animation/Animator.h"
#include "engine/assets/AssetBundle.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Routine.h"
#include "engine/ui/Image.h"
#include "resources/ISoundManager.h"

/// What players put on the table beside the board.
namespace game {
namespace {

/// Watches its player's side for as long as it is used. Another one comes when it has gone.
class MascotContainerView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    void UpdatedMascot() {
        const VirtualItemsEntity* used = FindUsedItem(C().virtualItems(), VirtualItemType::Mascot, _side);
        const engine::SpritePtr picture = used ? PictureOf(used->virtualItemUsed().ItemId) : nullptr;
        // An item without a picture counts as none. If 7 gives way to 9 before 9 has a picture, 7
        // leaves and _item is 0; when a picture arrives, 9 differs from 0 and comes in.
        const int item = picture ? used->virtualItemUsed().ItemId : 0;
        // The exchange stores the new id at once, so that further updates for the same item don't
        // start the change again. The old routine is stopped first, or two would drive one
        // animator.
        if (item != std::exchange(_item, item)) {
            StopRoutines();
            StartRoutine(Change(picture));
        } else if (picture) {
            _mascot->sprite(picture);
        }
    }

    // The picture is taken by value, since the coroutine must still have it after its waits. It is
    // swapped only in the state "Away", so that the old mascot isn't seen turning into the new
    // one.
    engine::Routine Change(engine::SpritePtr next) {
        auto& animator = *_mascot->object().GetComponent<engine::Animator>();
        animator.SetBool("Show", false);
        while (animator.currentState() != "Away") co_await engine::NextFrame();
        if (!next) co_return;
        _mascot->sprite(next);
        animator.SetBool("Show", true);
    }

    // Forgets the item, so that the next update with a picture plays the entrance again.
    void ViewDisable() override { _item = 0; }

    /// Until its bundle has come, and if it never does, the icon stands in.
    engine::SpritePtr PictureOf(int itemId) {
        if (const auto bundle = FindItemBundle(C().virtualItems(), itemId)) return bundle->LoadSprite("mascot");
        const VirtualStoreItemResourceComponent* icon = FindItemIcon(C().gameResources(), itemId);
        return icon ? icon->Icon : nullptr;
    }

    // Removal counts too: that is how the view learns that its mascot is no longer used.
    DataGroup<VirtualItemsEntity, VirtualItemUsedComponent> Used{*this, &MascotContainerView::UpdatedMascot,
                                                                 AddedOrRemoved};
    // A bundle or icon that comes late leads to the same update, which then finds a picture.
    DataGroup<VirtualItemsEntity, VirtualItemAssetBundleComponent> Bundles{*this, &MascotContainerView::UpdatedMascot};
    DataGroup<GameResourcesEntity, VirtualStoreItemResourceComponent> Icons{*this, &MascotContainerView::UpdatedMascot};

    GameplayPlayerType _side = GameplayPlayerType::Player;
    engine::Ref<engine::Image> _mascot;
    /// The one that is shown, 0 for none.
    int _item = 0;
};

/// Brings luck whenever its player rolls. When its animator is through, the roll goes on.
class BlessingContainerView final : public ReactiveViewBase {
public:
    static const engine::ComponentClass type;

private:
    void UpdatedAnimation() {
        const bool isPlaying = Animation && Animation->IsBlessingAnimationPlaying && Animation->PlayerType == _side;
        // Animation may be absent here, and its id is read only when isPlaying has shown that it
        // is there.
        const auto bundle = isPlaying ? FindItemBundle(C().virtualItems(), Animation->ItemId) : nullptr;
        _blessing->SetActive(bundle != nullptr);
        if (!bundle) return;
        _thing->sprite(bundle->LoadSprite("blessing"));
        // A blessing whose sound isn't loaded is shown in silence.
        for (const VirtualItemsEntity& entity :
             C().virtualItems().GetGroup(VirtualItemsMatcher::VirtualItemSound()).entities())
            if (entity.virtualItemSound().ItemId == Animation->ItemId)
                C().dI().soundManager()->PlayOnce(entity.virtualItemSound().SoundClip, SoundGroup::SoundEffect);
    }

    DataGroup<VirtualItemsEntity, BlessingAnimationComponent> Animation{*this, &BlessingContainerView::UpdatedAnimation,
                                                                        AddedOrRemoved};

    GameplayPlayerType _side = GameplayPlayerType::Player;
    engine::Ref<engine::SceneObject> _blessing;
    engine::Ref<engine::Image> _thing;
};

const engine::ComponentClass MascotContainerView::type = engine::Describe<MascotContainerView>(
    "MascotContainerView", {{"side", &MascotContainerView::_side}, {"mascot", &MascotContainerView::_mascot}}, {},
    &ReactiveViewBase::type);
const engine::ComponentClass BlessingContainerView::type =
    engine::Describe<BlessingContainerView>("BlessingContainerView",
                                            {{"side", &BlessingContainerView::_side},
                                             {"blessing", &BlessingContainerView::_blessing},
                                             {"thing", &BlessingContainerView::_thing}},
                                            {}, &ReactiveViewBase::type);

}  // namespace
}  // namespace game
