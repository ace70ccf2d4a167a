/*
 * Plays movements of figures on a stage and checks the signals they send, the poses they end in
 * and the puppets they are drawn from. A Scene holds one figure and writes each cue, and "end" for
 * the end of a movement, into one list, so a test can compare the order of both. Time passes only
 * through steps of the stage, and one test takes steps longer than a whole movement.
 */
#include "engine/Figure.h"

#include <gtest/gtest.h>

#include "engine/Stage.h"
#include "engine/art/Art.h"
#include "engine/art/Puppet.h"
#include "support/NotEmpty.h"

namespace qel {
namespace {

struct Scene {
  Stage stage;
  Figure& figure;
  std::vector<std::string> seen;
  explicit Scene(std::string_view id) : figure(stage.root().make<Figure>(id)) {
    // Connected before a test adds its own callbacks, so signals are noted here even if a later
    // callback removes the figure.
    figure.keep(figure.onCue([this](std::string_view cue) { seen.emplace_back(cue); }));
    figure.keep(figure.onEnd([this] { seen.emplace_back("end"); }));
  }
};

TEST(Figure, SignalsEveryCueAlsoWhenASlowFrameSkipsIt) {
  for (const float frame : {1 / 60.0f, 1 / 30.0f, 10.0f}) {
    Scene scene("H035");
    scene.figure.play("unique");
    // Stops at the fourth signal, or after four seconds if one is missing. With steps of ten
    // seconds a single step has to deliver all four.
    for (float time = 0; time < 4 && scene.seen.size() < 4; time += frame) scene.stage.step(frame);
    EXPECT_EQ(scene.seen, (std::vector<std::string>{"act", "act", "act", "end"})) << frame;
  }
}

TEST(Figure, StandsAfterAnAttackAndStaysDownAfterADefeat) {
  Scene scene("H002");
  const float upright = scene.figure.joint("head").y;
  scene.figure.play("attack");
  for (int i = 0; i < 60; ++i) scene.stage.step(1 / 30.0f);
  EXPECT_NEAR(scene.figure.joint("head").y, upright, 4);
  scene.figure.play("dead");
  for (int i = 0; i < 60; ++i) scene.stage.step(1 / 30.0f);
  EXPECT_LT(scene.figure.joint("head").y, upright / 2);
  // The attack gives a cue and an end, the defeat only an end.
  EXPECT_EQ(scene.seen, (std::vector<std::string>{"act", "end", "end"}));
}

TEST(Figure, ItsCallbacksMayPlayAnotherMovementOrRemoveIt) {
  Scene scene("H007");
  scene.figure.keep(scene.figure.onCue([&](std::string_view) { scene.figure.play("hurt"); }));
  scene.figure.keep(scene.figure.onEnd([&] { scene.figure.remove(); }));
  scene.figure.play("skill1");
  for (int i = 0; i < 60; ++i) scene.stage.step(1 / 30.0f);
  // The cue replaces the skill by "hurt" in the middle of a step. Only one end arrives, because
  // the figure removes itself there.
  EXPECT_EQ(scene.seen, (std::vector<std::string>{"act", "end"}));
  EXPECT_TRUE(scene.stage.root().children().empty());
}

TEST(Figure, CallsBackAtMomentsOfAMovement) {
  Scene scene("H007");
  scene.figure.play("skill1");
  const float whole = scene.figure.duration("skill1");
  scene.figure.atMoment(whole / 2, [&] { scene.seen.emplace_back("half"); });
  scene.figure.atMoment(whole / 2, [&] { scene.figure.freezeAt("down", 10); });
  // Freezing the figure halfway drops the moments of the movement that are still to come, so this
  // one isn't called.
  scene.figure.atMoment(whole, [&] { scene.seen.emplace_back("forgotten"); });
  for (int i = 0; i < 90; ++i) scene.stage.step(1 / 30.0f);
  EXPECT_EQ(std::ranges::count(scene.seen, "half"), 1);
  EXPECT_EQ(std::ranges::count(scene.seen, "forgotten"), 0);
  EXPECT_FALSE(scene.figure.playing());
  EXPECT_LT(scene.figure.joint("head").y, scene.figure.height() / 2) << "the figure lies on the ground";
}

TEST(Figure, NoLayoutMakesOneThatFillsTheMemory) {
  EXPECT_EQ(Figure("H002", 3).height(), 3 * Figure("H002").height());
  // The scale is limited: a factor of 1000 gives less than ten times the height.
  EXPECT_LT(Figure("H002", 1000).height(), 10 * Figure("H002").height());
}

TEST(Figure, EveryIdHasAPuppet) {
  // notEmpty guards against a list without heroes, for which the loop would check nothing.
  for (const auto& [id, hero] : notEmpty(art::data("figure")["heroes"]).members()) {
    const auto puppet = art::Puppet::of(id);
    EXPECT_GT(puppet->layers().size(), 10u) << id;
    for (const auto& layer : puppet->layers())
      for (const auto& piece : layer.pieces)
        EXPECT_NE(piece.color, Color::hex(0xFF00FF)) << id << " has a part without a colour";
  }
  // Unknown ids, even an empty one, still get a puppet of a usable height.
  for (const char* id : {"M999", "boss", "", "H202", "Model_H002"}) EXPECT_GT(art::Puppet::of(id)->height(), 90) << id;
  EXPECT_EQ(art::Puppet::of("Model_H002"), art::Puppet::of("H002"));
}

}  // namespace
}  // namespace qel
