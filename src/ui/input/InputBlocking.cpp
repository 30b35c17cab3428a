#include "ui/input/InputBlocking.h"

#include "app/ViewsLookup.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/Input.h"
#include "engine/scene/Stage.h"
#include "ui/input/InputBase.h"

namespace game {

void BlockInput(InputContext& input, const std::string& caller, int frames) {
    input.ReplaceInputBlocker(caller, frames);
    input.inputBlockerEntity()->isDontDestroy(true);
}

bool IsInputBlocked(InputContext& input) { return input.hasInputBlocker() && input.inputBlocker().BlockFramesLeft > 0; }

namespace {

using BlockEntities = ecs::GroupOf<InputEntity>;

InputEntity* FindPregameBlock(const BlockEntities& blocks) {
    for (InputEntity& block : blocks.entities())
        if (block.blockEverything().BlockerSource == InputBlockerSource::OpenPregamePopupFlow) return &block;
    return nullptr;
}

class BlockInputWhileOpenPregameFlowSystem final : public ecs::ReactiveSystem<GameFlowEntity> {
public:
    explicit BlockInputWhileOpenPregameFlowSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameFlow(), {GameFlowMatcher::OpenLocationInputBlocker()}),
          _input(contexts.input()) {}

private:
    bool Filter(GameFlowEntity&) override { return true; }

    void Execute(const Entities&) override {
        if (FindPregameBlock(_input.GetGroup(InputMatcher::BlockEverything()))) return;
        InputEntity& block = _input.CreateEntity();
        block.AddBlockEverything(InputBlockerSource::OpenPregamePopupFlow);
        block.isDontDestroy(true);
    }

    InputContext& _input;
};

class UnblockInputAfterOpenPregameFlowSystem final : public ecs::ReactiveSystem<GameFlowEntity> {
public:
    explicit UnblockInputAfterOpenPregameFlowSystem(Contexts& contexts)
        : ReactiveSystem(contexts.gameFlow(), {ecs::Removed(GameFlowMatcher::OpenLocationInputBlocker())}),
          _blocks(contexts.input().GetGroup(InputMatcher::BlockEverything())) {}

private:
    bool Filter(GameFlowEntity&) override { return true; }

    void Execute(const Entities&) override {
        if (InputEntity* block = FindPregameBlock(_blocks)) block->Destroy();
    }

    BlockEntities _blocks;
};

class BlockEverythingButSystem final : public ecs::ReactiveSystem<InputEntity> {
public:
    explicit BlockEverythingButSystem(Contexts& contexts)
        : ReactiveSystem(contexts.input(), {ecs::AddedOrRemoved(InputMatcher::BlockEverything()),
                                            ecs::AddedOrRemoved(InputMatcher::BlockEverythingBut())}),
          _all(contexts.input().GetGroup(InputMatcher::BlockEverything())),
          _allBut(contexts.input().GetGroup(InputMatcher::BlockEverythingBut())) {}

private:
    bool Filter(InputEntity&) override { return true; }

    void Execute(const Entities&) override {
        const engine::Stage& stage = engine::Stage::current();
        if (_all.count() + _allBut.count() > 0)
            for (InputBase* element : stage.FindAll<InputBase>())
                element->Block(_all.count() == 0 && IsNamed(*element));
        else
            for (InputBase* element : stage.FindAll<InputBase>(true)) element->Unblock();
    }

    bool IsNamed(InputBase& element) const {
        const int alias = ViewsLookup::GetIdByElement(element.ElementAlias);
        return std::ranges::any_of(_allBut.entities(), [&](const InputEntity& block) {
            const BlockEverythingButComponent& usable = block.blockEverythingBut();
            return usable.ViewAlias == element.ViewAlias() && usable.ElementAlias == alias;
        });
    }

    BlockEntities _all, _allBut;
};

class UnblockEverythingSystem final : public ecs::ReactiveSystem<InputEntity> {
public:
    explicit UnblockEverythingSystem(Contexts& contexts)
        : ReactiveSystem(contexts.input(), {InputMatcher::RemoveAllBlocks()}),
          _blocks(contexts.input().GetGroup(
              InputMatcher::AnyOf({InputMatcher::BlockEverythingBut(), InputMatcher::BlockEverything()}))) {}

private:
    bool Filter(InputEntity&) override { return true; }

    void Execute(const Entities&) override {
        for (InputEntity& block : _blocks.entities()) block.Destroy();
    }

    BlockEntities _blocks;
};

}  // namespace

InputBlockFeature::InputBlockFeature(Contexts& contexts) {
    Add<BlockInputWhileOpenPregameFlowSystem>(contexts);
    Add<UnblockInputAfterOpenPregameFlowSystem>(contexts);
    Add<BlockEverythingButSystem>(contexts);
    Add<UnblockEverythingSystem>(contexts);
}

}  // namespace game
