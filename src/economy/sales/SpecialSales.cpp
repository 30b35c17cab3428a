/*
 * Turns a sale record from the backend into the component the game keeps, and opens its popup in
 * one of two ways. A timed sale goes straight from game info to the popup, with the picture loaded
 * beforehand. An event-driven one is moved from waiting to current and handed on as an action,
 * whose handler loads the picture and calls ShowSpecialSale. The two functions that return bool
 * say false when there was nothing they could show, so a caller can do something else.
 */
#include "economy/sales/SpecialSales.h"

#include "backend/records/UpdSpecialsale.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/GameInfo.h"
#include "contexts/GameResources.h"
#include "contexts/Popup.h"
#include "gameinfo/Purchases.h"
#include "popups/PopupRequests.h"
#include "util/DateTime.h"

namespace game {

// Copied field by field, so a new field has to be added here too or it keeps its default.
// CoinsImage becomes CoinsImageUrl on the way.
static SpecialSaleItem ToOffer(const specialsale::Item& item) {
    return {.Id = item.Id,
            .Type = item.Type,
            .Amount = item.Amount,
            .Discount = item.Discount,
            .CrossAmount = item.CrossAmount,
            .TemplateId = item.TemplateId,
            .Image = item.Image,
            .Title = item.Title,
            .IsMainOffer = item.IsMainOffer,
            .CoinsImageUrl = item.CoinsImage,
            .PriceCut = item.PriceCut,
            .Price = item.Price,
            .PackageItems = item.PackageItems,
            .ProductId = item.ProductId,
            .ItemGUID = item.ItemGUID,
            .ItemType = item.ItemType,
            .State = item.State};
}

// The end is the time left by the server's clock, added to this device's time. With ServerTime
// 5,000, ExpiresOn 8,600 and a device at 1,000, 3,600 seconds are left and the end is 4,600. The
// device's time is read at each call, so converting the same record again later gives a later end.
SpecialSaleComponent ToSpecialSale(const UpdSpecialsale& data) {
    SpecialSaleComponent sale{.Result = data.Result,
                              .Type = data.Type,
                              .Event = data.Event,
                              .CloseAfter = data.CloseAfter,
                              .Id = data.Id,
                              .Title = data.Title,
                              .ExpiresOn = ToUnixTimestamp(UtcNow()) + (data.ExpiresOn - data.ServerTime),
                              .Background = data.Background,
                              .ExpiresTitle = data.ExpiresTitle,
                              .BtnTitle = data.BtnTitle,
                              .Price = data.Price,
                              .ItemGuid = data.ItemGuid,
                              .ItemProductId = data.ItemProductId,
                              .Subtype = data.Subtype,
                              .BgLeftTopImage = data.BgLeftTopImage,
                              .BgLeftBottomImage = data.BgLeftBottomImage,
                              .BgRightTopImage = data.BgRightTopImage,
                              .BgRightBottomImage = data.BgRightBottomImage,
                              .BackgroundLogo = data.BackgroundLogo,
                              .BgBoxSmallPackImage = data.BGBoxSmallPackImage,
                              .BgBoxHugePackImage = data.BGBoxHugePackImage};
    for (const specialsale::Item& item : data.Items) sale.Items.push_back(ToOffer(item));
    return sale;
}

void ShowSpecialSale(Contexts& contexts, const SpecialSaleComponent& sale, const engine::SpritePtr& background) {
    // The alias depends on game info and not on the sale passed in, so game info has to be up to
    // date before the call.
    PopupEntity* popup = OpenPopup(contexts.popup(), GetSpecialSalePopupAlias(contexts.gameInfo()));
    if (!popup) return;
    popup->Put(sale);
    popup->ReplaceSpecialSaleBiData(sale.Id);
    if (background) popup->ReplaceSpecialSalePopupResources(background);
}

bool ShowTimedSpecialSale(Contexts& contexts) {
    GameInfoContext& gameInfo = contexts.gameInfo();
    GameResourcesContext& resources = contexts.gameResources();
    if (!gameInfo.hasSpecialSale()) return false;
    const bool hasPicture = resources.hasSpecialSalePopupResources();
    // An extended sale may open without the picture; for others it is a must.
    if (!hasPicture && !IsExtendedSpecialSale(gameInfo.specialSale())) return false;
    ShowSpecialSale(contexts, gameInfo.specialSale(),
                    hasPicture ? resources.specialSalePopupResources().Back : engine::SpritePtr());
    // True also when ShowSpecialSale got no popup to fill.
    return true;
}

bool ShowPendingSpecialSale(Contexts& contexts) {
    GameInfoContext& gameInfo = contexts.gameInfo();
    if (!gameInfo.hasPendingEventDrivenSpecialSale()) return false;
    // Holds the record while its component is removed; the same pointer then goes to game info and
    // to the action.
    const auto sale = gameInfo.pendingEventDrivenSpecialSale().Data;
    gameInfo.RemovePendingEventDrivenSpecialSale();
    gameInfo.ReplaceEventDrivenSpecialSale(sale);
    // Raised after the sale is made current, so that a handler that gives up finds that component
    // and can remove it.
    contexts.gameFlow().ReplaceOpenSpecialSaleAction(sale);
    return true;
}

}  // namespace game
