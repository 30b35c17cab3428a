#pragma once

#include <string>

#include "app/BuildPlatform.h"

namespace game {

/// What a shop writes about a payment, as far as the server wants to know it.
struct Receipt {
    std::string Text{}, Signature{}, TransactionId{};
    /// Otherwise the shop still waits for the money.
    bool IsPaid = true;
    /// No money was taken.
    bool IsTest = false;
};

/// Throws if it isn't one.
Receipt ReadReceipt(const std::string& json, BuildPlatform platform);

}  // namespace game
