/*
 * Hands over the prizes of a finished step one by one, driven by a single index in the challenge
 * context. Opening the popup copies the prizes and sets the index to 0, which shows the first.
 * Each tap raises the index; the view answers by sending off the prize before it and, after the
 * flight, shows the next or closes. Only the first tap goes to the server, and the index moves
 * once that has succeeded.
 */
#include "app/DataGroup.h"
#include "backend/requests/CollectChallengeRequest.h"
#include "challenge/ChallengeState.h"
#include "contexts/Challenge.h"
#include "contexts/GameInfo.h"
#include "contexts/Popup.h"
#include "contexts/Sound.h"
#include "diagnostics/TransformTracker.h"
#include "engine/animation/Animator.h"
#include "engine/animation/Tween.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Image.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/Text.h"
#include "gameinfo/WalletHolds.h"
#include "popups/Bubbles.h"
#include "popups/ChallengePopup.h"
#include "popups/Decide.h"
#include "popups/views/PopupView.h"
#include "resources/ISoundManager.h"
#include "resources/SoundsEnum.h"
#include "ui/input/HandleViewInputSystem.h"
#include "ui/particles/ParticlesSpawner.h"
#include "ui/widgets/UrlImage.h"
#include "util/Format.h"
#include "util/Numbers.h"
#include "views/ChallengeCollectPopupView.h"

namespace game {
namespace {

using Prize = challenge::BenchmarkPrizeSection;

/// The prizes of a step, one after the other, coins first. The server has paid them all before the first one leaves.
class ChallengeCollectPopupView final : public PopupView {
public:
    static const engine::ComponentClass type;
    PopupAlias GetPopupAlias() const override { return ChallengePopup::ChallengeCollect; }

    DataGroup<ChallengeEntity, CurrentIndexOfPrizeInBenchmarkComponent> Current{
        *this, &ChallengeCollectPopupView::UpdatedCurrent};

private:
    void PopupUpdated(const PopupRequestComponent& request, PopupEntity& popup) override {
        // Only a request to show starts over. Any other one leaves the list and the index as they
        // are.
        if (request.Show) TakePrizes();
        PopupView::PopupUpdated(request, popup);
    }

    /// Behind it the road stays as it is.
    void ViewEnable() override { C().challenge().isBlockBenchmarkUpdateInChallengeScreen(true); }
    void ViewDisable() override {
        C().challenge().isBlockBenchmarkUpdateInChallengeScreen(false);
        // Ends a pending change of prize, which would otherwise reach the view after it was
        // disabled and show a prize or close the popup.
        _next.End();
    }

    void TakePrizes() {
        const ChallengeEntity* step = FindBenchmark(C().challenge(), BenchmarkStatus::PendingPrizeClaim);
        // A copy, because the step may stop being pending once the first tap has paid it, while
        // the remaining prizes still have to be shown.
        _prizes = step ? step->benchmark().Prizes : std::vector<Prize>();
        // The list is never left empty after this, even without a pending step. UpdatedCurrent
        // ignores an empty list, so the popup would have nothing to show and no way to reach its
        // end.
        if (_prizes.empty()) _prizes.push_back({1, BenchmarkPrizeItemType::VirtualItem, "", ""});
        // The order of types is that of the enum's values. Being stable, the sort keeps prizes of
        // one type in the order they came in.
        std::ranges::stable_sort(_prizes, {}, &Prize::PrizeType);
        // Comes last, since the change of index makes UpdatedCurrent read the finished list.
        C().challenge().ReplaceCurrentIndexOfPrizeInBenchmark(0);
    }

    void UpdatedCurrent() {
        const int index = Current->Index;
        // Valid indexes run from 0 to count() inclusive. With 3 prizes, 1 and 2 send one off and
        // bring the next, and 3 sends off the last and closes. A 4 would read beyond the end
        // below. The list is still empty if the index changes before any prizes were taken.
        if (_prizes.empty() || index > count()) return;
        if (index == 0) return ShowPrize(_prizes[0]);
        // Longer than the flight of 1 in PutIntoBag, so the item has landed before the next prize
        // appears.
        constexpr double flight = 1.2;
        LetGo(_prizes[index - 1]);
        // The index is captured by value, so the callback goes on from the prize it was started
        // for.
        _next = engine::Stage::current().After(flight, [this, index] {
            if (index < count())
                ShowPrize(_prizes[index]);
            else
                ClosePopup(C().popup(), ChallengePopup::ChallengeCollect, *this, true);
        });
    }

    int count() const { return static_cast<int>(_prizes.size()); }

    void ShowPrize(const Prize& prize) {
        const bool areCoins = prize.PrizeType == BenchmarkPrizeItemType::Coins;
        const std::string title = prize.PrizeTitle.empty() ? "Empty prize title" : prize.PrizeTitle;
        // Of coins there is one picture for all.
        _prizeImage->standIn(engine::Sprite::Find(areCoins ? "coins/5" : "gifts/present"));
        _prizeImage->Show(areCoins ? "" : prize.PrizeUrl);
        // Coins show their amount in place of a title, so the separate amount is hidden for them.
        _prizesTitleText->text(areCoins ? ToBalanceFormat(prize.PrizeAmount) : title);
        _prizesAmountParent->SetActive(!areCoins);
        _prizesAmountText->text(std::to_string(prize.PrizeAmount));
        _several->SetActive(count() > 1);
        // The position is worked out from the address: the second of three gives 1 + 1, hence
        // "2/3". So prize has to be a reference into _prizes; a copy would give a meaningless
        // number.
        _prizesQuantityText->text(Format("{0}/{1}", &prize - _prizes.data() + 1, count()));
        _prizeAnimator->SetBool("Show", true);
        _button->interactable(true);
    }

    void LetGo(const Prize& prize) {
        const bool areCoins = prize.PrizeType == BenchmarkPrizeItemType::Coins;
        _prizeAnimator->SetBool("Show", false);
        // Off until ShowPrize turns it on again, so that a tap during the flight can't skip a
        // prize.
        _button->interactable(false);
        if (!areCoins) return PutIntoBag();
        C().sound().CreateEntity().AddPlaySound(GameSoundKey::GeneralCollect);
        HoldWallet(C().gameInfo(), WalletHolder::Challenge);
        _particlesSpawner->Spawn();
    }

    void PutIntoBag() {
        C().dI().soundManager()->PlayOnce(SoundsEnum::CollectItem, SoundGroup::SoundEffect);
        const engine::SceneObject* bag = _bag->TrackedObject();
        // With no bag to be seen the item doesn't fly. The sound has played by then, and the next
        // prize still comes after the usual delay.
        if (!bag || !bag->activeInHierarchy()) return;
        constexpr float flight = 1, shrinking = .25f, endScale = .2f;
        // Has to come before the bag's position is read below as the end of the flight.
        _bag->RecalculatePosition();
        ShowBubble(C().popup(), BubbleAlias::VirtualItem);
        _item->sprite(_prizeImage->object().GetComponent<engine::Image>()->sprite());
        _item->object().SetActive(true);
        const engine::Vector3 start = _item->transform().position(), way = _bag->transform().position() - start;
        // In a curve, and smaller only when it is almost there.
        const auto move = [this, start, way](float share) {
            // Full size until a quarter of the flight is left. At share 0.5 the inner value is -1,
            // cut to 0, and the scale stays 1; at 0.9 it is 0.6 and the scale 0.52; at 1 the scale
            // is 0.2.
            const float scale = engine::Lerp(1.f, endScale, std::max(0.f, 1 - (1 - share) * flight / shrinking));
            // OutBack runs past its goal and comes back, while height and depth move evenly. That
            // difference bends the path, and all three still meet at the bag.
            const float aside = engine::Eased(engine::Ease::OutBack, share);
            _item->transform().position(start + engine::Vector3{way.x * aside, way.y * share, way.z * share});
            _item->transform().localScale({scale, scale, 1});
        };
        // Hidden first and then put back with move(0), to its first place and full size. The same
        // object flies for the next gift, which would otherwise set out from the bag at a fifth of
        // its size.
        engine::StartTween(_item->object(), {{flight, move}}, [this, move] {
            _item->object().SetActive(false);
            move(0);
            CloseBubble(C().popup(), BubbleAlias::VirtualItem);
        });
    }

    std::vector<Prize> _prizes;
    engine::Ref<engine::Animator> _prizeAnimator;
    engine::Ref<UrlImage> _prizeImage;
    engine::Ref<engine::Text> _prizesTitleText, _prizesAmountText, _prizesQuantityText;
    engine::Ref<engine::SceneObject> _prizesAmountParent, _several;
    engine::Ref<engine::Selectable> _button;
    engine::Ref<ParticlesSpawner> _particlesSpawner;
    engine::Ref<engine::Image> _item;
    engine::Ref<TransformTracker> _bag;
    engine::Subscription _next;
};

const engine::ComponentClass ChallengeCollectPopupView::type =
    engine::Describe<ChallengeCollectPopupView>("ChallengeCollectPopupView",
                                                {{"prize", &ChallengeCollectPopupView::_prizeAnimator},
                                                 {"picture", &ChallengeCollectPopupView::_prizeImage},
                                                 {"title", &ChallengeCollectPopupView::_prizesTitleText},
                                                 {"amount", &ChallengeCollectPopupView::_prizesAmountText},
                                                 {"amount-parent", &ChallengeCollectPopupView::_prizesAmountParent},
                                                 {"quantity", &ChallengeCollectPopupView::_prizesQuantityText},
                                                 {"several", &ChallengeCollectPopupView::_several},
                                                 {"button", &ChallengeCollectPopupView::_button},
                                                 {"coins", &ChallengeCollectPopupView::_particlesSpawner},
                                                 {"item", &ChallengeCollectPopupView::_item},
                                                 {"bag", &ChallengeCollectPopupView::_bag}},
                                                {}, &PopupView::type);

/// The first tap has the server pay everything.
void Collect(Contexts& contexts) {
    ChallengeContext& challenge = contexts.challenge();
    const int index = challenge.currentIndexOfPrizeInBenchmark().Index;
    // Sets a fixed number instead of raising whatever is current, so an answer that comes late
    // still means the prize that was tapped.
    const auto letGo = [&challenge, index] { challenge.ReplaceCurrentIndexOfPrizeInBenchmark(index + 1); };
    // Past 0 the server has already paid, so the rest is only shown.
    if (index > 0) return letGo();
    // Only success sends the first prize off. The other two callbacks leave the index alone: one
    // asks for the challenge anew, the other closes the popup.
    Decide(
        contexts, CollectChallengeRequest(), [letGo](const auto&) { letGo(); },
        [&challenge] { challenge.isPerformChallengeRequest(true); },
        [&contexts] { ClosePopup(contexts.popup(), ChallengePopup::ChallengeCollect); });
}

const ViewInput input(ViewsLookup::ChallengeCollectPopupViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::ChallengeCollectPopupView::CollectButton, [&] { Collect(contexts); });
});

}  // namespace
}  // namespace game
