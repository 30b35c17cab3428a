/*
 * Fixed texts for the types and subtypes of events, shared by whoever reports them. The text is
 * what gets sent, so changing one changes what the receiver sees, while renaming a constant
 * doesn't.
 */
#pragma once

/// Types and subtypes of analytics events.
namespace game::BIEventTypeEnum {

// Capitals count: this one and ShowNew differ in nothing but the first letter, and are different
// texts to whoever compares them exactly.
inline constexpr char Show[] = "Show";
inline constexpr char Closed[] = "Closed";
inline constexpr char Click[] = "Click";
// Lower case like the texts with New in their names, although its own name lacks it.
inline constexpr char Hide[] = "hide";
inline constexpr char ShowNew[] = "show";
inline constexpr char CloseNew[] = "close";
inline constexpr char ClickNew[] = "click";
// Not the same as Start, which is "start".
inline constexpr char PurchaseStarted[] = "Started";
inline constexpr char ExternalResponse[] = "external_response";
inline constexpr char SendPaymentReport[] = "send_payment_report";
inline constexpr char ConfirmPaymentReport[] = "confirm_payment_report";
inline constexpr char PurchaseSuccess[] = "Success";
// Failed has the same word in lower case.
inline constexpr char PurchaseFail[] = "Failed";
inline constexpr char PurchaseCancel[] = "Cancelled";
// TimeOutNew writes it "time_out".
inline constexpr char TimeOut[] = "Time Out";
inline constexpr char MatchEnd[] = "Match Ended";
inline constexpr char BuyButton[] = "buy";
inline constexpr char Play[] = "play";
inline constexpr char Spin[] = "spin";
inline constexpr char Collect[] = "collect";
inline constexpr char Invite[] = "invite";
inline constexpr char Connect[] = "connect";
inline constexpr char Refresh[] = "refresh";
inline constexpr char MatchingFound[] = "opponent_found";
inline constexpr char Start[] = "start";
inline constexpr char Completed[] = "completed";
inline constexpr char Request[] = "request";
inline constexpr char Response[] = "response";
inline constexpr char Failed[] = "failed";
// Text, not a bool, as types and subtypes are strings.
inline constexpr char True[] = "true";
inline constexpr char False[] = "false";
inline constexpr char BackToGame[] = "back_to_game";
inline constexpr char Board[] = "board";
inline constexpr char Accept[] = "accept";
inline constexpr char TimeOutNew[] = "time_out";

}  // namespace game::BIEventTypeEnum
