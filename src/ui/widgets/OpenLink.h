#pragma once

#include <string>

#include "engine/scene/Component.h"

namespace game {

/// Opens an address outside the game when its button is pressed: <OpenLink url="https://..."/><Button click="Open"/>.
class OpenLink final : public engine::Component {
public:
    static const engine::ComponentClass type;

    bool Interactable = true;

    void Open();
    void SetUrl(std::string url) { _url = std::move(url); }

private:
    std::string _url;
};

}  // namespace game
