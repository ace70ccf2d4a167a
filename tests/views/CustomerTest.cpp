#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <map>
#include <regex>
#include <string>
#include <utility>
#include <vector>

#include "common/Log.h"
#include "engine/Note.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Tab.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/base/ViewRegistry.h"
#include "qel/battle/view/api.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/PriceGuard.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/launch/api.h"
#include "story/StoryAgent.h"
#include "story/StoryDirector.h"
#include "support/GrownUp.h"
#include "views/Moments.h"
#include "views/Touch.h"

namespace qel {
namespace {

bool says(const std::string& words, std::int64_t number) {
  return std::regex_search(words, std::regex("(^|\\D)" + GameStyle::amountText(number) + "(?!\\d)"));
}

bool showsPrice(const Node& node) {
  return node.costly() || Note<Amount>::find(node) ||
         std::ranges::any_of(node.children(), [](const auto& child) { return showsPrice(*child); });
}

/// Ann can pay everything. Where a price is shown, on whatever page, she taps three times whatever costs something, and
/// all around it once.
class Customer {
 public:
  void visit(const ViewInfo& view) {
    const moments::Moment* moment = moments::find(view.name);
    // Some taps close the screen, keep it busy, or begin a fight: she comes back until nothing is left.
    constexpr int kVisits = 12;
    for (int visits = 0; visits < kVisits; ++visits) {
      getRich();
      _ann.client().switchScene(kEmptyScene);
      _ann.run(1).hand().waitUntilStill();
      moments::open(_ann, view, moment);
      _ann.run(0.5).client().get<StoryDirector>().getStoryAgent().stop();
      const bool isDone = (visits == 0 && !findsPrice()) || !tapAll(view.name);
      if (moment && moment->leave) moment->leave(_ann);
      if (isDone) return;
    }
  }
  std::vector<const ViewInfo*> views() { return _ann.client().views().all(); }
  int paid() const { return _paid; }

 private:
  using Purse = std::map<std::string, std::int64_t>;

  void getRich() {
    // A fight that was left gives its Pep back now, not while she pays.
    _ann.server().request(_ann.client().roleId(), kRequestPlayerInfo);
    for (const std::string& id : testConfig().getKeysOfTable("Item"))
      _ann.player().set("player.bag." + id + ".count", id == CurrencyIdKind::kPower ? 30
                                                       : id.starts_with("IR_")      ? 2'000'000
                                                                                    : 400);
  }

  /// It may lie behind a tab.
  bool findsPrice() {
    if (showsPrice(touch::top(_ann))) return true;
    const std::string here = _ann.viewName();
    for (std::size_t i = 0; i < touch::tabsIn(touch::top(_ann)).size(); ++i) {
      touch::press(_ann, *touch::tabsIn(touch::top(_ann))[i]);
      if (_ann.viewName() != here) return false;
      if (showsPrice(touch::top(_ann))) return true;
    }
    return false;
  }

  /// As far as nothing leads her away. Answers whether there was anything.
  bool tapAll(const std::string& view) {
    constexpr int kSteps = 100;
    int taps = 0;
    for (int steps = 0; steps < kSteps && _ann.client().scene().getViewName() == kEmptyScene; ++steps) {
      const bool isThere = _ann.viewName() == view;
      if ((isThere || touch::seesPopup(_ann)) && tapNext(view))
        ++taps;
      else if (isThere || _ann.viewName() == kEmptyScene)
        break;
      else
        _ann.client().stage().key(Key::Back), _ann.run(0.5).hand().waitUntilStill();
    }
    return taps > 0;
  }

  /// Whatever was tapped least; what costs something comes before all that may change its price.
  bool tapNext(const std::string& view) {
    std::vector<Node*> targets;
    collect(touch::top(_ann), _ann.viewName() == view, targets);
    const auto taps = [&](const Node* target) -> int& { return _taps[view + touch::nameOf(*target)]; };
    std::erase_if(targets, [&](const Node* target) { return taps(target) >= (target->costly() ? 3 : 1); });
    if (targets.empty()) return false;
    Node& next = **std::ranges::min_element(
        targets, {}, [&](const Node* target) { return std::pair(taps(target), !target->costly()); });
    ++taps(&next);
    tap(view, next);
    return true;
  }

  /// In a window that has come up only what costs something: the rest is tapped when it is visited itself.
  static void collect(Node& node, bool all, std::vector<Node*>& targets) {
    if (!node.visible() || !node.touchable()) return;
    const auto* button = dynamic_cast<Button*>(&node);
    const bool leaves = button && (button->rank() == Button::Rank::Back || button->rank() == Button::Rank::Close);
    if ((node.costly() || all) && !leaves && (node.listened() || dynamic_cast<Tab*>(&node))) targets.push_back(&node);
    for (const auto& child : node.children()) collect(*child, all, targets);
  }

  void tap(const std::string& view, Node& target) {
    const std::string button = view + ": " + pathOf(target) + " \"" + touch::wordsOn(target) + "\"",
                      window = touch::wordsOn(touch::top(_ann));
    Amounts price;
    for (const auto& child : target.children())
      if (const auto* guard = dynamic_cast<const PriceGuard*>(child.get())) price = guard->price();
    Purse taken = purse();
    touch::press(_ann, target);
    if (Node* yes = _ann.hand().find("PriceYes")) _ann.run(0.5), touch::press(_ann, *yes);
    for (const auto& [id, held] : purse()) taken[id] -= held;

    // Pep comes by itself.
    const auto isDeal = [](const auto& one) {
      return one.second > 0 || (one.second < 0 && one.first != CurrencyIdKind::kPower);
    };
    if (std::ranges::none_of(taken, isDeal)) return;
    _paid += std::ranges::any_of(taken, [](const auto& one) { return one.second > 0; });
    for (const auto& [id, amount] : price)
      // A wager may bring back more than it took.
      if (taken[id] >= 0 && taken[id] != amount)
        ADD_FAILURE() << button << " says " << amount << " " << id << " and takes " << taken[id];
    for (const auto& [id, amount] : taken) {
      // Whoever sews a whole costume reads no list of threads.
      if (amount <= 0 || !id.starts_with("IR_") || std::ranges::count(price, id, &Amount::id) > 0) continue;
      if (!price.empty() || (amount > 1 && !says(window, amount)))
        ADD_FAILURE() << button << " takes " << amount << " " << id << ", which stands nowhere";
    }
  }

  Purse purse() {
    Purse all;
    const Bag& bag = _ann.player().world().get<Bag>();
    for (const auto& [id, entry] : bag.entries()) all[id] = bag.count(id);
    return all;
  }

  static constexpr std::string_view kEmptyScene = "testScene";
  GrownUp _ann;
  std::map<std::string, int> _taps;
  int _paid = 0;
};

/// QEL_VIEW=ShopMainView sends her there alone.
TEST(Customer, PaysWhatStandsThere) {
  Log::setSink([](LogLevel, std::string_view, std::string_view) {});
  Customer ann;
  const char* only = std::getenv("QEL_VIEW");
  for (const ViewInfo* view : ann.views())
    // A fight is no shop, the entrance asks who is there, and Cork Chess tells its window the price.
    if ((view->kind == ViewKind::Area || view->kind == ViewKind::Popup) && view->name != kBattleView.name &&
        view->name != kLoginView.name && view->name != kGameUpdateView.name &&
        view->name != "BattleChessBuyCardTipView" && (!only || view->name == only))
      ann.visit(*view);
  Log::setSink({});
  if (!only) EXPECT_GT(ann.paid(), 200) << "she found hardly anything to pay for";
}

}  // namespace
}  // namespace qel
