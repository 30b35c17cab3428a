"""What a player does in a browser."""

import unittest

from game import Game, Server

LAST_THROW = "position 23:1 12:-9"
IS_GONE = "The connection is gone. Looking for it..."


class EveningTest(unittest.TestCase):
    def begin(self, *commands, **screen):
        server = Server(*commands)
        self.addCleanup(server.folder.cleanup)
        self.addCleanup(server.stop)
        return server, self.arrive(server, **screen)

    def arrive(self, server, **screen):
        game = Game(server, **screen)
        self.addCleanup(game.close)
        game.tap("PlayAsGuest", "Accept")
        return game

    def enter_lobby(self, **screen):
        """Where nothing shows itself, and nobody else takes an invitation."""
        server, game = self.begin("guests off", "offers off", "switch tutorials off", "switch achievements off",
                                  **screen)
        game.tap("Accept", "5,000")
        return server, game

    def test_a_guest_wins_and_plays_on(self):
        _, game = self.begin(LAST_THROW)
        game.tap("Accept", "GetWelcomeBonus")
        game.wait(lambda: game.has_fetched("/locations/mossford"), "first board ahead of the match")
        game.tap("GetWelcomeBonus", "RollButton")
        game.tap("RollButton", "You won!")
        game.tap("PlayAgainButton", "<b>167</b> pips")

    def test_a_reload_leads_back(self):
        server, game = self.enter_lobby()
        game.reload()
        game.wait_for("5,000")
        game.tap("BuyCoins", "Buy")
        game.reload()
        game.wait_for("5,000")
        self.assertIsNone(game.find("Buy"))

        server.tell(LAST_THROW)
        game.tap("Play", "PlayButton")
        game.tap("PlayButton", "RollButton")
        game.reload()
        game.tap("RollButton", "You won!")
        game.reload()
        game.wait_for("5,100")

    def test_the_page_sells(self):
        _, game = self.enter_lobby()
        game.tap("BuyCoins", "Buy")
        game.tap("Buy", "Your purchase is in progress")
        game.element("dialog [value=yes]").click()
        game.wait_for("PURCHASE SUCCESSFUL")
        game.wait_for("40,000")

    def test_the_server_comes_back(self):
        server, game = self.enter_lobby()
        server.stop()
        game.wait_for(IS_GONE)
        server.start()
        game.wait(lambda: game.find(IS_GONE) is None, "connection")
        game.tap("Play", "PlayButton")
        game.tap("PlayButton", "<b>167</b> pips")

    def test_fingers_play_on_a_phone(self):
        server, game = self.enter_lobby(width=844, height=390, is_phone=True)
        server.tell(LAST_THROW)
        game.tap("Play", "PlayButton")
        game.tap("PlayButton", "RollButton")
        game.tap("RollButton", "You won!")
        game.tap("CloseButton", "PlayWithFriendButton")
        game.tap("PlayWithFriendButton", "Field")
        game.go_back("Field")
        game.tap("PlayWithFriendButton", "Field")
        game.type("Field", "2468", "2468")

    def test_friends_meet(self):
        server, host = self.enter_lobby()
        friend = self.arrive(server)
        friend.tap("Accept", "5,000")
        host.tap("PlayWithFriendButton", "PlayButton")
        host.tap("PlayButton", "InviteCode")
        host.wait(lambda: host.text_of("InviteCode").isdigit(), "code")
        friend.tap("PlayWithFriendButton", "Field")
        code = host.text_of("InviteCode")
        friend.type("Field", f"Come and play! My code: {code}", code)
        friend.tap("JoinButton", "Accept")
        friend.tap("Accept", "<b>167</b> pips")
        host.wait_for("<b>167</b> pips")
        friend.reload()
        friend.wait_for("<b>167</b> pips")


if __name__ == "__main__":
    unittest.main()
