/*
 * Runs the popup of the wheel from the first tap to the offer of another spin. Taps check and set
 * flags on the popup's entity and pass an event; PopupUpdated takes the event and runs the
 * matching step of the view. Spin turns the wheel and sends the request, and EndSpin turns the
 * answer, or the lack of one, into ShowResult or ComeToRest. Collect lets the coins fly and then
 * closes the popup or offers the extra wheel, which starts the round again once it is paid for.
 * The wallet is held from the sending of the spin on, so that the balance doesn't tell the prize
 * too early.
 */
#include <algorithm>
#include <map>
#include <random>

#include "backend/Ask.h"
#include "backend/requests/SpinPendingWheelRequest.h"
#include "backend/requests/SpinWheelRequest.h"
#include "contexts/Contexts.h"
#include "contexts/DI.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/Popup.h"
#include "economy/SpinWheelItemType.h"
#include "economy/purchases/LocalizedPrice.h"
#include "economy/purchases/PurchaseRequest.h"
#include "economy/spin_wheel/SpinWheel.h"
#include "engine/animation/Animator.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "gameinfo/FeatureSwitches.h"
#include "gameinfo/WalletHolds.h"
#include "popups/Bubbles.h"
#include "popups/EconomyPopup.h"
#include "popups/PopupRequests.h"
#include "popups/views/PopupView.h"
#include "resources/ISoundManager.h"
#include "ui/input/HandleViewInputSystem.h"
#include "ui/particles/ParticlesSpawner.h"
#include "ui/widgets/Turning.h"
#include "ui/widgets/UrlImage.h"
#include "util/Enum.h"
#include "util/Format.h"
#include "util/Logger.h"
#include "util/Numbers.h"
#include "views/SpinWheelPopupView.h"

namespace game {
namespace {

// A type that can't be parsed counts as coins, so the slice still shows its amount.
SpinWheelItemType TypeOf(const SpinWheelPrize& prize) {
    return ParseEnum<SpinWheelItemType>(prize.Type).value_or(SpinWheelItemType::Coins);
}

/// One prize on the wheel.
class SpinWheelItemView final : public engine::Component {
public:
    static const engine::ComponentClass type;

    // Both sum texts are filled, but only one is seen: the greatest prize has a text of its own.
    // The parts for coins, things and packages exclude each other.
    void Show(const SpinWheelPrize& prize, bool isGreatest) {
        const SpinWheelItemType kind = TypeOf(prize);
        _coins->SetActive(kind == SpinWheelItemType::Coins);
        _thing->SetActive(kind == SpinWheelItemType::VirtualItem);
        _package->SetActive(kind == SpinWheelItemType::Package);
        for (engine::Text* text : {_amount.get(), _greatest.get()}) text->text(ToBalanceFormat(prize.Amount));
        _amount->object().SetActive(!isGreatest);
        _greatest->object().SetActive(isGreatest);
        _thingAmount->text(Format("x {0}", prize.Amount));
        _thingPicture->Show(prize.Url, "Error happened during SpinWheel items downloading");
    }

    // The slice's own background, which FillPrize copies so that the prize panel looks like the
    // slice that won.
    engine::SpritePtr picture() const { return object().GetComponent<engine::Image>()->sprite(); }

private:
    engine::Ref<engine::SceneObject> _coins, _thing, _package;
    engine::Ref<engine::Text> _amount, _greatest, _thingAmount;
    engine::Ref<UrlImage> _thingPicture;
};

// The keys tie the fields to the scene by name, so a key and its counterpart there must change
// together.
const engine::ComponentClass SpinWheelItemView::type =
    engine::Describe<SpinWheelItemView>("SpinWheelItemView", {{"coins", &SpinWheelItemView::_coins},
                                                              {"amount", &SpinWheelItemView::_amount},
                                                              {"greatest", &SpinWheelItemView::_greatest},
                                                              {"thing", &SpinWheelItemView::_thing},
                                                              {"thing-picture", &SpinWheelItemView::_thingPicture},
                                                              {"thing-amount", &SpinWheelItemView::_thingAmount},
                                                              {"package", &SpinWheelItemView::_package}});

/// Further days bring as much as the last that has a sum of its own.
std::int64_t BonusOfDays(const SpinWheelSpinResultComponent& result) {
    // With sums for 5 days, day 3 takes index 2, while day 9 is cut to 5 and takes index 4. No
    // days or an empty list give 0, which also keeps the index from going below zero.
    const auto& bonuses = result.BonusDaysInRow;
    if (result.DaysInARow <= 0 || bonuses.empty()) return 0;
    return bonuses[std::min<std::size_t>(result.DaysInARow, bonuses.size()) - 1];
}

/// "Spin again for <b>5x</b> prizes!"
std::string WithBoldMultipliers(std::string offer) {
    // Takes each run of digits and x's and makes it bold only if it has both. The x of "next" and
    // the number in "10 coins" stay as they are.
    constexpr char digits[] = "0123456789", parts[] = "0123456789xX";
    for (std::size_t begin = 0; (begin = offer.find_first_of(parts, begin)) != std::string::npos;) {
        // If the run reaches the end of the text, find_first_not_of gives npos and substr simply
        // takes the rest.
        std::string word = offer.substr(begin, offer.find_first_not_of(parts, begin) - begin);
        const std::size_t length = word.size();
        if (word.find_first_of("xX") != std::string::npos && word.find_first_of(digits) != std::string::npos)
            word = "<b>" + word + "</b>";
        offer.replace(begin, length, word);
        // Goes past the tags as well. In "Spin again for 5x" the run begins at 15, grows from 2 to
        // 9 characters, and the search goes on at 24, so the same "5x" isn't found twice.
        begin += word.size();
    }
    return offer;
}

// Send picks between the two ToResult overloads by the type of the answer.
SpinWheelSpinResultComponent ToResult(const SpinWheelSpinResultSignature& answer) {
    return {.Success = answer.Success,
            .WinningId = answer.WinningID,
            .BonusPerFriend = answer.BonusPerFriend,
            .TotalFriends = answer.TotalFriends,
            .DaysInARow = answer.DaysInRow,
            .BonusDaysInRow = {answer.BonusDaysInRow.begin(), answer.BonusDaysInRow.end()},
            .SpinsLeft = answer.SpinsLeft};
}

// This answer gives no days or friends, so those fields keep their defaults.
SpinWheelSpinResultComponent ToResult(const SpinPendingWheelResponse& answer) {
    return {.Success = answer.Success, .WinningId = answer.WinningID};
}

/// Without a prize that is on the wheel the spin may be tried again: the server knows which one it was. The wheel is
/// asked for anew, as each day has its own.
void EndSpin(Contexts& contexts, SpinWheelSpinResultComponent result) {
    // Both the answer and the time limit set in Spin come here, and the first one wins. After a
    // success the result is on the popup, after a failure the progress flag is down, and either
    // makes a later call return.
    PopupEntity* popup = GetPopupShowingEntity(contexts.popup(), EconomyPopup::SpinWheel);
    // Told already, or given up.
    if (!popup || !popup->isSpinWheelSpinInProgress() || popup->hasSpinWheelSpinResult()) return;
    // ShowResult dereferences the prize without asking again, so an id that isn't on the shown
    // wheel must be turned away here.
    if (result.Success && FindShownPrize(*popup, result.WinningId)) {
        // Days in a row count for the free wheel only. Zero hides their part in FillPrize and
        // makes BonusOfDays give 0.
        if (popup->isUseExtraSpinWheel()) result.DaysInARow = 0;
        popup->Put(result);
        return PassSpinWheelEvent(*popup, "ShowResutlEvent");
    }
    // Lets the spin button work again. After a success the flag stays up until Land has shown the
    // prize.
    popup->isSpinWheelSpinInProgress(false);
    contexts.gameFlow().CreateEntity().isUpdateSpinWheel(true);
    ReleaseWallet(contexts.gameInfo(), WalletHolder::SpinWheel);
    ShowFailureBubble(contexts.popup());
    PassSpinWheelEvent(*popup, "SpinFailedEvent");
}

// A failed request comes as a null answer and becomes an empty result, so EndSpin handles it like
// a spin without a prize.
template <class TRequest>
void Send(Contexts& contexts, int id) {
    TRequest request;
    request.Id = id;
    AskAndWait(contexts, std::move(request), [&](const auto* answer) {
        EndSpin(contexts, answer ? ToResult(*answer) : SpinWheelSpinResultComponent());
    });
}

/// The balance shows what was won when its coins have flown there.
void SendSpin(Contexts& contexts, const PopupEntity& popup) {
    // EndSpin gives this up if the spin fails, and Collect does so if there are no coins to fly.
    HoldWallet(contexts.gameInfo(), WalletHolder::SpinWheel);
    const SpinWheelConfig& wheel = popup.spinWheelConfig();
    // A spin still due has a request of its own. The two others share one and differ by id:
    // ExtraId for the paid wheel, Id for the free one.
    if (popup.isPendingExtraSpinWheel())
        Send<SpinPendingWheelRequest>(contexts, wheel.ExtraId);
    else
        Send<SpinWheelRequest>(contexts, popup.isUseExtraSpinWheel() ? wheel.ExtraId : wheel.Id);
}

/// The mill's wheel. The popup's entity tells what is on it and what was won; the animator leads from the spin to the
/// prize and to the offer of another, and locks what can be tapped while the wheel turns.
class SpinWheelPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return EconomyPopup::SpinWheel; }

private:
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override {
        PopupView::PopupUpdated(request, popup);
        // A popup that is being hidden takes no step, and its event is left alone.
        if (!request.Show) return;
        // Without an event the popup has just been opened or refreshed, so the wheel is drawn from
        // the start.
        if (!popup.hasPassEvent()) return Begin(popup);
        // Each event passed to this popup needs an entry here, as at() throws for an unknown name.
        static const std::map<std::string, void (SpinWheelPopupView::*)(PopupEntity&)> steps = {
            {"SpinWheelEvent", &SpinWheelPopupView::Spin},
            {"SpinFailedEvent", &SpinWheelPopupView::ComeToRest},
            {"ShowResutlEvent", &SpinWheelPopupView::ShowResult},
            {"CollectBonusEvent", &SpinWheelPopupView::Collect},
            {"SpinAgainEvent", &SpinWheelPopupView::SpinAgain}};
        // Copied because the component is removed before the step runs. Removing it first keeps a
        // later update from repeating the step, and a step may pass a new event without losing it.
        const std::string event = popup.passEvent().EventID;
        popup.RemovePassEvent();
        (this->*steps.at(event))(popup);
    }

    void ViewDisable() override {
        // The delayed step and the routines use this view, so they must not outlive its being
        // shown.
        EndSound();
        _next.End();
        StopRoutines();
    }

    void Begin(PopupEntity& popup) {
        ShowPrizes(popup);
        _spinText->text(popup.isUseExtraSpinWheel() ? "Spin" : "Free spin");
    }

    /// The greatest prize lies on the first slice, the others follow in their order.
    void ShowPrizes(const PopupEntity& popup) {
        const std::vector<SpinWheelPrize>& prizes = ShownPrizes(popup);
        // Exactly as many prizes as the small wheel has slices choose it; any other number goes to
        // the large one.
        const bool areFew = prizes.size() == _eight.size();
        _eightWheel->SetActive(areFew);
        _sixteenWheel->SetActive(!areFew);
        _slices = areFew ? _eight : _sixteen;
        if (prizes.size() != _slices.size()) Log().Error("The wheel has no place for {0} prizes", prizes.size());
        // Surplus prizes get no slice, and surplus slices keep what they showed. With no prizes
        // the loop doesn't run, so the modulo never divides by zero.
        const std::size_t count = std::min(prizes.size(), _slices.size());
        // Of equal amounts the first counts. SliceOf must find the greatest in the same way, or
        // the wheel would stop at a wrong slice.
        const std::size_t greatest = std::ranges::max_element(prizes, {}, &SpinWheelPrize::Amount) - prizes.begin();
        for (std::size_t i = 0; i < count; ++i) _slices[i]->Show(prizes[(greatest + i) % prizes.size()], i == 0);
    }

    // Undoes the turn that ShowPrizes gives the list. With 8 prizes and the greatest at index 5,
    // the prize at 2 gives (2 + 8 - 5) % 8 = 5, and slice 5 indeed shows prizes[(5 + 5) % 8]. The
    // prize must be an element of the popup's own list, not a copy, as its index comes from its
    // address.
    SpinWheelItemView& SliceOf(const PopupEntity& popup, const SpinWheelPrize& prize) {
        const std::vector<SpinWheelPrize>& prizes = ShownPrizes(popup);
        const std::size_t greatest = std::ranges::max_element(prizes, {}, &SpinWheelPrize::Amount) - prizes.begin();
        // Adding the size first keeps the unsigned difference from going below zero. The last
        // modulo keeps the index within the slices even if there are more prizes.
        return *_slices[(&prize - prizes.data() + prizes.size() - greatest) % prizes.size() % _slices.size()];
    }

    /// Nobody is held up by a slow line.
    void Spin(PopupEntity& popup) {
        // Negative like the turn in OfferAnother, so both go the same way round.
        constexpr float speeds[] = {-600, -700, -800};
        _mill->SetBool("Spin", true);
        _wheel->Turn(speeds[Random(3)]);
        Play("spinwheel_spin_btn");
        _sound = C().dI().soundManager()->Play("spinwheel_spin_loop", SoundGroup::SoundEffect, true, true, .5f);
        SendSpin(C(), popup);
        // An empty result ends the spin as failed if no answer has come by then. ShowResult ends
        // this timer.
        _next = engine::Stage::current().After(SecondsToWait, [] { EndSpin(C(), {}); });
    }

    void ComeToRest(PopupEntity&) {
        constexpr float seconds = 1.5f;
        _wheel->StopAt(0, seconds);
        EndSound();
        // The animator leaves the spin only when the wheel has come to rest, not while it still
        // slows down.
        _next = engine::Stage::current().After(seconds, [this] { _mill->SetBool("Spin", false); });
    }

    void ShowResult(PopupEntity& popup) {
        // Never null here: EndSpin found this prize, and the popup's wheel isn't replaced before
        // OfferAnother.
        const SpinWheelPrize& prize = *FindShownPrize(popup, popup.spinWheelSpinResult().WinningId);
        const SpinWheelItemView& slice = SliceOf(popup, prize);
        FillPrize(popup, prize, slice);
        _next.End();
        // Turns the wheel back by the slice's own angle: a slice set at 90 needs a stop at -90.
        // The greatest prize is on the first slice.
        StartRoutine(Land(-slice.transform().localAngles().z));
    }

    // Plays the end of a won spin in step with the wheel. From the result to the freed flag it
    // takes 9 or 10 seconds, depending on the random wait.
    engine::Routine Land(float angle) {
        // Random(2) gives 0 or 1, so the wheel keeps turning for 3 or 4 seconds more.
        co_await engine::Seconds(3 + Random(2));
        _wheel->StopAt(angle, 4.25f);
        // This wait and the one of 2.4 add up to the 4.25 of StopAt, so the stop is heard just as
        // the wheel stands still. Change them together.
        co_await engine::Seconds(1.85);
        EndSound();
        Play("spinwheel_spin_loop_end");
        co_await engine::Seconds(2.4);
        Play("spinwheel_wheel_stop");
        co_await engine::Seconds(.75);
        Play("spinwheel_collect_swoosh");
        Play("spinwheel_collect_number_01");
        _mill->SetBool("Spin", false);
        _mill->SetBool("CollectPanel", true);
        co_await engine::Seconds(1);
        // Looked up anew, since the popup may have gone during the waits.
        if (PopupEntity* shown = GetPopupShowingEntity(C().popup(), EconomyPopup::SpinWheel))
            shown->isSpinWheelSpinInProgress(false);
    }

    // Fills the whole prize panel before the animator shows it, and notes in _won which coins
    // Collect will let fly.
    void FillPrize(const PopupEntity& popup, const SpinWheelPrize& prize, const SpinWheelItemView& slice) {
        const SpinWheelSpinResultComponent& result = popup.spinWheelSpinResult();
        const SpinWheelItemType kind = TypeOf(prize);
        for (const auto& part : _prizeSlice) part->sprite(slice.picture());
        // Of coins there is one picture for all.
        _prizePicture->Show(kind == SpinWheelItemType::Coins ? "" : prize.Url);
        _prizeText->text(kind == SpinWheelItemType::Coins     ? ToBalanceFormat(prize.Amount)
                         : kind == SpinWheelItemType::Package ? "Package"
                                                              : Format("x {0}", prize.Amount));
        // Each friend brings the same sum: 4 friends at 500 make 2000, written out as a product in
        // the text below.
        const std::int64_t ofDays = BonusOfDays(result), ofFriends = result.BonusPerFriend * result.TotalFriends;
        _days->SetActive(result.DaysInARow > 0);
        _daysTitle->text(Format("{0} {0:day|days} in a row", result.DaysInARow));
        _daysText->text(ToBalanceFormat(ofDays));
        _friends->SetActive(result.TotalFriends > 0);
        _friendsText->text(Format("{0}x{1}={2}", ToBalanceFormat(result.BonusPerFriend),
                                  ToBalanceFormat(result.TotalFriends), ToBalanceFormat(ofFriends)));
        _invitation->SetActive(result.TotalFriends == 0 && !popup.isPendingExtraSpinWheel() &&
                               IsEarnCoinsFeatureOn(C().gameInfo()));
        // The same view may go through several spins, so the coins of the last one must go first.
        // Only sums above zero add a source; a package without bonuses leaves the list empty.
        _won.clear();
        if (kind == SpinWheelItemType::Coins && prize.Amount > 0) _won.push_back(_prizeCoins);
        if (ofDays > 0) _won.push_back(_daysCoins);
        if (ofFriends > 0) _won.push_back(_friendsCoins);
    }

    /// The coins have the time to fly to the purse. A spin that was still due leads to no other.
    void Collect(PopupEntity& popup) {
        constexpr double flight = 2.6;
        Play("spinwheel_collect_btn");
        Play("spinwheel_collect_coins");
        for (const auto& coins : _won) coins->Spawn();
        // No coins will fly, so the hold on the wallet is given up right here.
        if (_won.empty()) ReleaseWallet(C().gameInfo(), WalletHolder::SpinWheel);
        // Whether it was the last spin is noted now, but the popup is looked up after the flight,
        // when it may be gone. ViewDisable ends this step, so the captured view is still in use
        // when it runs.
        _next = engine::Stage::current().After(flight, [this, isLast = popup.isPendingExtraSpinWheel()] {
            PopupEntity* shown = GetPopupShowingEntity(C().popup(), EconomyPopup::SpinWheel);
            if (isLast)
                ClosePopup(C().popup(), EconomyPopup::SpinWheel, *this);
            else if (shown)
                OfferAnother(*shown);
        });
    }

    /// If there is one to be had.
    void OfferAnother(PopupEntity& popup) {
        const auto known = C().gameInfo().GetGroup(GameInfoMatcher::SpinWheelConfig()).entities();
        // The config asked for after the spin is taken if it has come. Otherwise the popup goes on
        // with the one it has.
        if (known.size() > 0) popup.Put(known[0].spinWheelConfig());
        if (popup.spinWheelConfig().ExtraPrizes.empty())
            return void(ClosePopup(C().popup(), EconomyPopup::SpinWheel, *this));
        // These three lines make the popup ready for a new round. Spin refuses while a result is
        // there, and Collect refuses while its flag is up.
        popup.isUseExtraSpinWheel(true);
        popup.isSpinWheelCollectInProgress(false);
        popup.RemoveSpinWheelSpinResult();

        const SpinWheelConfig& wheel = popup.spinWheelConfig();
        std::string digits;
        // Only the digits go on the medal: "5x" gives "5".
        std::ranges::copy_if(wheel.ExtraMultiplier, std::back_inserter(digits), [](char c) { return isdigit(c); });
        _medal->text(digits);
        _offer->text(WithBoldMultipliers(wheel.ExtraSpinAgainText));
        _price->text(LocalizedPrice(C().social(), wheel.ExtraSpinAgainPrice));
        // The medal needs a number other than zero: "10" passes, while "0" and a text without
        // digits don't.
        _mill->SetBool("Multiplier", digits.find_first_not_of('0') != digits.npos);
        _mill->SetBool("CollectPanel", false);
        _mill->SetTrigger("Reshafle");
        Play("spinwheel_spin_again_swoosh");
        constexpr float shuffling = 1.5f;
        _wheel->Turn(-720);
        // Back to 0, the position from which ShowResult reckons its stops.
        _wheel->StopAt(0, shuffling);
        StartRoutine(Shuffle());
    }

    /// While it turns fast, nobody sees how the prizes change.
    engine::Routine Shuffle() {
        // The prizes change after 0.4 and the cue sounds after 1.0 seconds, both within the 1.5
        // that the wheel takes to stop.
        co_await engine::Seconds(.4);
        if (const PopupEntity* shown = GetPopupShowingEntity(C().popup(), EconomyPopup::SpinWheel)) ShowPrizes(*shown);
        co_await engine::Seconds(.6);
        Play("spinwheel_won_cue");
    }

    // Comes once the purchase has gone through. It only prepares the wheel: the player still taps
    // to spin, and that sends the request.
    void SpinAgain(PopupEntity& popup) {
        Play("spinwheel_spin_again_btn");
        _mill->SetTrigger("Buy");
        Begin(popup);
    }

    void Play(const char* sound) { C().dI().soundManager()->PlayOnce(sound, SoundGroup::SoundEffect); }
    // The field is emptied as the source is handed over, so a second call, such as from
    // ViewDisable after Land, doesn't release the same source again.
    void EndSound() { C().dI().soundManager()->ReleaseAudioSource(std::exchange(_sound, nullptr), true); }

    // Gives 0 to end - 1, so end must be above zero. The generator is seeded once and shared by
    // all views of this class.
    static int Random(int end) {
        static std::minstd_rand random{std::random_device()()};
        return static_cast<int>(random() % end);
    }

    engine::Ref<engine::Animator> _mill;
    engine::Ref<Turning> _wheel;
    engine::Ref<engine::SceneObject> _eightWheel, _sixteenWheel;
    // _slices is whichever of the two sets ShowPrizes chose last, and SliceOf relies on it.
    std::vector<engine::Ref<SpinWheelItemView>> _eight, _sixteen, _slices;
    engine::Ref<engine::Text> _spinText;

    /// On a dark edge of its own form: the sheet may have its colour.
    std::vector<engine::Ref<engine::Image>> _prizeSlice;
    engine::Ref<UrlImage> _prizePicture;
    engine::Ref<engine::SceneObject> _days, _friends, _invitation;
    engine::Ref<engine::Text> _prizeText, _daysTitle, _daysText, _friendsText;
    engine::Ref<ParticlesSpawner> _prizeCoins, _daysCoins, _friendsCoins;
    // Filled by FillPrize and read by Collect.
    std::vector<engine::Ref<ParticlesSpawner>> _won;

    engine::Ref<engine::Text> _medal, _offer, _price;

    engine::AudioSource* _sound = nullptr;
    // The one delayed step that is due: the time limit of a spin, the end of a failed one, or what
    // follows the flight of the coins.
    engine::Subscription _next;
};

// _slices, _won, _sound and _next are missing from the list because the code fills them itself.
const engine::ComponentClass SpinWheelPopupView::type =
    engine::Describe<SpinWheelPopupView>("SpinWheelPopupView",
                                         {{"mill", &SpinWheelPopupView::_mill},
                                          {"wheel", &SpinWheelPopupView::_wheel},
                                          {"eight", &SpinWheelPopupView::_eightWheel},
                                          {"eight-slices", &SpinWheelPopupView::_eight},
                                          {"sixteen", &SpinWheelPopupView::_sixteenWheel},
                                          {"sixteen-slices", &SpinWheelPopupView::_sixteen},
                                          {"spin-text", &SpinWheelPopupView::_spinText},
                                          {"prize-slice", &SpinWheelPopupView::_prizeSlice},
                                          {"prize-picture", &SpinWheelPopupView::_prizePicture},
                                          {"prize-text", &SpinWheelPopupView::_prizeText},
                                          {"prize-coins", &SpinWheelPopupView::_prizeCoins},
                                          {"days", &SpinWheelPopupView::_days},
                                          {"days-title", &SpinWheelPopupView::_daysTitle},
                                          {"days-text", &SpinWheelPopupView::_daysText},
                                          {"days-coins", &SpinWheelPopupView::_daysCoins},
                                          {"friends", &SpinWheelPopupView::_friends},
                                          {"friends-text", &SpinWheelPopupView::_friendsText},
                                          {"friends-coins", &SpinWheelPopupView::_friendsCoins},
                                          {"invitation", &SpinWheelPopupView::_invitation},
                                          {"medal", &SpinWheelPopupView::_medal},
                                          {"offer", &SpinWheelPopupView::_offer},
                                          {"price", &SpinWheelPopupView::_price}},
                                         {}, &PopupView::type);

// The flag goes up before the event is passed, so a second tap can't send a second spin. A result
// still there blocks it too, until OfferAnother removes it.
void Spin(Contexts&, PopupEntity& popup) {
    if (popup.isSpinWheelSpinInProgress() || popup.hasSpinWheelSpinResult()) return;
    popup.isSpinWheelSpinInProgress(true);
    PassSpinWheelEvent(popup, "SpinWheelEvent");
}

// Needs a result and works once for each: the flag stays up until OfferAnother takes it down.
void Collect(Contexts&, PopupEntity& popup) {
    if (popup.isSpinWheelCollectInProgress() || !popup.hasSpinWheelSpinResult()) return;
    popup.isSpinWheelCollectInProgress(true);
    PassSpinWheelEvent(popup, "CollectBonusEvent");
}

void BuySpin(Contexts& contexts, PopupEntity& popup) {
    if (IsPurchasing(contexts)) return;
    // Set before the purchase starts, as its success looks for this mark on the open popup.
    // Without it the paid spin is kept for a quiet lobby instead of starting here.
    popup.isSpinWheelWaitingForPurchase(true);
    Buy(contexts, PurchaseSpinWheel(contexts, popup.spinWheelConfig()), true);
}

const ViewInput input(ViewsLookup::SpinWheelPopupViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    using namespace ViewsLookup::SpinWheelPopupView;
    // The popup is looked up at each tap, and nothing happens if it isn't showing. The function
    // pointer is captured by value because this parameter is gone by the time of the tap.
    const auto onClick = [&](int element, void (*act)(Contexts&, PopupEntity&)) {
        on.OnClick(element, [&contexts, act] {
            if (PopupEntity* popup = GetPopupShowingEntity(contexts.popup(), EconomyPopup::SpinWheel))
                act(contexts, *popup);
        });
    };
    onClick(SpinButton, Spin);
    onClick(CollectButton, Collect);
    onClick(SpinAgainButton, BuySpin);
    on.OnClick(InviteButton, [&] { contexts.gameFlow().isOpenInviteFriendsPopup(true); });
    on.OnClick(CloseButton, [&] { CloseByButton(contexts.popup(), EconomyPopup::SpinWheel); });
});

}  // namespace
}  // namespace game
