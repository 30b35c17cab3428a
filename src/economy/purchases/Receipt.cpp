/*
 * Reads a shop's JSON receipt in layers. The outer object gives the payload text and a transaction
 * id, and the payload is then parsed as JSON of its own to see whether the purchase was a test. On
 * Android the payload holds a further JSON text, from which ReadAndroidPayload takes the receipt's
 * text, order id and payment state, with the signature from beside it.
 */
#include "economy/purchases/Receipt.h"

#include <boost/json.hpp>

#include "util/JsonValue.h"

namespace game {

namespace json = boost::json;

template <class T>
static T Read(const json::object& object, std::string_view key) {
    const json::value* value = object.if_contains(key);
    return value ? ConvertToType<T>(*value) : T();
}

/// The inside of a JSON text.
static std::string Escaped(const std::string& text) {
    std::string escaped;
    for (const char character : text) {
        if (character == '\\' || character == '"') escaped += '\\';
        escaped += character;
    }
    return escaped;
}

/// On phones with Android the payload holds what was paid for, and the shop's signature under it.
static void ReadAndroidPayload(const json::object& payload, Receipt& receipt) {
    const auto text = Read<std::string>(payload, "json");
    receipt.Text = Escaped(text);
    receipt.Signature = Read<std::string>(payload, "signature");
    if (text.empty()) return;
    const json::value paid = json::parse(text);
    receipt.TransactionId = Read<std::string>(paid.as_object(), "orderId");
    receipt.IsPaid = Read<int>(paid.as_object(), "purchaseState") == 0;
}

Receipt ReadReceipt(const std::string& json, BuildPlatform platform) {
    const json::value outer = json::parse(json);
    Receipt receipt{.Text = Read<std::string>(outer.as_object(), "Payload"),
                    .TransactionId = Read<std::string>(outer.as_object(), "TransactionID")};
    // With an error code the parse doesn't throw but gives null, so a payload that isn't JSON is
    // accepted on other platforms and fails only at the Android check below.
    json::error_code error;
    const json::value payload = json::parse(receipt.Text, error);
    // Looked up by hand, as Read would turn a missing key into 0, and 0 marks a test.
    const json::value* type = payload.is_object() ? payload.get_object().if_contains("purchaseType") : nullptr;
    receipt.IsTest = type && ConvertToType<int>(*type) == 0;
    if (platform != BuildPlatform::Android) return receipt;
    if (!payload.is_object()) throw std::runtime_error("Cannot parse android receipt");
    ReadAndroidPayload(payload.get_object(), receipt);
    return receipt;
}

}  // namespace game
