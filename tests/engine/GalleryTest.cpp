/*
 * Builds whole screens from layout files, operates their widgets and draws them, partly to check
 * results and partly to give pictures to look at. Gallery::open reads a layout, puts it on the
 * stage and reports log lines and layout faults as failures; savePicture lets a little time pass,
 * draws the stage and takes a screenshot. Tests call open first, change the nodes it returns and
 * save a picture at each state of interest. The longer tests control clips within clips through
 * callbacks at their frames. The last test uses a window of its own to compare screenshots taken
 * one after the other.
 */
#include <gtest/gtest.h>

#include <cstdlib>

#include "common/File.h"
#include "common/Json.h"
#include "common/Log.h"
#include "engine/Action.h"
#include "engine/Clip.h"
#include "engine/Figure.h"
#include "engine/ImageFile.h"
#include "engine/Layout.h"
#include "engine/Pictures.h"
#include "engine/Window.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Burst.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Cell.h"
#include "engine/widgets/EditBox.h"
#include "engine/widgets/GlowLight.h"
#include "engine/widgets/Grain.h"
#include "engine/widgets/PageView.h"
#include "engine/widgets/SkillCardWidget.h"
#include "engine/widgets/Sprite.h"
#include "engine/widgets/TableView.h"
#include "support/LayoutFaults.h"
#include "support/SourceFolder.h"

namespace qel {
namespace {

/// Shows every widget. With the environment variable QEL_PICTURES=folder the tests save pictures there.
class Gallery : public testing::Test {
 protected:
  static Window& window() {
    // One window serves all tests of the fixture, while the stage below is new for each of them.
    static Window one({.offscreen = true});
    return one;
  }

  Node& open(const std::string& name) {
    const auto content = readFile(QEL_SOURCE_FOLDER "/tests/engine/data/" + name + ".json");
    const JsonResult result = parseJson(content.value_or(""));
    // EXPECT and not ASSERT, because ASSERT can only leave functions that return nothing.
    EXPECT_TRUE(result) << name << ": " << result.error;
    // While the layout is built, any line in the log is a failure, whatever its level. The sink is
    // reset right after that, so later lines don't count.
    Log::setSink([](LogLevel, std::string_view, std::string_view line) { ADD_FAILURE() << line; });
    Node& view = stage.root().add(buildLayout(result.value, name));
    Log::setSink({});
    // The view gets its size before the step and the search for faults, so that they see the nodes
    // where the screen shows them.
    view.setSize(stage.size());
    stage.step(0.03f);
    for (const std::string& fault : findLayoutFaults(view)) ADD_FAILURE() << name << ": " << fault;
    return view;
  }

  void savePicture(const std::string& name) {
    // The grain lies above everything, at 1000, and its tag 1 keeps a second picture of the same
    // test from adding another layer.
    if (!stage.root().findByTag(1))
      stage.root().add(std::make_unique<Grain>(), 1000, 1).setAnchor({0, 0}).setSize(stage.size());
    // Advances the stage by a third of a second before drawing. Tests that follow a timeline have
    // to count this time too.
    for (int i = 0; i < 10; ++i) stage.step(1 / 30.0f);
    window().draw(stage);
    const Bitmap picture = window().screenshot();
    ASSERT_FALSE(picture.empty());
    if (const char* folder = std::getenv("QEL_PICTURES")) writePng(std::string(folder) + "/" + name + ".png", picture);
  }

  Stage stage;
};

// Visits a node before its children. The visitor must not add or remove siblings of the node it is
// given, since their list is being walked.
void each(Node& node, const std::function<void(Node&)>& visit) {
  visit(node);
  for (const auto& child : node.children()) each(*child, visit);
}

TEST_F(Gallery, AllWidgets) {
  Node& view = open("kit");
  int id = 0;
  each(view, [&](Node& node) {
    auto* button = dynamic_cast<Button*>(&node);
    if (button && node.name() == "off") button->setEnabled(false);
    // Each button is touched by a finger with its own id and not released, so all of them stay
    // pressed in the picture.
    if (button && node.name() == "pressed") stage.touch({++id, Touch::Phase::Began, node.worldBounds().center()});
  });
  view.child<Cell>("chosen").setChosen(true);
  view.child<Cell>("locked").setLocked(true);
  savePicture("kit");
}

TEST_F(Gallery, Home) {
  open("home");
  savePicture("home");
}

TEST_F(Gallery, TextsListsMasksAndFields) {
  Node& view = open("more");
  for (int i = 1; i <= 12; ++i) {
    // The row in the layout serves as a pattern: each copy gets its own text and moves into the
    // scrolled content.
    auto row = view.child("row").clone();
    row->child<Label>("name").setText("Row " + std::to_string(i));
    view.child<ScrollView>("rows").content().add(std::move(row));
  }
  view.child<EditBox>("name").focus();
  savePicture("more");
  EXPECT_GT(view.child<ScrollView>("rows").range().y, 400);
  EXPECT_EQ(view.child<PageView>("pages").pages(), 2);
}

TEST_F(Gallery, Bag) {
  Node& view = open("bag");
  constexpr std::tuple<const char*, int, const char*> kGoods[] = {
      {"sword", 5, ""},      {"armour", 4, ""},     {"ring", 4, ""},           {"boots", 3, ""},
      {"chest", 5, "2"},     {"potion", 4, "24"},   {"IM_Cocoa2", 2, "16"},    {"ticket", 4, "5"},
      {"soul", 5, "38"},     {"fragment", 3, "60"}, {"IM_FSoulH002", 5, "12"}, {"IR_Stone", 4, "9"},
      {"IM_QS2011", 2, "41"}};
  auto& list = view.child<TableView>("goods.list");
  list.show(500, [&](Node& place, int row) {
    // Rows count from 1 and the 13 goods repeat, so row 14 shows the sword again.
    const auto& [icon, quality, count] = kGoods[static_cast<std::size_t>(row - 1) % std::size(kGoods)];
    Cell& cell = place.child<Cell>("cell");
    cell.setIcon(icon);
    cell.setQuality(quality);
    cell.setCount(count);
    // Set for each row, also to false, so that the cell doesn't depend on what its place showed
    // before.
    cell.setChosen(row == 1);
  });
  savePicture("bag");
  stage.wheel(list.worldBounds().center(), {0, -2});
  savePicture("bag_scrolled");
}

TEST_F(Gallery, Popup) {
  // Stays on the stage below the popup, which is opened second.
  open("bag");
  open("popup");
  savePicture("popup");
}

TEST_F(Gallery, HeroesAndPoses) {
  Node& view = open("cast");
  constexpr const char* kHeroes[] = {"H011", "H012", "H014", "H019", "H026", "H002", "H009", "H016", "H023",
                                     "H007", "H008", "H015", "H024", "H028", "H035", "H049", "H224", "H046"};
  constexpr const char* kPoses[] = {"stand", "run", "strike", "cast", "hurt", "down", "win", "flyback"};
  const auto stand = [](Node& floor, const char* hero, float scale, Vec2 at) -> Figure& {
    auto& figure = floor.make<Figure>(hero, scale);
    figure.setScale(scale).setPosition(at);
    return figure;
  };
  Node& company = view.child("company");
  const float step = company.size().width / 9;
  for (std::size_t i = 0; i < std::size(kHeroes); ++i) {
    // Two rows of nine, each figure in the middle of its column. The eleventh, i = 10, stands at
    // 1.5 columns in the lower row.
    const Vec2 at{step * (static_cast<float>(i % 9) + 0.5f), i < 9 ? 214.0f : 24.0f};
    stand(company, kHeroes[i], 0.8f, at).play("stand", true);
  }
  Node& poses = view.child("poses");
  for (std::size_t i = 0; i < std::size(kPoses); ++i) {
    const float share = (static_cast<float>(i) + 0.5f) / static_cast<float>(std::size(kPoses));
    stand(poses, "H024", 0.62f, {poses.size().width * share, 40}).setPose(kPoses[i]);
  }
  savePicture("cast");
}

/// Clips within clips, controlled by callbacks at their frames. Nodes of the screen move along with them.
TEST_F(Gallery, ATreasureOpens) {
  Node& view = open("treasure");
  std::string seen;
  auto& main = view.child("main").make<Clip>("xunhuandonghua_tolvekdebaozang");
  auto& result = view.child("result").make<Clip>("yeqian_tolvekbaozangload");
  for (Clip* clip : {&main, &result}) clip->setPosition(stage.size().width / 2, stage.size().height / 2);
  // Hangs a node of the screen into a slot of a clip. Centred on the slot's origin, it then
  // follows the clip's movement.
  const auto moveInto = [&](std::string_view name, Node& slot) {
    Node& node = view.child(name);
    node.setVisible(true);
    node.setAnchor({0.5f, 0.5f}).setPosition(0, 0);
    node.moveTo(slot);
  };
  moveInto("title", main.slot("title_panel"));
  moveInto("btn_open", main.clip("btn_open").slot("btn_image"));
  main.slot("portrait.portrait").make<Figure>("H028").setPosition(0, -90);
  const auto spin = [&](float speed, bool blurred) {
    for (const char* layer : {"up_panel", "down_panel"})
      for (int i = 0; i < 5; ++i) {
        // Dots in a name lead through nested clips, from "qiu" to a panel and on to one of its
        // balls.
        Clip& orb = main.clip(std::string("qiu.") + layer + ".ball_" + std::to_string(i + 1));
        // Only the first call, with speed 1, spreads the five orbs along their path, to the frames
        // 1, 80, 160, 240 and 320. Later calls change the speed and leave them where they are.
        if (speed == 1) orb.play(i == 0 ? 1.0f : static_cast<float>(80 * i));
        orb.setSpeed(speed);
        orb.clip("ball").gotoAndStop(1.0f);
        orb.clip("ball").slot("normal").setVisible(!blurred);
        orb.clip("ball").slot("blurry").setVisible(blurred);
      }
  };
  const auto run = [&](float seconds) {
    for (; seconds > 0; seconds -= 1 / 30.0f) stage.step(1 / 30.0f);
  };

  result.stop();
  result.setVisible(false);
  spin(1, false);
  main.playTo(50.0f, 1.0f);
  // From frame 1 to 50 are 49 frames, a little more than two seconds. The clip then has to wait
  // there.
  run(2.5f);
  EXPECT_EQ(main.currentFrame(), 50);
  savePicture("treasure_waits");

  Clip& balls = result.clip("ball_panel");
  Clip& rewards = result.clip("reward_panel");
  Clip& buttons = result.clip("button_panel");
  // The inner clips would play by themselves.
  for (Clip* clip : {&balls, &rewards, &buttons}) clip->gotoAndStop(1.0f);
  main.atFrame(321.0f, [&] {
    seen += "faster ";
    spin(20, true);
  });
  main.atFrame(345.0f, [&] {
    seen += "gone ";
    main.slot("qiu").setVisible(false);
  });
  main.atFrame(346.0f, [&] {
    view.child("shade").setVisible(true);
    result.setVisible(true);
    // Skips the first 15 frames. The bursts start together with it, while the buttons stay hidden
    // until frame 105.
    result.playOnce(16.0f);
    balls.playOnce();
    rewards.gotoAndStop(1.0f);
    buttons.setVisible(false);
  });
  constexpr int kBursts[] = {6, 16, 26, 35, 47};
  for (int i = 1; i <= 5; ++i) {
    Clip& burst = balls.clip("boom_" + std::to_string(i));
    burst.gotoAndStop(1.0f);
    // The reference stays valid after this round of the loop, because it refers to the clip in the
    // tree and not to a local object.
    balls.atFrame(static_cast<float>(kBursts[i - 1]), [&burst] { burst.playOnce(); });
    // The number is copied, as the loop has long ended when the burst gets this far.
    burst.atFrame(21.0f, [&, i] {
      seen += std::to_string(i) + " ";
      Node& gem = balls.slot("gems_" + std::to_string(i));
      // The last two gems also get a glow. It is made before the diamond and therefore lies behind
      // it.
      if (i > 3) gem.make<Clip>(i == 4 ? "ziguang_tolvekbaozangload" : "chengguang_tolvekbaozangload").setSpeed(0.5f);
      gem.make<Sprite>(Pictures::icon("diamond", 64));
    });
  }
  result.atFrame(86.0f, [&] { rewards.playOnce(); });
  rewards.atFrame(16.0f, [&] {
    seen += "rewards ";
    for (int i = 1; i <= 3; ++i) {
      rewards.slot("icon_" + std::to_string(i)).make<Cell>(64.0f).setIcon("potion");
      rewards.slot("num_" + std::to_string(i)).make<Label>("x" + std::to_string(i), Skin::text("small"));
    }
  });
  result.atFrame(105.0f, [&] {
    seen += "buttons ";
    buttons.setVisible(true);
    buttons.playOnce();
    moveInto("btn_again", buttons.slot("btn_continue"));
  });
  result.atEnd([&] {
    seen += "end";
    view.child("tip").setVisible(true);
    view.child("confetti").setVisible(true);
  });
  main.playOnce(300.0f);
  spin(10, false);
  // With the third of a second in savePicture, about 25 frames pass. The picture shows frame 324
  // or so, after the orbs became faster at 321 and before they vanish at 345.
  run(0.7f);
  savePicture("treasure_spins");
  run(3);
  savePicture("treasure_bursts");
  run(4);
  savePicture("treasure_shows");
  // The fifth gem appears at frame 67 of the balls, which is frame 82 of the result. The rewards
  // start at 86 and reach their frame 16 at 101, before the buttons at 105.
  EXPECT_EQ(seen, "faster gone 1 2 3 4 5 rewards buttons end");
  EXPECT_FALSE(main.playing() || result.playing());
}

/// A hero's panel of cards grows from one card to three. Its bars are clips with one frame for each percent.
TEST_F(Gallery, APanelOfSkillsGrows) {
  Node& view = open("treasure");
  auto& panel = view.child("main").make<Clip>("jinengban_zhandoutexiaoxiugai");
  panel.setPosition(stage.size().width / 2 - 190, 300);
  panel.gotoAndStop("s1");
  Node& measure = panel.slot("lenNode");
  const float narrow = measure.scale().x;
  auto& frame = panel.make<Clip>("bishadh3_zhandoutexiaoxiugai");
  // The negative order puts the arrow behind the panel's other children.
  panel.add(std::make_unique<Clip>("jiantoudh3_zhandoutexiaoxiugai"), -100).setPosition(190, 80);
  frame.loop(35.0f, 1.0f);
  frame.loop(50.0f, 36.0f);
  for (int i = 1; i <= 3; ++i) {
    Node& slot = panel.slot("c" + std::to_string(i));
    auto& card = slot.make<SkillCardWidget>(Size{110, 150});
    card.setPicture(Pictures::icon("sword", 64));
    card.setCost(i);
    auto& health = slot.make<Clip>("xuetiao_zhandoutexiaoxiugai");
    health.setPosition(0, -96);
    // The three bars stand at 20, 40 and 60 percent.
    health.gotoAndStop(static_cast<float>(20 * i));
  }
  bool grown = false;
  // Growing is a stretch of frames of its own. At its end the panel jumps to the still frame with
  // three cards, otherwise it would play on.
  panel.atFrame("end:p1_3", [&] {
    panel.gotoAndStop("s3");
    grown = true;
  });
  panel.play("start:p1_3");
  // One second, or 24 frames, which has to be enough for the growth to end.
  for (int i = 0; i < 30; ++i) stage.step(1 / 30.0f);
  EXPECT_TRUE(grown);
  EXPECT_EQ(panel.currentFrame(), 3);
  EXPECT_GT(measure.scale().x, 3 * narrow);
  EXPECT_LE(frame.currentFrame(), 35);
  frame.setPosition(190, 80);
  savePicture("skills");
}

/// Without a graphics card, drawing goes on after the frame has ended. A screenshot must wait for that.
TEST(PlayingWindow, AScreenshotShowsAWholeFrame) {
  // Needed when this test runs outside of ctest, which sets this variable.
  setenv("SDL_VIDEODRIVER", "offscreen", 0);
  Window window({});
  Stage stage;
  for (int i = 0; i < 6; ++i) {
    // Six lights as large as the stage, all moving, make each frame slow to draw and different
    // from the one before.
    Node& light = stage.root().make<GlowLight>(Color::hex(i % 2 ? 0x4060FF : 0xFFB55A, 120));
    light.setSize(stage.size()).setPosition(stage.size().width / 2, stage.size().height / 2);
    light.run(repeatForever(sequence({moveBy(0.5f, {90, 60}), moveBy(0.5f, {-90, -60})})));
  }
  for (int frame = 1; frame <= 12; ++frame) {
    stage.step(1 / 30.0f);
    window.draw(stage);
    // Takes pictures only at frames 4, 8 and 12.
    if (frame % 4) continue;
    const Bitmap picture = window.screenshot();
    // If the first screenshot had caught an unfinished frame, the second would show more of it.
    // The comparison stands inside ASSERT_TRUE so that a failure doesn't print all the pixels.
    ASSERT_TRUE(picture.pixels == window.screenshot().pixels) << frame;
  }
}

}  // namespace
}  // namespace qel
