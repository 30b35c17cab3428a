/*
 * Input is blocked in two ways. InputBlocker holds a number of frames and stops all input while it
 * is above 0. BlockEverything and BlockEverythingBut entities instead switch the single elements
 * on the stage, and BlockElements works out their state whenever such an entity comes or goes.
 * InputBlockFeature ties both to popups, to the pregame flow and to RemoveAllBlocks.
 */
#include "ui/input/InputBlocking.h"

#include "app/ViewsLookup.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/Input.h"
#include "ecs/Systems.h"
#include "engine/scene/Stage.h"
#include "ui/input/InputBase.h"

namespace game {

void BlockInput(InputContext& input, const std::string& caller, int frames) {
    // The last caller wins: a call with 4 replaces 60 frames that are still left. It comes first
    // because it also makes sure that the entity marked below exists.
    input.ReplaceInputBlocker(caller, frames);
    input.inputBlockerEntity()->isDontDestroy(true);
}

bool IsInputBlocked(InputContext& input) { return input.hasInputBlocker() && input.inputBlocker().BlockFramesLeft > 0; }

static InputEntity* FindPregameBlock(InputContext& input) {
    // Told by its source, so that blocks from elsewhere are left alone.
    for (InputEntity& block : input.GetGroup(InputMatcher::BlockEverything()).entities())
        if (block.blockEverything().BlockerSource == InputBlockerSource::OpenPregamePopupFlow) return &block;
    return nullptr;
}

static void BlockForPregame(InputContext& input) {
    // Keeps it to one pregame block, so destroying a single entity is enough to end it.
    if (FindPregameBlock(input)) return;
    InputEntity& block = input.CreateEntity();
    block.AddBlockEverything(InputBlockerSource::OpenPregamePopupFlow);
    block.isDontDestroy(true);
}

/// One that stays usable.
static bool IsNamed(InputContext& input, InputBase& element) {
    const int alias = ViewsLookup::GetIdByElement(element.ElementAlias);
    const auto blocks = input.GetGroup(InputMatcher::BlockEverythingBut()).entities();
    return std::ranges::any_of(blocks, [&](const InputEntity& block) {
        const BlockEverythingButComponent& usable = block.blockEverythingBut();
        // View and element must both match; the same element in another view stays blocked.
        return usable.ViewAlias == element.ViewAlias() && usable.ElementAlias == alias;
    });
}

// Looks at the blocks that exist now and not at what changed, so it may run again at any time.
// BlockEverything outweighs BlockEverythingBut: with both present, even named elements are
// blocked. Saved values come back only when neither is left.
static void BlockElements(InputContext& input) {
    const engine::Stage& stage = engine::Stage::current();
    const bool isAllBlocked = input.GetGroup(InputMatcher::BlockEverything()).count() > 0;
    if (isAllBlocked || input.GetGroup(InputMatcher::BlockEverythingBut()).count() > 0)
        for (InputBase* element : stage.FindAll<InputBase>()) element->Block(!isAllBlocked && IsNamed(input, *element));
    else
        for (InputBase* element : stage.FindAll<InputBase>(true)) element->Unblock();
}

void InputBlockFeature(ecs::Feature& blocking, Contexts& contexts) {
    InputContext& input = contexts.input();

    // The tap has had its answer.
    blocking.On("UnblockInputWhenPopupOpensSystem", input, {InputMatcher::UiPopupPlayAnimation()}, [&] {
        // Zero frames end the block at once, as IsInputBlocked wants more than 0.
        if (IsInputBlocked(input)) BlockInput(input, "", 0);
    });
    blocking.On("BlockInputWhileOpenPregameFlowSystem", contexts.gameFlow(),
                {GameFlowMatcher::OpenLocationInputBlocker()}, [&] { BlockForPregame(input); });
    blocking.On("UnblockInputAfterOpenPregameFlowSystem", contexts.gameFlow(),
                {ecs::Removed(GameFlowMatcher::OpenLocationInputBlocker())}, [&] {
                    // The block may be gone already, for instance through RemoveAllBlocks.
                    if (InputEntity* block = FindPregameBlock(input)) block->Destroy();
                });
    blocking.On(
        "BlockEverythingButSystem", input,
        {ecs::AddedOrRemoved(InputMatcher::BlockEverything()), ecs::AddedOrRemoved(InputMatcher::BlockEverythingBut())},
        [&] { BlockElements(input); });
    blocking.On("UnblockEverythingSystem", input, {InputMatcher::RemoveAllBlocks()}, [&] {
        const auto blocks = InputMatcher::AnyOf({InputMatcher::BlockEverythingBut(), InputMatcher::BlockEverything()});
        // The elements aren't touched here: destroying the blocks sets off
        // BlockEverythingButSystem, which unblocks them. A pregame block goes too, but the count
        // of frames stays.
        for (InputEntity& block : input.GetGroup(blocks).entities()) block.Destroy();
    });
}

}  // namespace game
