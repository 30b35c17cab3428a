/*
 * Checks where checkers may lie, and that the board on the screen agrees with the board of the
 * match. The geometry is tested by itself, for stacks of different heights in the places of the
 * board. The other tests play a match through MatchTests while the fixture's own features turn
 * touches into moves and moves into pictures. Shown then reads the pictures back into a Board,
 * which is compared with GetBoard. Since checkers take time to move, frames have to run before
 * such a comparison.
 */
#include <cmath>

#include "app/EngineServices.h"
#include "app/Features.h"
#include "contexts/DI.h"
#include "contexts/Input.h"
#include "engine/render/Sprite.h"
#include "engine/scene/View.h"
#include "engine/scene/ViewNode.h"
#include "engine/text/TextLayout.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "match/Match.h"
#include "match_views/BoardGeometry.h"
#include "popups/MatchPopup.h"
#include "popups/PopupRequests.h"
#include "resources/Sounds.h"
#include "ui/tween/TweenFeature.h"
#include "views/DicesSelectPopupView.h"
#include "views/PointView.h"

namespace game {

FeatureRules InputFeature, TweenFeature, ViewFeature;

using engine::Rectangle, engine::Vector2;

// The loop takes in both bars and the points, whose indexes lie between them. The two trays are
// outside that range and are added by hand.
static std::vector<int> Places() {
    std::vector<int> places{Board::AllyOutIndex, Board::EnemyOutIndex};
    for (int i = Board::AllyBarIndex; i <= Board::EnemyBarIndex; ++i) places.push_back(i);
    return places;
}

TEST(BoardGeometryTests, EveryStackStaysInItsPlaceAndCanBeCounted) {
    // Distances from the middle line, where y is 0. A stack on the bar has to lie between 37 and
    // 300 - 37 = 263, and the others at least 65 away.
    constexpr float DiceReach = 65, CubeReach = 37, Cube = 300;
    for (const int place : Places())
        for (int count = 1; count <= Board::TotalCheckers; ++count) {
            SCOPED_TRACE(Format("{0} checkers at {1}", count, place));
            const Rectangle area = BoardGeometry::AreaOf(place);
            // Checkers in a tray take less room along the stack, so they are measured with 12
            // instead of half a checker.
            const float radius = BoardGeometry::IsTray(place) ? 12 : BoardGeometry::CheckerSize / 2;
            // Far from the board, so the first checker of a stack passes the comparison with a
            // neighbour it doesn't have.
            float last = 1e6;
            for (int height = 0; height < count; ++height) {
                const Vector2 at = BoardGeometry::PlaceOf(place, height, count);
                const float out = std::abs(at.y);
                EXPECT_TRUE(area.x <= at.x - radius && at.x + radius <= area.right());
                EXPECT_LE(area.y - .1f, at.y - radius);
                EXPECT_LE(at.y + radius, area.top() + .1f);
                // Neighbours have to be at least 9 apart even in the highest stack, or they could
                // not be told from each other.
                EXPECT_GE(std::abs(out - last), 9);
                last = out;
                if (BoardGeometry::IsBar(place))
                    EXPECT_TRUE(out - radius >= CubeReach && out + radius <= Cube - CubeReach);
                else
                    EXPECT_GE(out - radius, DiceReach);
            }
        }
}

/// The board of a match under the player's finger.
class BoardTests : public MatchTests {
protected:
    // Reports no button and no movement, so the touches in these tests come from the events that
    // Touch creates.
    struct Finger final : IInputService {
        bool isLeftMouseButtonDown() const override { return false; }
        bool isLeftMouseButtonUp() const override { return false; }
        bool isMouseScrolling() const override { return false; }
        Vector2 mousePosition() const override { return {}; }
    };

    static void SetUpTestSuite() {
        engine::Sprite::AddFolder("assets/art");
        engine::UseFonts("assets/fonts");
    }

    BoardTests() {
        contexts.dI().ReplaceSoundManagerHolder(&sounds);
        contexts.dI().ReplaceInputHolder(&finger);
        // The three pictures of a side are the same one, because Shown tells the sides apart by
        // comparing sprites.
        for (const auto side : {GameplayPlayerType::Player, GameplayPlayerType::Opponent})
            contexts.gameResources().CreateEntity().AddCheckersResources(side, {}, Checker(side), Checker(side),
                                                                         Checker(side));
        engine::ReadAssetTextsFrom([folder = engine::AssetTextsOfFolder("assets")](const std::string& path) {
            return path == "views/board.xml" ? "<View><Use widget=\"match/board\"/></View>" : folder(path);
        });
        checkers = engine::LoadView("board").Find("Checkers");
        hand.Add(InputFeature, contexts);
        hand.Add(TweenFeature, contexts);
        hand.Add(ViewFeature, contexts);
        hand.Initialize();
    }
    ~BoardTests() override { engine::ReadAssetTextsFrom(engine::AssetTextsOfFolder("assets")); }

    static engine::SpritePtr Checker(GameplayPlayerType side) {
        return engine::Sprite::Find(side == GameplayPlayerType::Player ? "checkers/inn-white" : "checkers/inn-black");
    }

    // The hand acts before the match takes its step, and its cleanup waits until both are done.
    void Run(int frames) {
        while (frames-- > 0) {
            hand.Execute();
            Step(1);
            hand.Cleanup();
        }
    }

    // The point travels as text in the event. One frame follows, so that an event is handled
    // before the next one is made.
    void Touch(InputEventType event, int point) {
        contexts.input().CreateEntity().AddInputEvent(ViewsLookup::PointViewName, std::to_string(point),
                                                      ViewsLookup::PointView::Point, event, nullptr);
        Run(1);
    }
    // Drop goes to the target and comes before EndDrag, which still belongs to the point where the
    // drag began. The ten frames let the checker arrive or return.
    void Drag(int from, int to) {
        Touch(InputEventType::InitializePotentialDrag, from);
        Touch(InputEventType::BeginDrag, from);
        Touch(InputEventType::Drag, from);
        Touch(InputEventType::Drop, to);
        Touch(InputEventType::EndDrag, from);
        Run(10);
    }

    /// What lies where on the screen.
    Board Shown() {
        Board board;
        for (engine::SceneObject* checker : checkers->children()) {
            // Hidden checkers, and children without a body, are not on the board for the player.
            if (!checker->activeSelf() || !checker->Find("Body")) continue;
            const bool isPlayers =
                checker->Find("Body")->GetComponent<engine::Image>()->sprite() == Checker(GameplayPlayerType::Player);
            // The position alone decides. A checker outside these areas is missing from the
            // result, and one inside two areas counts twice, so both mistakes make the comparison
            // fail.
            for (const int place : Places())
                if (BoardGeometry::AreaOf(place).Contains(checker->transform().localPosition().xy()))
                    board[place] += isPlayers ? 1 : -1;
        }
        return board;
    }

    SoundsHeard sounds;
    Finger finger;
    ecs::Feature hand;
    engine::SceneObject* checkers;
};

TEST_F(BoardTests, ADraggedCheckerStaysWhereItMayAndComesBackFromElsewhere) {
    Start();
    Roll(3, 1);
    Run(20);
    const Board before = GetBoard(gameplay);
    ASSERT_EQ(Shown(), before);

    // The dice take a checker from 16 to 17, 19 or 20. Point 21 is five away, so neither the match
    // nor the picture may change.
    Drag(16, 21);
    EXPECT_EQ(GetBoard(gameplay), before);
    EXPECT_EQ(Shown(), before);

    // Three away, which is the first die. One of the three checkers on 16 leaves.
    Drag(16, 19);
    EXPECT_EQ(At(16), 2);
    EXPECT_EQ(At(19), 1);
    EXPECT_EQ(Shown(), GetBoard(gameplay));
}

TEST_F(BoardTests, TheHandIsFollowedWhileCheckersPlayByThemselves) {
    Start();
    Roll(3, 1);
    Run(20);
    Touch(InputEventType::PointerEnter, 16);
    // Auto-play starts between entering and leaving the point. The exit must still be heard, or
    // the hover would outlive the turn.
    gameplay.isAutoPlaying(true);
    Touch(InputEventType::PointerExit, 16);
    EXPECT_FALSE(gameplay.pointHover().IsHover) << "or only that checker is lit in the next turn";
}

TEST_F(BoardTests, AHeldCheckerAsksForItsDie) {
    Start();
    Roll(3, 1);
    Run(20);
    // The finger goes down but no drag begins. Holding it for eight frames is what brings up the
    // choice of dice.
    Touch(InputEventType::InitializePotentialDrag, 16);
    Run(8);
    PopupEntity* popup = GetPopupEntity(contexts.popup(), MatchPopup::DiceSelect);
    ASSERT_TRUE(popup && popup->popupRequest().Show);
    // The test marks the popup as showing by itself before it presses a button in it.
    popup->isPopupShowing(true);
    contexts.input().CreateEntity().AddInputEvent(ViewsLookup::DicesSelectPopupViewName, "",
                                                  ViewsLookup::DicesSelectPopupView::SecondDice,
                                                  InputEventType::PointerClick, nullptr);
    Run(10);
    // The second die is 1, so the checker goes from 16 to 17 and not to 19.
    EXPECT_EQ(At(17), 1);
    EXPECT_EQ(Shown(), GetBoard(gameplay));
}

TEST_F(BoardTests, AMoveThatGotLostOnTheWayIsShownAllTheSame) {
    Start(CheckerColor::Black);
    RollOfOpponent(6, 5);
    Run(20);
    Board board = GetBoard(gameplay);
    // Four places change at once, among them a bar and a tray, so checkers have to turn up where
    // no single move would have brought them.
    board[0] = 1;
    board[Board::AllyBarIndex] = 1;
    board[5] = -3;
    board[Board::EnemyOutIndex] = -2;
    // The list of moves is empty and the board is all that arrives. The picture has to follow the
    // board and can't rely on a move to animate.
    MoveOfOpponent({}, board);
    Run(30);
    EXPECT_EQ(GetBoard(gameplay), board);
    EXPECT_EQ(Shown(), board);
}

TEST_F(BoardTests, WhoeverIsHitGoesToTheBarAlthoughTheHitterMovesOnAtOnce) {
    std::vector<int> points(24);
    points[0] = 2;
    points[3] = -1;
    Start(CheckerColor::White, points);
    Roll(3, 2);
    Run(20);
    // The 3 takes a checker from 0 to 3, where it hits. One frame later the 2 takes it on to 5, so
    // the hit checker has to find its way to the bar while the next move is already under way.
    Try(0);
    Run(1);
    Try(3);
    Run(20);
    EXPECT_EQ(At(5), 1);
    EXPECT_EQ(At(Board::EnemyBarIndex), -1);
    EXPECT_EQ(Shown(), GetBoard(gameplay));
}

TEST_F(BoardTests, AMatchThatIsTakenUpAgainKeepsItsCheckers) {
    Start();
    Run(20);
    std::vector<int> points = Opening;
    // One checker stands on 9 instead of 11. The second start comes on top of a board already
    // shown, and no checker of the first may be left over.
    --points[11];
    ++points[9];
    Start(CheckerColor::White, points);
    Run(20);
    EXPECT_EQ(At(9), 1);
    EXPECT_EQ(Shown(), GetBoard(gameplay));
}

TEST_F(BoardTests, TheNextMatchBeginsWithAnEmptyBoard) {
    engine::SceneObject& table = *checkers->parent();
    const auto* borneOff = table.Find("BorneOff/Opponent")->GetComponent<engine::Text>();
    // Counts the points whose mark can be seen, so a mark that is active but has faded to nothing
    // is left out.
    const auto marks = [&table] {
        return std::ranges::count_if(table.Find("Points")->children(), [](const engine::SceneObject* point) {
            const engine::SceneObject* mark = point->Find("Moved");
            return mark->activeSelf() && mark->GetComponent<engine::Image>()->alpha() > 0;
        });
    };
    Start();
    Roll(3, 1);
    Run(20);
    Try(16);
    Board board = GetBoard(gameplay);
    // Checkers of the opponent are negative on the board, but the label shows 15 without the sign.
    board[Board::EnemyOutIndex] = -15;
    SetBoard(gameplay, board);
    Run(20);
    EXPECT_EQ(borneOff->text(), "15");
    EXPECT_EQ(marks(), 1);

    table.SetActive(false);
    // The match ends while the table is hidden. The marks have to be gone as soon as it shows
    // again, before a frame has run, and the label and checkers one frame later.
    for (GameplayEntity& entity : gameplay.entities()) entity.Destroy();
    table.SetActive(true);
    EXPECT_EQ(marks(), 0);
    Run(1);
    EXPECT_EQ(borneOff->text(), "");
    EXPECT_EQ(Shown(), Board());
}

}  // namespace game
