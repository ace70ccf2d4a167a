/*
 * Drives a stage by hand, frame by frame, and checks the tree of nodes, their actions, the
 * scheduler and the way touches find their node. Time passes only through step(), so the tests
 * don't depend on a real clock. box() and taker() build nodes from a rectangle; a Taker also
 * writes down the touches it gets, and the touch tests compare these letters. The later touch
 * tests combine protect(), costly nodes and the time between taps to settle which taps a newly
 * shown node may hear.
 */
#include "engine/Stage.h"

#include <gtest/gtest.h>

#include "engine/Action.h"
#include "engine/Arrange.h"

namespace qel {
namespace {

constexpr float kFrame = 1 / 30.0f;

void run(Stage& stage, float seconds) {
  // Half a frame of tolerance keeps rounding errors in the sum from adding or losing a step: 0.5
  // seconds are 15 frames.
  for (float done = 0; done + kFrame / 2 < seconds; done += kFrame) stage.step(kFrame);
}

Node& box(Node& parent, std::string_view name, Rect area) {
  Node& node = parent.make<Node>();
  // With the anchor in the lower left corner, the position is that corner, so the rectangle equals
  // the bounds of the node.
  node.setName(name).setAnchor({0, 0}).setPosition(area.x, area.y).setSize(area.size());
  return node;
}

TEST(Node, FindsChildrenByPath) {
  Node root;
  Node& main = box(root, "main", {});
  Node& panel = box(main, "panel", {});
  Node& ok = box(panel, "ok", {});
  box(main, "empty", {});
  EXPECT_EQ(root.find("main.panel.ok"), &ok);
  EXPECT_EQ(root.find("panel.ok"), &ok) << "the first step may lie deeper";
  EXPECT_EQ(root.find("main.ok"), nullptr) << "the later ones may not";
  // The root alone gets an origin. The error raised at the panel has to find it further up the
  // tree.
  root.setOrigin("BagView.json");
  try {
    panel.child("cancel");
    // Reached if nothing was thrown; without it, the test would pass silently.
    FAIL();
  } catch (const std::exception& error) {
    EXPECT_STREQ(error.what(), "No node \"cancel\" below \"panel\" in BagView.json");
  }
}

TEST(Node, KeepsChildrenInOrderOfZ) {
  Node root;
  std::string order;
  for (const auto& [name, z] : {std::pair{"c", 5}, {"a", -1}, {"d", 5}, {"b", 0}})
    root.add(std::make_unique<Node>(), z).setName(name);
  const auto names = [&] {
    std::string all;
    for (const auto& child : root.children()) all += child->name();
    return all;
  };
  // Equal values of z keep the order in which the nodes were added, so c stays before d.
  EXPECT_EQ(names(), "abcd");
  root.find("a")->setZ(5);
  // A node that gets a new z goes behind those that already have it: a follows c and d.
  EXPECT_EQ(names(), "bcda");
}

TEST(Node, ConvertsBetweenSpaces) {
  Node root;
  Node& panel = box(root, "panel", {100, 50, 200, 100});
  // The anchor moves to the middle, so (100, 50) is now the centre of the panel.
  panel.setAnchor({0.5f, 0.5f}).setRotation(90).setScale({2, 1});
  Node& inner = box(panel, "inner", {10, 20, 5, 5});
  // After turning the node clockwise, the middle of its right edge points down.
  const Vec2 corner = panel.toWorld({200, 50});
  EXPECT_NEAR(corner.x, 100, 1e-3);
  EXPECT_NEAR(corner.y, 50 - 200, 1e-3);
  const Vec2 back = inner.fromWorld(inner.toWorld({3, 4}));
  EXPECT_NEAR(back.x, 3, 1e-3);
  EXPECT_NEAR(back.y, 4, 1e-3);

  Node& flipped = box(root, "flipped", {10, 0, 30, 10});
  flipped.setFlippedX(true);
  // Mirrored inside its own rectangle, x = 5 is counted from the right edge: 10 + 30 - 5 = 35.
  EXPECT_EQ(flipped.toWorld({5, 0}).x, 35);
  EXPECT_EQ(flipped.bounds(), (Rect{10, 0, 30, 10}));
}

TEST(Node, CoversAndFitsAreas) {
  Node root;
  Node& picture = box(root, "picture", {0, 0, 100, 50});
  // Covering takes the larger of the factors 300 / 100 = 3 and 300 / 50 = 6. What is too much
  // sticks out on the right, because the picture is aligned to the left.
  EXPECT_EQ(coverRegion(picture, {0, 0, 300, 300}, {0, 0}).bounds(), (Rect{0, 0, 600, 300}));
  // Fitting takes the smaller factor, 3. The height of 150 leaves 150 free, half of it below.
  EXPECT_EQ(fitRegion(picture, {0, 0, 300, 300}).bounds(), (Rect{0, 75, 300, 150}));
  EXPECT_EQ(stretch(picture, {10, 20, 50, 100}).bounds(), (Rect{10, 20, 50, 100}));
}

TEST(Node, MayBeRemovedInItsOwnCallbacks) {
  Stage stage;
  struct CountsItsEnd : Node {
    explicit CountsItsEnd(int& freed) : count(freed) {}
    ~CountsItsEnd() override { ++count; }
    int& count;
  };
  int freed = 0, exits = 0, late = 0;
  CountsItsEnd& node = stage.root().make<CountsItsEnd>(freed);
  Node& child = node.make<Node>();
  node.atExit([&] { ++exits; });
  // The child keeps the connection, so the timer lasts no longer than the child is in use.
  child.keep(stage.scheduler().every(0, [&](float) { ++late; }));
  node.run(sequence({call([&] {
                       node.remove();
                       // The node's own action is still running here. Freeing the node now would
                       // destroy the callback under its own feet, so that has to wait until the
                       // callback is over.
                       EXPECT_EQ(freed, 0);
                     }),
                     call([&] { node.setName("still here"); })}));
  stage.step(kFrame);
  EXPECT_EQ(freed, 1);
  EXPECT_EQ(exits, 1);
  EXPECT_EQ(late, 1);
  stage.step(kFrame);
  EXPECT_EQ(late, 1) << "a removed node's children are silent too";
}

TEST(Node, MovesToAnotherParentWithoutLeaving) {
  Stage stage;
  Node& a = stage.root().make<Node>();
  Node& b = stage.root().make<Node>();
  Node& moved = a.make<Node>();
  int exits = 0;
  moved.atExit([&] { ++exits; });
  moved.moveTo(b, 3);
  EXPECT_EQ(moved.parent(), &b);
  EXPECT_EQ(exits, 0);
  // `moved` lies inside b by now. Putting b below it would make a ring without a root, so this is
  // refused and the tree stays as it is.
  EXPECT_THROW(b.moveTo(moved), std::logic_error);
  moved.remove();
  EXPECT_EQ(exits, 1);
}

TEST(Node, ClonesItsTree) {
  Node original;
  Node& row = box(original, "row", {1, 2, 3, 4});
  row.setOpacity(100).setGray(true);
  row.setCustomProperty("title");
  // The whole tree is copied, with the look and the custom property of the child.
  const auto copy = original.clone();
  Node& copied = copy->child("row");
  EXPECT_EQ(copied.bounds(), (Rect{1, 2, 3, 4}));
  EXPECT_EQ(copied.opacity(), 100);
  EXPECT_TRUE(copied.gray());
  EXPECT_EQ(copied.customProperty(), "title");
}

TEST(Actions, RunInOrderAndKeepTime) {
  Stage stage;
  Node& node = stage.root().make<Node>();
  int calls = 0;
  // The curve goes beyond the target on its way but ends exactly on it. The call is due after 0.5
  // + 0.5 = 1 second, and the last move takes no time, so it belongs to the same frame.
  node.run(
      sequence({moveBy(0.5f, {100, 0}).eased(Ease::outBack), delay(0.5f), call([&] { ++calls; }), moveTo(0, {7, 7})}));
  // This runs beside the sequence: three turns of 10 degrees are over after 0.3 seconds.
  node.run(repeat(rotateBy(0.1f, 10), 3).tagWith(5));
  run(stage, 0.5f);
  EXPECT_NEAR(node.position().x, 100, 1e-3);
  EXPECT_NEAR(node.rotation(), 30, 1e-3);
  run(stage, 0.4f);
  EXPECT_EQ(calls, 0);
  run(stage, 0.1f);
  EXPECT_EQ(calls, 1);
  EXPECT_EQ(node.position(), (Vec2{7, 7}));
  EXPECT_FALSE(node.hasActions());
}

TEST(Actions, CanBePausedStoppedByTagAndStoppedFromWithin) {
  Stage stage;
  Node& panel = stage.root().make<Node>();
  Node& node = panel.make<Node>();
  int ticks = 0;
  // The call takes no time, yet the loop makes one round per frame instead of spinning forever
  // within one. In the third round the action stops itself while it is running.
  node.run(repeatForever(call([&] {
             if (++ticks == 3) node.stopActions();
           })).tagWith(1));
  stage.step(kFrame);
  // Pausing the parent is enough to halt the actions of its child.
  panel.setPaused(true);
  run(stage, 1);
  EXPECT_EQ(ticks, 1);
  panel.setPaused(false);
  run(stage, 1);
  EXPECT_EQ(ticks, 3);
  node.run(moveBy(1, {100, 0}).tagWith(2));
  node.run(moveBy(1, {0, 100}).tagWith(3));
  run(stage, 0.5f);
  node.stopActionsByTag(2);
  run(stage, 0.5f);
  // The sideways move was stopped halfway, while the one with the other tag went on to its end.
  EXPECT_NEAR(node.position().x, 50, 1);
  EXPECT_NEAR(node.position().y, 100, 1e-3);
}

TEST(Actions, LeaveTheNodeAsTheyFoundIt) {
  Stage stage;
  Node& node = stage.root().make<Node>();
  node.setPosition(10, 20).setOpacity(200);
  // Four effects run at the same time. Each has to put back what it changed without keeping a
  // value that another one had set for the moment.
  node.run(rock(6, 3));
  node.run(swell());
  node.run(pulse(0.5f));
  node.run(blink(0.5f, 2));
  run(stage, 1.1f);
  EXPECT_NEAR(node.position().x, 10, 1e-4);
  EXPECT_EQ(node.scale(), (Vec2{1, 1}));
  EXPECT_EQ(node.opacity(), 200);
  EXPECT_TRUE(node.visible());
}

TEST(Scheduler, PassesTheTimeSinceTheLastCall) {
  Scheduler scheduler;
  std::vector<float> waits;
  Connection every = scheduler.every(0.1f, [&](float seconds) { waits.push_back(seconds); });
  int once = 0;
  Connection after = scheduler.after(0.05f, [&] { ++once; });
  for (int i = 0; i < 7; ++i) scheduler.step(0.04f);
  ASSERT_EQ(waits.size(), 2u);
  // The interval of 0.1 is passed in the third step, at 0.12. The callback gets the time that
  // really went by, not the interval.
  EXPECT_NEAR(waits[0], 0.12f, 1e-5);
  EXPECT_EQ(once, 1);
  every.disconnect();
  for (int i = 0; i < 7; ++i) scheduler.step(0.04f);
  EXPECT_EQ(waits.size(), 2u);
}

TEST(Scheduler, CallsAtOnceWhenAskedToAndCanBePaused) {
  Scheduler scheduler;
  std::vector<float> waits;
  const Connection every = scheduler.every(
      1, [&](float seconds) { waits.push_back(seconds); }, true);
  const auto steps = [&](int count) {
    for (int i = 0; i < count; ++i) scheduler.step(0.25f);
  };
  // The first call comes with the first step of 0.25. The other three steps make 0.75 of the next
  // second, and the nine steps during the pause don't count, so one more step completes it.
  steps(4);
  scheduler.pause();
  steps(9);
  scheduler.resume();
  steps(1);
  EXPECT_EQ(waits, (std::vector<float>{0.25f, 1.0f}));
}

/// Notes the phases of the touches that reach it: b for Began, m for Moved, e for Ended, c for Canceled.
struct Taker : Node {
  std::string seen;
  // Whether the node takes touches, watches those of its children, and claims a touch that moves far.
  bool takes = true, watches = false, claims = false;
  bool watchesChildTouches() const override { return watches; }
  bool onTouch(const Touch& touch) override {
    // The phase serves as an index, so the letters must stand in the order of the enum: Began,
    // Moved, Ended, Canceled.
    seen += "bmec"[static_cast<int>(touch.phase)];
    if (claims && touch.phase == Touch::Phase::Moved && (touch.at - touch.start).length() > 10)
      stage()->claim(touch.id, *this);
    return takes;
  }
};

Taker& taker(Node& parent, Rect area) {
  Taker& node = parent.make<Taker>();
  node.setAnchor({0, 0}).setPosition(area.x, area.y).setSize(area.size());
  return node;
}

TEST(Touch, GoesToTheTopmostThatTakesIt) {
  Stage stage;
  Taker& below = taker(stage.root(), {0, 0, 100, 100});
  Taker& above = taker(stage.root(), {0, 0, 100, 100});
  // Added last, this node lies on top, but hidden nodes are passed over.
  Taker& hidden = taker(stage.root(), {0, 0, 100, 100});
  hidden.setVisible(false);
  const auto tap = [&](Vec2 at) {
    // `hidden` isn't cleared, so its check at the end covers all taps.
    below.seen = above.seen = "";
    const bool taken = stage.touch({1, Touch::Phase::Began, at});
    stage.touch({1, Touch::Phase::Moved, {500, 500}});
    stage.touch({1, Touch::Phase::Ended, {500, 500}});
    return taken;
  };
  EXPECT_TRUE(tap({5, 5}));
  EXPECT_EQ(above.seen, "bme") << "a node that took the touch gets all of it, also outside its rectangle";
  EXPECT_EQ(below.seen, "");
  // A node that doesn't swallow takes the touch and still lets the nodes below have it.
  above.setSwallowing(false);
  tap({5, 5});
  EXPECT_EQ(below.seen, "bme");
  above.takes = false;
  tap({5, 5});
  // A node that refuses the Began hears nothing more of that touch.
  EXPECT_EQ(above.seen, "b");
  EXPECT_EQ(below.seen, "bme");
  EXPECT_FALSE(tap({300, 5}));
  EXPECT_EQ(hidden.seen, "");
}

TEST(Touch, AListTakesADragFromItsRow) {
  Stage stage;
  Taker& list = taker(stage.root(), {0, 0, 100, 100});
  list.watches = list.claims = true;
  Taker& row = taker(list, {0, 0, 100, 20});
  stage.touch({1, Touch::Phase::Began, {5, 5}});
  stage.touch({2, Touch::Phase::Began, {5, 5}});
  stage.touch({1, Touch::Phase::Moved, {5, 8}});
  // 25 away from the start is beyond the 10 at which the list claims the touch. The first move
  // went 3 and stayed with the row.
  stage.touch({1, Touch::Phase::Moved, {5, 30}});
  stage.touch({1, Touch::Phase::Ended, {5, 31}});
  EXPECT_EQ(row.seen.substr(0, 4), "bbmm") << row.seen;
  EXPECT_NE(row.seen.find('c'), std::string::npos);
  EXPECT_EQ(row.seen.find('e'), std::string::npos);
  // The list watches both fingers on its row, and after the claim it gets the end of the first one
  // as well.
  EXPECT_EQ(list.seen, "bbmme");
  stage.touch({2, Touch::Phase::Ended, {5, 5}});
  EXPECT_EQ(row.seen.back(), 'e') << "the row still has the touch of the other finger";
}

/// Players often tap several times although they want one thing. What appears under these taps must ignore them.
TEST(Touch, ABurstOfTapsDoesntReachWhatAppearsUnderIt) {
  constexpr float kAway = 300;
  const struct {
    const char* what;
    bool isCostly;
    int taps;
    // Seconds between two taps
    float apart;
    // The last tap: seconds after the one before it, and how far beside it
    float after, way;
    // How many taps reach the button
    std::size_t heard;
  } cases[] = {{"a double tap", false, 2, 0.1f, 0.1f, 0, 0},
               {"a burst", false, 5, 0.25f, 0.25f, 0, 0},
               {"a slow burst", false, 6, 0.32f, 0.32f, 0, 0},
               {"taps without a pause", false, 14, 0.2f, 0.2f, 0, 1},
               {"taps without a pause on a costly button", true, 40, 0.3f, 0.3f, 0, 0},
               {"after a pause", false, 3, 0.2f, 0.5f, 0, 1},
               {"after a pause, on a costly button", true, 3, 0.2f, 0.5f, 0, 1},
               {"elsewhere, before the button could be seen", false, 2, 0.1f, 0.1f, kAway, 0},
               {"elsewhere", false, 3, 0.2f, 0.3f, kAway, 1}};
  for (const auto& one : cases) {
    Stage stage;
    Taker& below = taker(stage.root(), {0, 0, 400, 100});
    Taker& window = taker(stage.root(), {0, 0, 400, 100});
    Taker& button = taker(window, {0, 0, 400, 20});
    button.setCostly(one.isCostly);
    window.setVisible(false);
    const auto tap = [&stage](float x) {
      for (const auto phase : {Touch::Phase::Began, Touch::Phase::Ended}) stage.touch({1, phase, {x, 5}});
    };
    tap(5);
    window.setVisible(true);
    // The window appears under a finger that has just tapped. Being protected, it ignores the taps
    // of the same burst.
    stage.protect(window);
    EXPECT_TRUE(stage.isProtectedAt({5, 5}));
    // The first tap is done and the last follows separately, which leaves taps - 2 here. With 14
    // taps at 0.2 seconds the last one comes after 2.6 seconds.
    for (int i = 2; i < one.taps; ++i) run(stage, one.apart), tap(5);
    run(stage, one.after);
    tap(5 + one.way);
    // A tap that is heard leaves two letters, b and e.
    EXPECT_EQ(button.seen.size() / 2, one.heard) << one.what;
    // The window holds back the taps that it ignores. They must not fall through to what lies
    // below.
    EXPECT_EQ(below.seen, "be") << one.what;
  }
}

/// Rewards appear one after another, and at last a button. A burst of taps that began before that isn't meant for the
/// button.
TEST(Touch, ABurstThatBeganBeforeTheButtonAppearedIsIgnored) {
  Stage stage;
  Taker& button = taker(stage.root(), {0, 0, 100, 100});
  const auto tap = [&stage] {
    for (const auto phase : {Touch::Phase::Began, Touch::Phase::Ended}) stage.touch({1, phase, {5, 5}});
  };
  stage.protect(button, 2);
  run(stage, 1.5f);
  // The six taps start about 1.5 seconds after the call, before the 2 seconds of the protection
  // are over, and go on beyond them. They stay one burst, so the later ones are ignored too, until
  // a pause of about 0.4 seconds ends it.
  for (int i = 0; i < 6; ++i) tap(), run(stage, 0.25f);
  EXPECT_EQ(button.seen, "");
  run(stage, 0.15f);
  tap();
  EXPECT_EQ(button.seen, "be");
}

/// Another finger may rest on the screen at the same time.
TEST(Touch, SlowTapsCountWhileAnotherFingerRestsOnTheScreen) {
  Stage stage;
  Taker& button = taker(stage.root(), {0, 0, 100, 100});
  button.setCostly(true);
  const auto tap = [&stage] {
    for (const auto phase : {Touch::Phase::Began, Touch::Phase::Ended}) stage.touch({1, phase, {5, 5}});
  };
  stage.touch({2, Touch::Phase::Began, {300, 300}});
  tap();
  // The button is protected anew before each tap, but 0.6 seconds are pause enough, and the
  // resting finger doesn't count as part of a burst.
  for (int taps = 0; taps < 3; ++taps) stage.protect(button), run(stage, 0.6f), tap();
  EXPECT_EQ(button.seen, "bebebebe");
}

/// Some players tap with both thumbs in turn, also cards in a fight.
TEST(Touch, TwoThumbsInTurnPressWhatHasAppearedUnlessItIsCostly) {
  for (const float pause : {0.15f, 0.3f}) {
    Stage stage;
    Taker &button = taker(stage.root(), {0, 0, 100, 100}), &card = taker(stage.root(), {400, 0, 100, 100});
    button.setCostly(true);
    for (Node* node : {&button, &card}) stage.protect(*node);
    for (int taps = 0; taps < 12; ++taps) {
      for (const auto phase : {Touch::Phase::Began, Touch::Phase::Ended})
        stage.touch({taps % 2, phase, {taps % 2 ? 405.0f : 5.0f, 5}});
      run(stage, pause);
    }
    EXPECT_EQ(button.seen, "");
    EXPECT_NE(card.seen, "");
  }
}

/// The mouse is in one place at a time, so it means what it goes back to. So does a finger that knows the price.
TEST(Touch, TapsInTurnPressACostlyNodeThatIsMeant) {
  for (const bool isMouse : {true, false}) {
    Stage stage;
    Taker& button = taker(stage.root(), {0, 0, 100, 100});
    button.setCostly(true);
    // A mouse needs no more than the usual protection. For a finger, protectPressed() stands for a
    // node that has been pressed before.
    isMouse ? stage.protect(button) : stage.protectPressed(button);
    for (int taps = 0; taps < 5; ++taps) {
      for (const auto phase : {Touch::Phase::Began, Touch::Phase::Ended})
        stage.touch({isMouse ? Touch::kMouse : 1, phase, {taps % 2 ? 405.0f : 5.0f, 5}});
      run(stage, 0.3f);
    }
    // Taps 0, 2 and 4 hit the button. The first is ignored, and the two that come back to it after
    // a tap elsewhere count.
    EXPECT_EQ(button.seen, "bebe") << isMouse;
  }
}

/// One thumb rests on a row while the other opens another tab.
TEST(Touch, EndsOnceTheNodeIsHidden) {
  for (const bool isHeld : {true, false}) {
    Stage stage;
    Taker& page = taker(stage.root(), {0, 0, 100, 100});
    Taker& row = taker(page, {0, 0, 100, 20});
    stage.touch({1, Touch::Phase::Began, {5, 5}});
    page.setVisible(false);
    // The touch is canceled by the next frame or by the end of the touch, whichever comes first.
    // Either way the row must not see an e, which would press it.
    if (isHeld)
      stage.step(kFrame);
    else
      stage.touch({1, Touch::Phase::Ended, {5, 5}});
    EXPECT_EQ(row.seen, "bc") << isHeld;
  }
}

/// One thumb rests on "Buy" while the other chooses something else to buy.
TEST(Touch, DoesntPressWhatIsCostlyAfterATapElsewhere) {
  for (const bool costly : {false, true}) {
    Stage stage;
    Taker &button = taker(stage.root(), {0, 0, 100, 100}), &other = taker(stage.root(), {400, 0, 100, 100});
    button.setCostly(costly);
    // The press begins normally, so both kinds of button see a b. The tap of the second finger
    // then decides whether the costly one gets its e.
    stage.touch({1, Touch::Phase::Began, {5, 5}});
    run(stage, 0.1f);
    for (const auto phase : {Touch::Phase::Began, Touch::Phase::Ended}) stage.touch({2, phase, {405, 5}});
    stage.touch({1, Touch::Phase::Ended, {5, 5}});
    EXPECT_EQ(button.seen, costly ? "bc" : "be");
    EXPECT_EQ(other.seen, "be");
  }
}

TEST(Touch, EndsWithANodeThatLeaves) {
  Stage stage;
  Taker& node = taker(stage.root(), {0, 0, 100, 100});
  stage.touch({1, Touch::Phase::Began, {5, 5}});
  node.remove();
  // The node has left the tree, so it gets neither an end nor a cancel. No frame is run before its
  // notes are read, since a step would free a removed node.
  stage.touch({1, Touch::Phase::Ended, {5, 5}});
  EXPECT_EQ(node.seen, "b");
}

}  // namespace
}  // namespace qel
