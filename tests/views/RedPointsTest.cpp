#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "common/Log.h"
#include "engine/widgets/Cell.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/home/api.h"
#include "qel/gameplay/home/view/MoreEntrancesMediator.h"
#include "support/AutoBattle.h"
#include "support/ButtonsOf.h"
#include "support/HasRedPoint.h"
#include "support/WonUpTo.h"
#include "views/Touch.h"

namespace qel {
namespace {

/// A player of this level who has not claimed the rewards of the maps that he has won.
NewPlayer playerOfLevel(int level) {
  return newPlayer().with("player.level", level).with(wonUpTo("M02P08")).with(wonUpTo("M02H01"));
}

/// Ann follows every red point, and there taps the most prominent buttons.
class RedPointFollower {
 public:
  explicit RedPointFollower(int level) : _ann(playerOfLevel(level)) {
    setAutoBattle(_ann, true);
    goHome();
  }

  /// Follows each red point of a view up to three times, because there may be several things to do. Returns whether the
  /// view still has red points.
  bool visit() {
    const std::string here = _ann.viewName();
    const Value had = playerData();
    // These views have only entrances.
    const bool isFoyer = here == kHomeView.name || here == kMoreEntrancesView.name;
    if (!isFoyer) tapButtons();
    constexpr int kTimes = 3;
    std::map<std::string, int> followed;
    while (_ann.viewName() == here && !testing::Test::HasFailure()) {
      const auto all = points();
      const auto next = std::ranges::min_element(all, {}, [&](const auto& point) { return followed[point.first]; });
      if (next == all.end() || followed[next->first] == kTimes) break;
      const std::string name = next->first;
      const std::string why = follow(*next->second);
      _followed.insert(name);
      if (++followed[name] == kTimes && !why.empty() && points().contains(name) && !testing::Test::HasFailure())
        ADD_FAILURE() << name << " stays red, though " << why;
    }
    // A red point may have led to another page of this view, so try the buttons there.
    if (_ann.viewName() == here && playerData() == had && !isFoyer) tapButtons();
    return !points().empty();
  }
  /// Takes all items and currencies away, so that nothing can be raised any more.
  void spendAll() {
    for (const std::string& id : testConfig().getKeysOfTable("Item"))
      if (_ann.player().world().get<Bag>().count(id) > 0) _ann.player().set("player.bag." + id + ".count", 0);
    _ann.run(0.5);
  }
  /// How many different red points were followed.
  std::size_t followed() const { return _followed.size(); }

 private:
  struct Place {
    std::string view;
    bool isPopup;
  };
  Place place() { return {_ann.viewName(), touch::seesPopup(_ann)}; }
  Value playerData() { return _ann.player().at("player"); }

  /// Follows a red point. Returns why it should have disappeared, or "" when it may stay.
  std::string follow(Node& point) {
    const Place here = place();
    const Value had = playerData();
    press(point);
    const bool gave = playerData() != had;
    const Place there = place();
    if (there.view == here.view) return "";
    const bool isStillRed = visit();
    leaveTo(here);
    if (playerData() == had) return "nothing can be done in " + there.view;
    // The point may stay red after a reward: there may be several free recruits, and popups give one thing at a time.
    return !isStillRed && !gave && !there.isPopup ? "nothing is red in " + there.view : "";
  }

  /// Taps one button after another, until a tap has changed the player's data.
  void tapButtons(int deeper = 3) {
    const Place here = place();
    const Value had = playerData();
    for (std::size_t i = 0; playerData() == had && _ann.viewName() == here.view; ++i) {
      const std::vector<Button*> buttons = buttonsToTry();
      if (i >= buttons.size()) return;
      press(*buttons[i]);
      if (playerData() == had && _ann.viewName() != here.view && touch::seesPopup(_ann) && deeper > 0)
        tapButtons(deeper - 1);
      leaveTo(here);
    }
  }
  /// The buttons to try, the most prominent first. In a popup something may have to be chosen before.
  std::vector<Button*> buttonsToTry() {
    std::vector<Button*> all = buttonsOf(touch::top(_ann)), buttonsToTry;
    const auto add = [&](Button::Style style, std::size_t most) {
      for (Button* button : all)
        if (button->style() == style && most-- > 0) buttonsToTry.push_back(button);
    };
    if (touch::seesPopup(_ann)) add(Button::Style::Bare, 1);
    add(Button::Style::Main, all.size());
    add(Button::Style::Plain, all.size());
    return buttonsToTry;
  }

  std::map<std::string, Node*> points() {
    std::map<std::string, Node*> all;
    collect(touch::top(_ann), all);
    return all;
  }
  static void collect(Node& node, std::map<std::string, Node*>& points) {
    if (!node.visible() || !node.touchable()) return;
    const auto* cell = dynamic_cast<Cell*>(&node);
    if (hasRedPoint(node) || (cell && cell->redPoint())) points.emplace(touch::nameOf(node), &node);
    for (const auto& child : node.children()) collect(*child, points);
  }

  void press(Node& node) {
    touch::press(_ann, node);
    // Wait for the battle, which is played automatically.
    const auto fights = [this] { return _ann.client().scene().getViewName() == "battleScene"; };
    for (int i = 0; i < 60 && fights() && !touch::seesPopup(_ann); ++i) _ann.run(2);
  }
  void leaveTo(const Place& place) {
    const auto isThere = [&] {
      // The popup may have closed by itself.
      return _ann.viewName() == place.view || _ann.viewName() == kHomeView.name ||
             (place.isPopup && !touch::seesPopup(_ann));
    };
    for (int i = 0; i < 8 && !isThere(); ++i) {
      _ann.client().stage().key(Key::Back);
      _ann.run(0.5).hand().waitUntilStill();
    }
    // Some questions can't be closed with Back.
    if (!isThere()) goHome();
  }
  void goHome() {
    _ann.client().switchScene("mainScene");
    _ann.run(3).open(kHomeView).run(2);
  }

  TestClient _ann;
  std::set<std::string> _followed;
};

TEST(RedPoints, DisappearWhenTheyAreFollowed) {
  Log::setSink([](LogLevel, std::string_view, std::string_view) {});
  // Closed: minigames, which need a player's hand, and the daily stages, whose red point stays until the last try.
  ChangedFields closed;
  for (const char* door : {"Stage_Practice", "Club_Game", "AutoChess", "StageSp_Entrance"})
    closed.set("UnlockSystem", door, "Condition", Value::map({{"LEVEL", 99}}));
  for (const int level : {12, 36, 60}) {
    SCOPED_TRACE("at level " + std::to_string(level));
    RedPointFollower ann(level);
    ann.visit();
    // Red points for things that can be bought stay as long as there is money.
    ann.spendAll();
    ann.visit();
    if (HasFailure()) break;
    EXPECT_GT(ann.followed(), 50u) << "hardly anything called her";
  }
  Log::setSink({});
}

}  // namespace
}  // namespace qel
