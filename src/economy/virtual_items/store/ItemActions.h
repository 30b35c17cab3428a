#pragma once

/// What players do with the items of the store. Without an answer everything stays as it was, and they are told.
namespace game {

class Contexts;

/// Opens the store, or closes it.
void ToggleItemsStore(Contexts& contexts);

/// Who hasn't enough coins is shown what helps.
void BuyItem(Contexts& contexts, int id);
/// Shows it when it is put on in the store.
void UseItem(Contexts& contexts, int id, bool isShown);
void PutAwayItem(Contexts& contexts, int id);

}  // namespace game
