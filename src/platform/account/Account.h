#pragma once

/// What players can do about their account from the settings. Each asks twice before anything happens.
namespace game {

class Contexts;

/// The account of the other service that the player has signed in with stays as it is, and the game begins anew.
void RevokeAccess(Contexts& contexts);
/// Leads to the server's page for it.
void DeleteAccount(Contexts& contexts);

/// Whether there is anything to revoke, or a page to go to.
bool CanRevokeAccess(Contexts& contexts);
bool CanDeleteAccount(Contexts& contexts);

}  // namespace game
