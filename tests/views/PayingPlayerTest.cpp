#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <map>
#include <regex>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "common/Log.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Tab.h"
#include "protocol/develop.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/battle/view/api.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/PriceGuard.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/setting/api.h"
#include "qel/launch/api.h"
#include "story/StoryAgent.h"
#include "story/StoryDirector.h"
#include "support/ExperiencedPlayer.h"
#include "views/Moments.h"
#include "views/Touch.h"
#include "views/WantedViews.h"

namespace qel {
namespace {

/// Whether a text has this number, written as amounts are.
bool says(const std::string& words, std::int64_t number) {
  return std::regex_search(words, std::regex("(^|\\D)" + GameStyle::amountText(number) + "(?!\\d)"));
}

/// Ann can pay everything. On every view she taps each costly button three times, and everything else once.
class PayingPlayer {
 public:
  void visit(const ViewInfo& view) {
    const moments::Moment* moment = moments::find(view.name);
    // Some taps close the view, keep it busy or begin a battle. So she comes back until nothing is left to tap.
    constexpr int kVisits = 12;
    for (int visits = 0; visits < kVisits; ++visits) {
      refill();
      _ann.client().switchScene(kEmptyScene);
      _ann.run(1).hand().waitUntilStill();
      moments::open(_ann, view, moment);
      _ann.run(0.5).client().get<StoryDirector>().getStoryAgent().stop();
      const int before = _taps;
      tapAll(view.name);
      if (moment && moment->leave) moment->leave(_ann);
      if (_taps == before) return;
    }
  }
  Client& client() { return _ann.client(); }
  int paid() const { return _paid; }

 private:
  using Possessions = std::map<std::string, std::int64_t>;

  void refill() {
    // The stamina of a battle that was left comes back with this request, and not later while she pays.
    _ann.server().request(_ann.client().roleId(), kRequestPlayerInfo);
    // So much stamina that none recovers by itself, but not too much to buy some. IR_Vigour is set to 0, because the
    // adventure uses it up by itself.
    for (const std::string& id : testConfig().getKeysOfTable("Item")) {
      const bool isMoney = id.starts_with("IR_") && id != CurrencyIdKind::kPower;
      _ann.player().set("player.bag." + id + ".count", id == CurrencyIdKind::kVigour ? 0 : isMoney ? 2'000'000 : 400);
    }
    // Ann may have reset a hero, so all of them get their level back.
    for (const std::string& hero : _ann.player().world().get<HeroList>().getOwnHeroIds())
      _ann.player().set(protocol::develop::heroPath(hero, "level"), 50);
  }

  /// Taps everything on a view, until nothing is left or a tap has led elsewhere.
  void tapAll(const std::string& view) {
    constexpr int kSteps = 100;
    for (int steps = 0; steps < kSteps && _ann.client().scene().getViewName() == kEmptyScene; ++steps) {
      const bool isThere = _ann.viewName() == view;
      if ((isThere || touch::seesPopup(_ann)) && tapNext(view)) continue;
      if (isThere || _ann.viewName() == kEmptyScene) return;
      _ann.client().stage().key(Key::Back);
      _ann.run(0.5).hand().waitUntilStill();
    }
  }

  /// Taps what was tapped least. Costly buttons come first, because other taps may change their prices.
  bool tapNext(const std::string& view) {
    std::vector<Node*> targets;
    collect(touch::top(_ann), _ann.viewName() == view, targets);
    const auto taps = [&](const Node* target) -> int& { return _tapped[view + touch::nameOf(*target)]; };
    std::erase_if(targets, [&](const Node* target) { return taps(target) >= (target->costly() ? 3 : 1); });
    if (targets.empty()) return false;
    Node& next = **std::ranges::min_element(
        targets, {}, [&](const Node* target) { return std::pair(taps(target), !target->costly()); });
    ++taps(&next), ++_taps;
    tap(view, next);
    return true;
  }

  /// Collects what can be tapped. In a popup over the view only costly buttons count, because the popup is also visited
  /// itself.
  static void collect(Node& node, bool all, std::vector<Node*>& targets) {
    if (!node.visible() || !node.touchable()) return;
    const auto* button = dynamic_cast<Button*>(&node);
    const bool leaves = button && (button->style() == Button::Style::Back || button->style() == Button::Style::Close);
    if ((node.costly() || all) && !leaves && (node.hasTouchListeners() || dynamic_cast<Tab*>(&node)))
      targets.push_back(&node);
    for (const auto& child : node.children()) collect(*child, all, targets);
  }

  void tap(const std::string& view, Node& target) {
    const std::string button = view + ": " + pathOf(target) + " \"" + touch::wordsOn(target) + "\"",
                      window = touch::wordsOn(touch::top(_ann));
    Amounts price;
    for (const auto& child : target.children())
      if (const auto* guard = dynamic_cast<const PriceGuard*>(child.get())) price = guard->price();
    Possessions taken = possessions();
    touch::press(_ann, target);
    if (Node* yes = _ann.hand().find("PriceYes")) _ann.run(0.5), touch::press(_ann, *yes);
    for (const auto& [id, held] : possessions()) taken[id] -= held;

    if (std::ranges::all_of(taken, [](const auto& one) { return one.second == 0; })) return;
    _paid += std::ranges::any_of(taken, [](const auto& one) { return one.second > 0; });
    for (const auto& [id, amount] : price) {
      // A bet may bring back more than it costs, and a sweep may bring a new level with stamina.
      const bool givesBack = taken[id] < 0 || (id == CurrencyIdKind::kPower && taken[id] < amount);
      if (taken[id] != amount && !givesBack)
        ADD_FAILURE() << button << " says " << amount << " " << id << " and takes " << taken[id];
    }
    for (const auto& [id, amount] : taken) {
      // For a whole set of equipment the materials are not listed, only the currencies.
      if (amount <= 0 || !id.starts_with("IR_") || std::ranges::count(price, id, &Amount::id) > 0) continue;
      if (!price.empty() || (amount > 1 && !says(window, amount)))
        ADD_FAILURE() << button << " takes " << amount << " " << id << ", which stands nowhere";
    }
  }

  Possessions possessions() {
    Possessions all;
    const Bag& bag = _ann.player().world().get<Bag>();
    for (const auto& [id, entry] : bag.entries()) all[id] = bag.count(id);
    return all;
  }

  static constexpr std::string_view kEmptyScene = "testScene";
  ExperiencedPlayer _ann;
  std::map<std::string, int> _tapped;
  int _taps = 0, _paid = 0;
};

TEST(PayingPlayer, PaysWhatTheButtonsShow) {
  Log::setSink([](LogLevel, std::string_view, std::string_view) {});
  // Left out: the battle is no shop, the login screens and the settings lead out of the game, and in auto chess the
  // price is known only to the view below the popup.
  const std::set<std::string_view> others{kBattleView.name, kLoginView.name, kGameUpdateView.name, kSettingView.name,
                                          "BattleChessBuyCardTipView"};
  PayingPlayer ann;
  for (const ViewInfo* view : wantedViews(ann.client()))
    if (!others.contains(view->name)) ann.visit(*view);
  Log::setSink({});
  if (!std::getenv("QEL_VIEW")) EXPECT_GT(ann.paid(), 250) << "she found hardly anything to pay for";
}

}  // namespace
}  // namespace qel
