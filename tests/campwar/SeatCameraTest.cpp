// The camera over the hall: it never shows anything beyond the picture, and the point under a finger stays there.
#include <gtest/gtest.h>

#include <cmath>

#include "campwar/CampWarPlayer.h"
#include "engine/Stage.h"
#include "qel/gameplay/campwar/view/CampWarHallWidget.h"
#include "qel/gameplay/campwar/view/map/CampWarCamera.h"
#include "qel/gameplay/campwar/view/map/CampWarMapContext.h"

namespace qel {
namespace {

// Drives the hall and its camera on a screen of 1136 by 640, partly by direct calls and partly by
// touches that go through the stage as real ones do. A tap comes back through the hall's callback,
// which notes the place in touched; -1 means that there was none yet. The order of the members
// matters, because the screen hangs in the player's stage, the hall is built on both, and the
// camera belongs to the hall.
struct SeatCamera : ::testing::Test {
  /// How far the outermost corner of the screen lies from the middle of the picture, 1 being its edge.
  double distanceOfOutermostCorner() {
    double most = 0;
    for (const float x : {-568.0f, 568.0f})
      for (const float y : {-320.0f, 320.0f}) {
        // The picture is a diamond with its middle at (1573, 786.5), on whose edge both shares add
        // up to 1. With the eye in the middle and a scale of 1.7, a corner gives 568 / 1.7 / 1573
        // + 320 / 1.7 / 786.5, about 0.45. A diamond is convex, so if four corners lie inside, the
        // whole screen does.
        const Vec2 at = camera.eye() + Vec2{x, y} * (1 / camera.scale()) - Vec2{1573, 786.5f};
        most = std::max<double>(most, std::abs(at.x) / 1573 + std::abs(at.y) / 786.5);
      }
    return most;
  }
  void finger(int id, Touch::Phase phase, Vec2 at) {
    player.client().stage().touch({.id = id, .phase = phase, .at = at});
  }
  using Phase = Touch::Phase;

  int touched = -1;
  TestClient player{seatedPlayer()};
  Node& screen = player.client().stage().root().make<Node>().setAnchor({0, 0}).setSize({1136, 640});
  CampWarHallWidget hall{
      player.client(), screen, {.game = &player.client().world().get<CampWarGame>(), .touched = [this](int place) {
                                  touched = place;
                                }}};
  CampWarCamera& camera = hall.getCamera();
};

TEST_F(SeatCamera, NeverShowsAnythingBeyondThePicture) {
  camera.changeInnerScale(1.7f);
  // The four tips of the diamond, then two points outside it.
  for (const Vec2 eye :
       {Vec2{0, 786}, Vec2{3146, 786}, Vec2{1573, 0}, Vec2{1573, 1573}, Vec2{0, 0}, Vec2{3146, 1573}}) {
    camera.lookAtByPixel(eye);
    EXPECT_LE(distanceOfOutermostCorner(), 1.001) << eye.x << ", " << eye.y;
  }
  camera.lookAtByPixel({1500, 800});
  EXPECT_NEAR(camera.eye().x, 1500, 0.1) << "well inside it looks where it is told";
  // At 0.3 the screen would span about 3787 by 2133, more than the picture's 3146 by 1573.
  camera.changeInnerScale(0.3f);
  EXPECT_NEAR(camera.eye().x, 1573, 0.1) << "a screen that shows more than all keeps it in the middle";
  EXPECT_NEAR(camera.eye().y, 786.5, 0.1);
}

TEST_F(SeatCamera, MovesToASeatOnlyFromNear) {
  const CampWarMapContext context(player.client(), player.client().world().get<CampWarGame>());
  const int aisle = context.game.getHall().placeOf(3001);
  const Vec2 before = camera.eye(), seat = context.pixelOf(aisle);
  hall.lookAt(aisle);
  player.run(1);
  EXPECT_NEAR(camera.eye().x, before.x, 0.1) << "from far all can be seen";
  hall.setNear(true);
  player.run(1);
  hall.lookAt(aisle);
  player.run(1);
  EXPECT_NEAR(camera.eye().x, seat.x, 1);
  EXPECT_NEAR(camera.eye().y, seat.y, 1);
}

TEST_F(SeatCamera, ZoomingKeepsThePointUnderTheFinger) {
  camera.changeInnerScale(1);
  const Vec2 finger{700, 200};
  // The point of the picture under the finger. The finger is (132, -120) from the middle of the
  // screen; at a scale of 1.5 that is only (88, -80) in the picture, so the eye has to move by
  // (44, -40).
  const auto held = [&] { return camera.eye() + (finger - Vec2{568, 320}) * (1 / camera.scale()); };
  const Vec2 before = held();
  camera.changeInnerScaleByWorldPos(finger, 1.5f);
  EXPECT_NEAR(held().x, before.x, 0.5);
  EXPECT_NEAR(held().y, before.y, 0.5);
}

TEST_F(SeatCamera, FingersTapDragAndZoom) {
  const SeatHall& seats = player.client().world().get<CampWarGame>().getHall();
  finger(1, Phase::Began, {568, 320});
  finger(1, Phase::Ended, {568, 320});
  EXPECT_EQ(touched, seats.placeOf(3003)) << "the best seat is in the middle";
  finger(1, Phase::Began, {568, 320});
  finger(1, Phase::Moved, {668, 320});
  finger(1, Phase::Ended, {668, 320});
  EXPECT_NEAR(camera.eye().x, 1573, 0.1) << "from far there is nothing to drag";

  finger(1, Phase::Began, {500, 320});
  finger(2, Phase::Began, {600, 320});
  // The fingers were 100 apart and now are 160, hence the factor 1.6.
  finger(2, Phase::Moved, {660, 320});
  EXPECT_NEAR(camera.scale(), 0.85 * 1.6, 0.01);
  EXPECT_TRUE(hall.isNear()) << "near enough for faces";
  finger(2, Phase::Ended, {660, 320});
  const Vec2 before = camera.eye();
  // From 500 to 432 the finger moves 68 to the left, so at a scale of 1.36 the eye moves 50 to the
  // right.
  finger(1, Phase::Moved, {432, 320});
  EXPECT_NEAR(camera.eye().x - before.x, 68 / (0.85 * 1.6), 0.5) << "one finger drags on";
  finger(1, Phase::Ended, {432, 320});
  EXPECT_EQ(touched, seats.placeOf(3003)) << "none of this was a tap";
}

TEST_F(SeatCamera, TheMouseWheelAlsoZoomsOnAWiderScreen) {
  screen.setSize({1500, 640});
  const float before = camera.scale();
  // At 1400 the pointer is beyond the first width of 1136, so this works only if the hall follows
  // its screen's size.
  player.client().stage().wheel({1400, 300}, {0, 1});
  EXPECT_GT(camera.scale(), before);
}

/// The face of a hero on a balcony covers the seat behind him, but belongs to his own.
TEST_F(SeatCamera, ATapOnAHeadMeansTheSeatOfThatArmy) {
  auto& game = player.client().world().get<CampWarGame>();
  const int balcony = game.getHall().placeOf(2006);
  const Value sitter = Value::map({{"hero", "H002"}, {"hp", 1}});
  game.syncChanges(Value::map(
      {{"cells", Value::map({{"2006", Value::map({{"campId", "Group_2"}, {"armies", Value::list({sitter})}})}})}}));
  hall.refresh();
  const CampWarMapContext context(player.client(), game);
  const auto tapForehead = [&] {
    const Vec2 forehead = context.pixelOf(balcony) + Vec2{0, 42};
    const Vec2 at = Vec2{568, 320} + (forehead - camera.eye()) * camera.scale();
    finger(1, Phase::Began, at);
    finger(1, Phase::Ended, at);
  };
  tapForehead();
  EXPECT_NE(touched, balcony) << "from far there are no faces";
  hall.setNear(true);
  player.run(1);
  hall.lookAt(balcony);
  player.run(1);
  tapForehead();
  EXPECT_EQ(touched, balcony);
}

}  // namespace
}  // namespace qel
