/*
 * Lets the player crack up to three eggs in order and shows the sum that comes out of each. A tap
 * leads to crack(), which checks the tries and the cost and asks the server; the answer goes to
 * open(), which plays the animation and then calls refresh(). _busy spans this whole path, so that
 * neither a second tap nor a refresh disturbs it. A table of chances is filled once on entry, and
 * a popup lists the rules from the activity's config. eggs() registers both views and uses the
 * same screen for two kinds of activity.
 */
#include <cmath>

#include "engine/Action.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/activity/ActivityPages.h"
#include "qel/gameplay/activity/ActivityView.h"
#include "qel/gameplay/activity/api.h"
#include "qel/gameplay/activity/model/GoldEggActivity.h"
#include "qel/gameplay/common/CostWidget.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/api.h"
#include "qel/gameplay/reward/model/Reward.h"
#include "qel/utils/Audio.h"

namespace qel {
namespace {

constexpr View<OpenActivity> kGoldEggView{"GoldEggView"};
struct GoldEggRules {
  // The keys of the texts that explain the rules.
  std::vector<std::string> descList;
};
constexpr Popup<GoldEggRules> kGoldEggRuleView{"GoldEggRuleView"};

/// The screen of GoldEggActivity: eggs to crack one after the other. Eggs that cost diamonds wear a hat.
class GoldEggMediator : public ActivityScreen {
 public:
  using ActivityScreen::ActivityScreen;
  void enterWithData(const OpenActivity& data);

 private:
  static constexpr int kEggs = 3;
  void refresh() override;
  void showTime() override { setText("time.text_time", timeLeft()); }
  void showOdds();
  void crack();
  void open(int egg, std::int64_t sum);
  const GoldEggActivity& eggs() const { return activityAs<GoldEggActivity>(); }
  Node& egg(int number) const { return child("main.egg_" + std::to_string(number)); }
  Button& button(int number) const { return view().child<Button>("main.btn_" + std::to_string(number)); }
  // True from the request until the animation has ended or the request has failed. Meanwhile
  // crack() and refresh() return at once.
  bool _busy = false;
};

void GoldEggMediator::enterWithData(const OpenActivity& data) {
  if (!begin<GoldEggActivity>(data)) return;
  showTopInfo(*this, activity()->getTitle(), {CurrencyIdKind::kDiamond, CurrencyIdKind::kGold});
  for (int number = 1; number <= kEggs; ++number) {
    // The number is not passed on, because crack() works it out from the count of opened eggs.
    onTap(button(number), [this] { crack(); });
    keep(button(number).refused().connect([this] { showTip(text("GoldEgg_Order")); }));
  }
  onTap("main.btn_rule", [this] {
    popup(kGoldEggRuleView, {readFields<std::vector<std::string>>(activity()->getActivityConfig()["desc"])});
  });
  // Called here and not in refresh(), because it adds rows and would add them again on each call.
  showOdds();
  refresh();
}

void GoldEggMediator::showOdds() {
  const Rewards inside = world().get<RewardSystem>().getContent(eggs().getReward());
  for (const GoldEggActivity::Chance& chance : eggs().getChances()) {
    Node& row = child("main.menu.odds").add(child("chance").clone()).setVisible(true);
    // The sum is the base amount times the factor of the chance: 100 with a factor of 5 shows 500.
    // Without content it is 0.
    row.child<Label>("sum").setText(GameStyle::amountText(inside.empty() ? 0 : inside[0].amount * chance.times));
    // The text gets a whole number, ten times the chance: 2.5 becomes 25. Rounding keeps a product
    // just below a whole number from losing one, as a plain cast would.
    row.child<Label>("odds").setText(
        text("GoldEgg_Odds", Value::map({{"num", static_cast<int>(std::lround(chance.chance * 10))}})));
  }
}

void GoldEggMediator::refresh() {
  // A refresh during the animation would change the eggs too early. It is not lost, because open()
  // calls refresh() at its end.
  if (_busy) return;
  const int opened = eggs().getOpened();
  for (int number = 1; number <= kEggs; ++number) {
    // An opened egg looks whole again after its animation, but has no button.
    button(number).setVisible(number > opened && number <= eggs().getAll());
    // The eggs must be cracked in order. With one opened and getAll() at 3, buttons 2 and 3 are
    // visible, but only 2 is enabled.
    button(number).setEnabled(number == opened + 1);
    if (number > 1) egg(number).child("cosy").setVisible(number > opened);
    if (number > 1)
      CostWidget::show(
          client(), button(number).child("cost"),
          {.id = std::string(CurrencyIdKind::kDiamond), .amount = eggs().getActivityConfig()["cost"].integer()});
  }
  egg(1).child("cracks").setVisible(opened == 0);
  egg(1).child("spoon").setVisible(opened == 0);
  setText("main.bubble.words", text(opened == 0 ? "GoldEgg_Bubble_1" : "GoldEgg_Bubble_2"));
}

void GoldEggMediator::crack() {
  if (_busy || !activity()) return;
  if (eggs().getFreeLeft() + eggs().getPayLeft() == 0) return;
  if (!get<BagSystem>().checkCostEnough(CurrencyIdKind::kDiamond, eggs().getCost(), Shortage::Source)) return;
  // Set before the request goes out, so that a second tap cannot send another one while the answer
  // is awaited.
  _busy = true;
  // Fixed before the request, because the count of opened eggs may already include this egg when
  // the answer arrives.
  const int number = eggs().getOpened() + 1;
  _system.requestDoActivity(_id, Value::map({{"doActivityType", BaseActivity::kClaim}}),
                            bind([this, number](const Value& answer) {
                              const auto rewards = readFields<Rewards>(answer["data"]["rewards"]);
                              open(number, rewards.empty() ? 0 : rewards[0].amount);
                            }),
                            bind([this] { _busy = false; }));
}

/// Plays the animation of an egg that the player cracks: its hat flies off, the egg is knocked three times, and the sum
/// appears.
void GoldEggMediator::open(int number, std::int64_t sum) {
  // Seconds that the hat flies, and that one knock takes.
  constexpr float kHat = 0.35f, kKnock = 0.14f;
  Node& node = egg(number);
  const float begins = number > 1 ? kHat : 0;
  // The hat goes back to its place once it is hidden, for the next day's egg.
  if (number > 1)
    node.child("cosy").run(
        sequence({together({moveBy(kHat, {60, 90}).eased(Ease::outQuad), rotateBy(kHat, 60), fadeTo(kHat, 0)}), hide(),
                  moveBy(0, {-60, -90}), rotateBy(0, -60), fadeTo(0, 255)}));
  node.child("egg").run(
      sequence({delay(begins), repeat(sequence({rotateBy(kKnock / 2, 5), rotateBy(kKnock / 2, -5)}), 3)}));
  // The knocks last 3 * 0.14 = 0.42 seconds. So the egg opens after 0.42 seconds if it is the
  // first, and after 0.77 if a hat has to fly off before.
  after(begins + 3 * kKnock, [this, &node, sum] {
    get<Audio>().play("Se_Alert_New_Reward");
    node.child("egg").setVisible(false);
    // Looked up with find(), because an egg may have no spoon or cracks.
    if (Node* spoon = node.find("spoon")) spoon->setVisible(false);
    if (Node* cracks = node.find("cracks")) cracks->setVisible(false);
    node.child("open").setVisible(true);
    node.child<Label>("open.sum").setText(GameStyle::amountText(sum));
    node.child("open").setScale(0.8f).run(scaleTo(0.25f, 1.0f).eased(Ease::outBack));
    setText("main.bubble.words", text("GoldEgg_Bubble_2"));
  });
  after(begins + 3 * kKnock + 1.6f, [this, &node] {
    node.child("open").setVisible(false);
    node.child("egg").setVisible(true);
    // Must come before refresh(), which does nothing while _busy is set. The activity may be gone
    // by now, so it is checked first.
    _busy = false;
    if (activity()) refresh();
  });
}

class GoldEggRuleMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const GoldEggRules& data) {
    for (const std::string& key : data.descList) {
      Node& line = view().child<ScrollView>("main.listview").content().add(child("text").clone()).setVisible(true);
      line.as<Label>().setText(text(key));
    }
  }
};

}  // namespace

namespace kinds {

void eggs(Client& client) {
  client.views().add<GoldEggMediator>(kGoldEggView, "asset/ui/GoldEggView.csb", {"Act_Egg"});
  client.views().add<GoldEggRuleMediator>(kGoldEggRuleView, "asset/ui/GoldEggRuleView.csb",
                                          {{"GoldEgg_Rule_1", "GoldEgg_Rule_2", "GoldEgg_Rule_3"}});
  for (const char* ui : {"GOLD_EGG", "DIAMOND_EGG"}) client.get<ActivityPages>().add(ui, kGoldEggView);
}

}  // namespace kinds
}  // namespace qel
