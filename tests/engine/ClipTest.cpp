/*
 * Plays clips on a stage and checks their frame callbacks, loops, tempo, slots and handling of bad
 * files. A test builds a Scene, which owns a stage with one clip on it, registers callbacks that
 * note what happens, and then advances the stage by a number of clip frames in steps of a chosen
 * length. A long step stands for a slow screen. Tests that replace the log sink or the data folder
 * put them back, because both outlast a single test.
 */
#include "engine/Clip.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "common/File.h"
#include "common/Log.h"
#include "engine/Stage.h"
#include "engine/Tempo.h"

namespace qel {
namespace {

// The stage is stepped in seconds, while the tests count in frames of a clip, 24 to the second.
constexpr float kFrame = 1 / 24.0f;

// The stage is declared before the clip because members are initialised in this order and the clip
// is made in the stage's root. Callbacks keep the scene's address, so a scene must stay where it
// was built.
struct Scene {
  Stage stage;
  Clip& clip;
  std::vector<int> seen;
  explicit Scene(std::string_view name) : clip(stage.root().make<Clip>(name)) {}
  void see(int frame) {
    clip.atFrame(static_cast<float>(frame), [this, frame] { seen.push_back(frame); });
  }
  void run(float frames, float step = 1) {
    // The last step is shortened: 200 frames in steps of 7 are 28 full steps and one of 4. The
    // tolerance keeps rounding errors in the sum of steps such as 0.4 from adding a tiny extra
    // step.
    for (float done = 0; done + 1e-3f < frames; done += step) stage.step(std::min(step, frames - done) * kFrame);
  }
};

TEST(Clip, CallsBackOnceForEveryFrameHoweverSlowTheScreen) {
  for (const float step : {0.4f, 1.0f, 7.0f, 200.0f}) {
    // This clip has 24 frames.
    Scene scene("anniuban_tolvekbaozangload");
    for (const int frame : {1, 5, 24}) scene.see(frame);
    scene.clip.atEnd([&] { scene.seen.push_back(0); });
    scene.clip.playOnce();
    scene.run(200, step);
    EXPECT_EQ(scene.seen, (std::vector{1, 5, 24, 0})) << step;
    EXPECT_EQ(scene.clip.currentFrame(), 24);
    EXPECT_FALSE(scene.clip.playing());
  }
}

TEST(Clip, BeginsAgainUntilItIsStopped) {
  Scene scene("anniuban_tolvekbaozangload");
  scene.see(10);
  scene.run(100);
  // Starting at frame 1, the clip reaches frame 10 after 9, 33, 57 and 81 frames. The fifth time
  // would come after 105.
  EXPECT_EQ(scene.seen.size(), 4u);
  scene.clip.atEnd([&] { scene.clip.stop(); });
  scene.run(100, 50);
  EXPECT_EQ(scene.clip.currentFrame(), 24);
}

TEST(Clip, LoopsBetweenTheFramesThatCodeSets) {
  Scene scene("bishadh2_zhandoutexiaoxiugai");
  scene.clip.loop(35.0f, 1.0f);
  scene.clip.loop(50.0f, 36.0f);
  for (const int frame : {34, 36, 51}) scene.see(frame);
  scene.run(150, 3);
  scene.clip.play("s2");
  scene.run(60, 3);
  // The first loop turns back at 35, so 36 is not seen before the jump to "s2". The second turns
  // back at 50 and doesn't reach 51.
  EXPECT_EQ(scene.seen, (std::vector{34, 34, 34, 34, 36, 36, 36, 36, 36}));
}

TEST(Clip, ItsCallbacksMayMoveItToAnotherFrameOrRemoveIt) {
  Scene scene("anniuban_tolvekbaozangload");
  bool held = true;
  scene.clip.atFrame(5.0f, [&] {
    // The clip would jump for ever if all this could happen within one frame.
    if (held) scene.clip.play(5.0f);
  });
  scene.run(10, 10);
  EXPECT_EQ(scene.clip.currentFrame(), 5);
  held = false;
  scene.see(9);
  scene.clip.atFrame(8.0f, [&] { scene.clip.remove(); });
  scene.run(30, 30);
  // One step of 30 frames would have passed frame 9, but the clip was removed at frame 8. From
  // here on only the stage is asked, not the clip.
  EXPECT_TRUE(scene.seen.empty());
  EXPECT_TRUE(scene.stage.root().children().empty());
}

TEST(Clip, SharesItsTempoWithOthers) {
  Scene scene("anniuban_tolvekbaozangload");
  const auto tempo = std::make_shared<Tempo>();
  scene.clip.setTempo(tempo);
  tempo->speed = 0;
  scene.run(10);
  EXPECT_EQ(scene.clip.currentFrame(), 1);
  tempo->speed = 2;
  scene.run(5);
  // Five frames at double speed are ten, counted from frame 1.
  EXPECT_EQ(scene.clip.currentFrame(), 11);
}

TEST(Clip, IsPlayedFromThePositionsThatCodeHasGivenItsNodes) {
  Scene scene("jiangliban_tolvekbaozangload");
  Node& icon = scene.clip.slot("icon_1");
  Node& paper = scene.clip.slot("reward_bg");
  const Vec2 place = paper.position();
  scene.run(12);
  EXPECT_NEAR(paper.scale().x, 1, 1e-4);
  paper.setPosition(place + Vec2{0, 40});
  scene.clip.play(1.0f);
  // Moving to a frame changes the nodes at once, without a step of the stage.
  EXPECT_LT(paper.opacity(), 1);
  scene.run(12);
  // The clip's movement is applied on top of the position that code has set, so the paper ends 40
  // higher than before.
  EXPECT_EQ(paper.position(), (place + Vec2{0, 40}));
  EXPECT_EQ(paper.opacity(), 255);
  icon.make<Node>();
  EXPECT_EQ(scene.clip.clone()->find("icon_1")->children().size(), 1u);
}

TEST(Clip, AClipWithoutAFileStillReachesEveryFrameAndMakesItsSlots) {
  std::vector<std::string> log;
  Log::setSink([&](LogLevel, std::string_view, std::string_view line) { log.emplace_back(line); });
  Scene scene("nobody_drew_this");
  scene.see(90);
  EXPECT_TRUE(scene.clip.slot("panel.icon").children().empty());
  scene.clip.clip("inner").play("start");
  scene.run(100);
  Log::setSink({});
  EXPECT_EQ(scene.seen, std::vector{90});
  EXPECT_GE(log.size(), 1u);
}

TEST(Clip, ABrokenClipDoesntSpoilOthers) {
  std::string ours = dataPath("");
  ours.pop_back();
  const std::string folder = testing::TempDir() + "brokenClip";
  std::filesystem::create_directories(folder + "/asset/clips");
  ASSERT_TRUE(writeFile(folder + "/asset/clips/broken.json", R"({"papers": [{"use": "Nowhere"}]})"));
  setDataFolder(folder);
  // A failed load must leave nothing behind that lets a later attempt succeed.
  for (int times = 0; times < 12; ++times) EXPECT_THROW(Clip("broken"), std::runtime_error);
  setDataFolder(ours);
  EXPECT_FALSE(Clip("anniuban_tolvekbaozangload").children().empty());
}

TEST(Clip, AllClipFilesRunWithoutWarnings) {
  std::vector<std::string> log;
  Log::setSink([&](LogLevel level, std::string_view, std::string_view line) {
    if (level >= LogLevel::Warn) log.emplace_back(line);
  });
  int count = 0;
  for (const std::string& path : dataFiles("asset/clips")) {
    const std::string file = path.substr(path.rfind('/') + 1);
    if (!file.ends_with(".json")) continue;
    ++count;
    Scene scene(file.substr(0, file.size() - 5));
    scene.run(static_cast<float>(scene.clip.totalFrames()), 9);
  }
  Log::setSink({});
  // Without this, a wrong or empty folder would pass the test.
  EXPECT_GT(count, 10);
  EXPECT_EQ(log, std::vector<std::string>{});
}

}  // namespace
}  // namespace qel
