#pragma once

#include <string>

#include "ui/input/HandleViewInputSystem.h"

/// Popups in which players agree to what becomes of their data, and to the terms.
namespace game {

class HandleConsentPopupViewInputSystem final : public HandleViewInputSystem {
public:
    explicit HandleConsentPopupViewInputSystem(Contexts& contexts);
};

class HandleTermsPopupViewInputSystem final : public HandleViewInputSystem {
public:
    explicit HandleTermsPopupViewInputSystem(Contexts& contexts);
};

/// The server writes its policy in the markup of web pages: the same in the tags of our texts.
std::string PolicyToRichText(std::string policy);

}  // namespace game
