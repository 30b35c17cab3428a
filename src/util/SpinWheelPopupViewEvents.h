#pragma once

/// What the spin wheel's popup can be told to do.
namespace game::SpinWheelPopupViewEvents {

inline constexpr char OpenSpinAgainPanel[] = "OpenSpinAgainEvent";
inline constexpr char CollectBonus[] = "CollectBonusEvent";
inline constexpr char ShowResult[] = "ShowResutlEvent";
inline constexpr char SpinWheel[] = "SpinWheelEvent";
inline constexpr char SpinAgain[] = "SpinAgainEvent";
inline constexpr char ClosePopup[] = "ClosePopupEvent";

}  // namespace game::SpinWheelPopupViewEvents
