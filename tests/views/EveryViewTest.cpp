#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <iterator>

#include "app/Monkey.h"
#include "common/Log.h"
#include "engine/LayoutFaults.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Tab.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelAreaViewMediator.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/base/ViewRegistry.h"
#include "story/StoryAgent.h"
#include "story/StoryDirector.h"
#include "support/DeadButtons.h"
#include "support/GrownUp.h"
#include "support/LongTexts.h"
#include "support/TestClient.h"

namespace qel {
namespace {

const char* setting(const char* name) {
  const char* value = std::getenv(name);
  return value && *value ? value : nullptr;
}

/// QEL_VIEW may name several: "bagView,shopView".
bool isWanted(const std::string& view) {
  const char* only = setting("QEL_VIEW");
  return !only || ("," + std::string(only) + ",").find("," + view + ",") != std::string::npos;
}

struct Screen {
  const char* name;
  Size size;
  bool longTexts = false;
  /// Of a player to whom everything is open, and who has what each feature's requests need: more buttons, longer lists.
  bool grownUp = false;
};
void PrintTo(const Screen& screen, std::ostream* out) { *out << screen.name; }

/// Opens every view with its sample data, on a small and on a wide screen, and with long texts. A warning in the log is
/// a fault, and so are a text without a wording, a text that is cut off, a button outside the screen or out of reach.
/// What lies behind tabs is looked at, too.
///
/// QEL_PICTURES=folder writes what they look like, QEL_VIEW=name,name only those.
class EveryView : public testing::TestWithParam<Screen> {
 protected:
  void lookAt(const Node& node, const std::string& view) {
    if (!node.visible()) return;
    const std::string text = node.shownText();
    const bool key = text.size() > 3 && text.find(' ') == std::string::npos && text.find('_') != std::string::npos;
    EXPECT_FALSE(key) << view << " shows a text without a wording: " << text;
    for (const auto& child : node.children()) lookAt(*child, view);
  }

  void open(TestClient& player, const ViewInfo& info) {
    // It shows what the server answers.
    if (info.tryEnter) {
      info.tryEnter(player.client(), Value::map(), [] {});
      player.run(1);
    }
    QelSceneMediator& scene = player.client().scene();
    const bool popup = info.kind == ViewKind::Popup;
    // It may have asked something first.
    if (!popup) scene.popups().closeAllPopups();
    const auto picture = [&](const std::string& page = "") {
      if (const char* folder = setting("QEL_PICTURES"))
        player.picture(std::string(folder) + "/" + info.name + page + "-" + GetParam().name + ".png");
    };
    player.open(info.name);
    player.run(1);
    // Some are over soon.
    if (popup) picture();
    player.run(1);
    lookAt(player.client().stage().root(), info.name);
    const auto view = [&]() -> Node& {
      return popup && scene.popups().top() ? scene.popups().top()->view()
             : scene.topView()             ? scene.topView()->view()
                                           : scene.view();
    };
    for (const std::string& fault : findLayoutFaults(view())) ADD_FAILURE() << info.name << ": " << fault;
    if (!popup || scene.popups().top()) picture();
    // Now with a finger, once whatever opened by itself is gone.
    player.client().get<StoryDirector>().getStoryAgent().stop();
    for (int i = 0; i < 4 && !popup && scene.popups().top(); ++i) {
      scene.popups().closeAllPopups();
      player.run(1);
    }
    if (!popup && (scene.popups().top() || player.viewName() != info.name)) return;
    for (const std::string& fault : findDeadButtons(player, view())) ADD_FAILURE() << info.name << ": " << fault;

    // Tapping one may make them anew.
    for (std::size_t i = 0; GetParam().grownUp && i < tabsIn(view()).size(); ++i) {
      const Tab& tab = *tabsIn(view())[i];
      const Vec2 at = tab.worldBounds().center();
      // Some lie further along their list.
      if (tab.open() || !Rect{0, 0, GetParam().size.width, GetParam().size.height}.contains(at)) continue;
      const std::string page = "-tab" + std::to_string(i + 1);
      player.hand().tap(at);
      player.run(1);
      if (!popup) scene.popups().closeAllPopups();
      if (player.viewName() != info.name) return;
      lookAt(player.client().stage().root(), info.name + page);
      for (const std::string& fault : findLayoutFaults(view())) ADD_FAILURE() << info.name << page << ": " << fault;
      picture(page);
    }
  }

  static std::vector<const Tab*> tabsIn(const Node& node) {
    std::vector<const Tab*> found;
    if (!node.visible()) return found;
    if (const auto* tab = dynamic_cast<const Tab*>(&node)) found.push_back(tab);
    for (const auto& child : node.children()) std::ranges::copy(tabsIn(*child), std::back_inserter(found));
    return found;
  }
};

TEST_P(EveryView, OpensWithItsSample) {
  TestOptions options;
  options.screen = GetParam().size;
  if (GetParam().longTexts) options.strings = &longTexts();
  // Else its popups show nothing.
  const NewPlayer newcomer = newPlayer().with("player.develop.souls.1001.level", 3);
  const auto client =
      GetParam().grownUp ? std::make_unique<GrownUp>(options) : std::make_unique<TestClient>(newcomer, options);
  TestClient& player = *client;
  std::string current;
  Log::setSink([&](LogLevel level, std::string_view, std::string_view line) {
    if (level >= LogLevel::Warn) ADD_FAILURE() << current << ": " << line;
  });
  QelSceneMediator& scene = player.client().scene();
  for (const ViewInfo* info : player.client().views().all()) {
    // Pages are seen inside their hosts.
    if (info->kind == ViewKind::Scene || info->kind == ViewKind::Page || !isWanted(info->name)) continue;
    current = info->name;
    const std::size_t before = scene.getViewStackSize();
    try {
      open(player, *info);
    } catch (const std::exception& error) {
      ADD_FAILURE() << current << ": " << error.what();
    }
    while (scene.getViewStackSize() > before) {
      scene.topView()->dismiss();
      player.run(1);
    }
    scene.popups().closeAllPopups();
    // Some begin one
    player.client().get<StoryDirector>().getStoryAgent().stop();
  }
  Log::setSink({});
}

TEST(EveryViewAlone, SurvivesRandomTapsALostConnectionAndAReboot) {
  std::vector<std::string> names;
  for (TestClient first; const ViewInfo* info : first.client().views().all())
    if ((info->kind == ViewKind::Area || info->kind == ViewKind::Popup) && isWanted(info->name))
      names.push_back(info->name);
  std::uint64_t seed = 0;
  for (const std::string& name : names) {
    SCOPED_TRACE(name);
    std::string last;
    TestClient player;
    try {
      player.open(name);
      Monkey monkey(player.hand(), ++seed, [&last](const std::string& deed) { last = deed; });
      monkey.play(20);
      // Wherever that has led: in the middle of a movement, of a request, of a battle.
      last = "a lost connection";
      player.breakConnection();
      monkey.play(20);
      last = "a reboot";
      player.client().reboot();
      player.run(0.5);
      EXPECT_TRUE(player.client().hasScene());
    } catch (const std::exception& error) {
      ADD_FAILURE() << "after \"" << last << "\": " << error.what();
    }
  }
}

TEST(Links, OpenSomething) {
  TestClient player;
  for (const auto& [link, place] : player.client().views().deadLinks(testConfig()))
    ADD_FAILURE() << place << " has the link " << link;
}

TEST(Music, BelongsToViewsThatExist) {
  TestClient player;
  for (const std::string& view : testConfig().getKeysOfTable("ViewMusic"))
    EXPECT_TRUE(player.client().views().find(view)) << view;
}

INSTANTIATE_TEST_SUITE_P(Screens, EveryView,
                         testing::Values(Screen{"small", {1136, 640}}, Screen{"wide", {1386, 640}, false, true},
                                         Screen{"tall", {1136, 852}, false, true}, Screen{"long", {1136, 640}, true},
                                         Screen{"grownUp", {1136, 640}, false, true},
                                         Screen{"grownLong", {1136, 640}, true, true}),
                         [](const auto& info) { return info.param.name; });

}  // namespace
}  // namespace qel
