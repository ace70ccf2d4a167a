/*
 * Shows the exchanges of an activity as rows in a scroll list and sends swaps and reminder taps
 * through act(). enterWithData() builds the rows once, in the order of getSortExchangeList(), and
 * refresh() then rewrites their state from the model. _rows joins the two: it pairs an exchange's
 * id with its node, so a row finds its data by id whatever the model's order is by then. A swap
 * goes from the tap through the answer to a short animation, during which _busy holds back further
 * swaps, and ends in showRewardView().
 */
#include "engine/Action.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"
#include "legs/DateText.h"
#include "legs/TimeUtil.h"
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/activity/ActivityPages.h"
#include "qel/gameplay/activity/ActivityView.h"
#include "qel/gameplay/activity/api.h"
#include "qel/gameplay/activity/model/ExchangeActivity.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/BagSystem.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/bag/Bag.h"

namespace qel {
namespace {

constexpr View<OpenActivity> kExchangeActivityView{"ExchangeActivityView"};

/// The screen of ExchangeActivity. Each exchange is a row: the items that the player gives, a mirror, and the items
/// that he gets.
class ExchangeActivityMediator : public ActivityScreen {
 public:
  using ActivityScreen::ActivityScreen;
  void enterWithData(const OpenActivity& data);

 private:
  void refresh() override;
  void showTime() override { setText("panel_desc.time", timeLeft()); }
  void addRow(const ExchangeActivity::Exchange& exchange);
  void swap(const std::string& id, Node& row);
  void tellWhyNot(const std::string& id);

  const ExchangeActivity& mirrors() const { return activityAs<ExchangeActivity>(); }
  // The ids of all exchanges with their rows on the screen. Their order doesn't change while the screen is open.
  std::vector<std::pair<std::string, Node*>> _rows;
  // Whether the animation of an exchange runs. Until it ends, taps are ignored.
  bool _busy = false;
};

void ExchangeActivityMediator::enterWithData(const OpenActivity& data) {
  // When begin() fails, nothing is built and _rows stays empty, so refresh() has nothing to do.
  if (!begin<ExchangeActivity>(data)) return;
  showTopInfo(*this, activity()->getTitle(), {CurrencyIdKind::kActivity, CurrencyIdKind::kDiamond});
  // The activity's times are in milliseconds and are cut to whole seconds here: 1700000000500
  // becomes 1700000000.
  const auto day = [](std::int64_t ms) { return TimeUtil::localDate(dates::kMoment, ms / 1000); };
  setText("panel_desc.desc",
          activity()->getDesc() + (activity()->getDailyReset() ? " " + text("Activity_AnewEachDay") : ""));
  setText("panel_desc.when", day(activity()->getStartTime()) + " – " + day(activity()->getEndTime()));
  for (const ExchangeActivity::Exchange* exchange : mirrors().getSortExchangeList()) addRow(*exchange);
  refresh();
}

void ExchangeActivityMediator::addRow(const ExchangeActivity::Exchange& exchange) {
  Node& row = view().child<ScrollView>("list").content().add(child("exchange").clone());
  row.setName(exchange.id).setVisible(true);
  _rows.emplace_back(exchange.id, &row);
  for (const Amount& cost : readFields<Amounts>((*exchange.config)["Cost"]))
    row.child("costs").add(get<IconFactory>().createIcon(cost.id, cost.amount, {.size = 84}));
  get<IconFactory>().fill(row.child("rewards"),
                          world().get<RewardSystem>().getContent((*exchange.config)["Reward"].view()), {.size = 72});
  // The handlers copy the id but hold the row by reference, so a row has to stay in the list as
  // long as it can be tapped.
  onTap(row.child("btn_swap"), [this, &row, id = exchange.id] { swap(id, row); });
  // refresh() disables the button when the exchange isn't possible, so the reason is told through
  // refused() and not through the tap handler above.
  keep(row.child<Button>("btn_swap").refused().connect([this, id = exchange.id] { tellWhyNot(id); }));
  onTap(row.child("btn_remind"), [this, id = exchange.id] {
    act(ExchangeActivity::kRemind, Value::map({{"exchangeId", id}}));
  });
}

void ExchangeActivityMediator::refresh() {
  for (const auto& [id, row] : _rows) {
    const ExchangeActivity::Exchange& exchange = *mirrors().getExchangeDataById(id);
    const bool possible = mirrors().isPossible(exchange);
    row->child("mirror").setVisible(possible);
    row->child("dull").setVisible(!possible);
    row->child<Button>("btn_swap").setEnabled(possible);
    row->child<Label>("left").setText(text("Shop_Left", Value::map({{"num", exchange.amount}})));
    row->child("btn_remind").setVisible(exchange.amount > 0);
    row->child("btn_remind.on").setVisible(exchange.isRemind);
    row->child("btn_remind.off").setVisible(!exchange.isRemind);
  }
}

void ExchangeActivityMediator::tellWhyNot(const std::string& id) {
  const ExchangeActivity::Exchange& exchange = *mirrors().getExchangeDataById(id);
  // Being sold out is checked first: a player who has all the costs would get no reason from the
  // check below.
  if (exchange.amount == 0) return showTip(text("Shop_SoldOut"));
  get<BagSystem>().checkCostEnough(readFields<Amounts>((*exchange.config)["Cost"]), Shortage::Tip);
}

void ExchangeActivityMediator::swap(const std::string& id, Node& row) {
  if (_busy) return;
  act(ExchangeActivity::kSwap, Value::map({{"exchangeId", id}}), [this, &row](const Value& answer) {
    // What the player gives slides into the mirror before the reward is shown.
    _busy = true;
    Node& thing = row.child("costs");
    const Vec2 place = thing.position();
    // The costs reach the mirror invisible after 0.3 s, jump back to `place` and fade in there for
    // 0.2 s. `place` has to be read before the run starts, while they are still at rest.
    thing.run(sequence({together({moveTo(0.3f, row.child("mirror").position()).eased(Ease::inSine), fadeTo(0.3f, 0)}),
                        moveTo(0, place), fadeTo(0.2f, 255)}));
    // After 0.35 s the costs are already back at `place`, so the next swap reads the right
    // position, although the fade-in lasts until 0.5 s. The answer is copied because this runs
    // after the callback has returned.
    after(0.35f, [this, answer] {
      _busy = false;
      showRewardView(answer);
    });
  });
}

}  // namespace

namespace kinds {

void exchange(Client& client) {
  client.views().add<ExchangeActivityMediator>(kExchangeActivityView, "asset/ui/ExchangeActivityView.csb",
                                               {"Act_Exchange"});
  client.get<ActivityPages>().add("Exchange", kExchangeActivityView);
}

}  // namespace kinds
}  // namespace qel
