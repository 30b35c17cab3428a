#pragma once

#include "backend/records/CardData.h"
#include "engine/Math.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace game {

/// A playing card. It has its place in its heap at once; its picture flies there, and turns over when the card becomes
/// known.
class BlackJackCardView final : public engine::Component, public engine::LateFrameHook {
public:
    static const engine::ComponentClass type;

    const CardData& card() const { return _card; }
    /// Without a rank it lies on its face.
    bool isCovered() const { return _card.Rank == CardRankType::None; }

    void Show(const CardData& card);
    void TurnOver(const CardData& card);
    void FlyFrom(engine::Vector3 place);
    /// The hand that isn't played is half dark.
    void SetActive(bool value);

    void OnLateFrame() override;

private:
    void ShowFace();

    CardData _card;
    float _flown = 1, _turned = 1;
    bool _isFaceShown = false, _isLit = true;
    engine::Vector3 _from;

    engine::Ref<engine::SceneObject> _picture, _face;
    engine::Ref<engine::Image> _background, _suit;
    engine::Ref<engine::Text> _rank;
    engine::Color _red, _black;
};

}  // namespace game
