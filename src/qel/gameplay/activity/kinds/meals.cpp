/*
 * Shows the free meals of an activity as hatches and lets the player eat an open one or buy back a
 * missed one. A Board keeps the state that was last drawn. showTime() compares it with the state
 * by the clock, and on a difference calls refresh(), which stores and draws the new states and
 * calls showTime() again for the texts. Taps go through tap(), which picks eat(), offerMissed() or
 * a tip by the drawn state. Both eating and buying check for room before the request and end in
 * fly().
 */
#include <tuple>

#include "common/Number.h"
#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "legs/TimeUtil.h"
#include "qel/base/AlertView.h"
#include "qel/base/Events.h"
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/activity/ActivityPages.h"
#include "qel/gameplay/activity/ActivityView.h"
#include "qel/gameplay/activity/api.h"
#include "qel/gameplay/common/CostWidget.h"
#include "qel/gameplay/common/PriceGuard.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/api.h"
#include "qel/utils/Audio.h"
#include "qel/utils/Movements.h"

namespace qel {
namespace {

constexpr View<OpenActivity> kFreeStaminaActivityView{"FreeStaminaActivityView"};

/// The screen of FreeStaminaActivity. Each meal has a kitchen hatch, which is open while the player can have the meal
/// for free.
class FreeStaminaActivityMediator : public ActivityScreen {
 public:
  using ActivityScreen::ActivityScreen;
  void enterWithData(const OpenActivity& data);

 private:
  // One of the hatches. `order` is the "Order" of its meal, and `status` the state that is drawn.
  struct Board {
    int order = 0;
    Node* node = nullptr;
    // A placeholder until the first refresh(), which sets the state before it draws.
    StaminaRewardTimeStatus status = StaminaRewardTimeStatus::kTaken;
  };
  void refresh() override;
  void showTime() override;
  void addBoard(int order);
  void draw(const Board& board);
  void tap(const Board& board);
  // Asks about the whole amount of the meal, extra included. Eating, offering and buying all start
  // with this check.
  bool hasRoomFor(const Board& board) const { return !get<BagSystem>().isPowerFull(meals().amountOf(mealOf(board))); }
  void eat(const Board& board);
  void offerMissed(const Board& board);
  void buyMissed(const Board& board);
  /// Lets five stamina icons fly to the stamina bar, then tells the amount.
  void fly(const Board& board, std::int64_t amount);

  const FreeStaminaActivity& meals() const { return activityAs<FreeStaminaActivity>(); }
  const Value& mealOf(const Board& board) const { return meals().getMeal(board.order); }

  // Filled once in enterWithData(). Handlers keep indices into it and running requests keep
  // references to its elements, so it must not grow, shrink or be reordered afterwards.
  std::vector<Board> _boards;
  // Set in enterWithData() before the boards and their handlers exist; fly() uses it without a
  // check.
  TopInfoWidget* _top = nullptr;
};

void FreeStaminaActivityMediator::enterWithData(const OpenActivity& data) {
  if (!begin<FreeStaminaActivity>(data)) return;
  _top = &showTopInfo(*this, activity()->getTitle(), {CurrencyIdKind::kPower, CurrencyIdKind::kDiamond});
  std::vector<int> orders;
  for (const Value& meal : activity()->getActivityConfig()["FreeStamina"].items())
    orders.push_back(meal["Order"].asInt());
  // The hatches are added in the order of their meals, whatever order the config lists them in.
  std::ranges::sort(orders);
  for (const int order : orders) addBoard(order);
  refresh();
  Movements::riseInTurn(child("boards"), {195, 0});
}

void FreeStaminaActivityMediator::addBoard(int order) {
  Node& node = child("boards").add(child("board").clone());
  node.setVisible(true).setName("board" + std::to_string(order));
  // The handlers keep the index and not a reference, because adding the next board can move the
  // elements of _boards.
  const std::size_t place = _boards.size();
  _boards.push_back({order, &node});
  for (const char* path : {"open", "dark", "foot.btn_get"})
    onTap(node.child(path), [this, place] { tap(_boards[place]); });
  // This button shows its price, so it buys without the question that offerMissed() asks.
  onTap(node.child("foot.btn_recover"), [this, place] { buyMissed(_boards[place]); });
  // The condition repeats the first two checks of buyMissed(), so that a purchase which would be
  // turned down there raises no question about its price.
  PriceGuard::cover(client(), node.child<Button>("foot.btn_recover")).askOnlyIf([this, place] {
    return activity() && hasRoomFor(_boards[place]);
  });
  const std::string model = mealOf(_boards.back())["ModelHeroId"].text();
  // Drops everything up to the first underscore: "a_b_c" gives "b_c". Without an underscore,
  // find() returns npos, npos + 1 wraps to 0 and the whole name is used.
  node.child("open.hero")
      .make<Figure>(model.substr(model.find('_') + 1), 1.7f)
      .setTouchable(false)
      .setPosition(118, -46);
  node.child("open.steam").run(repeatForever(sequence({moveBy(1.1f, {0, 8}), moveBy(1.1f, {0, -8})})));
}

void FreeStaminaActivityMediator::refresh() {
  for (Board& board : _boards) {
    // The state must be stored before showTime() runs at the end, since showTime() calls back into
    // refresh() as long as the stored state differs from the clock's.
    board.status = _system.isCanGetStamina(mealOf(board)["Time"], board.order).first;
    draw(board);
  }
  if (_boards.empty()) return;
  // Only the meal that can be had soonest has a speech bubble.
  const auto soonest = std::ranges::min_element(_boards, [](const Board& one, const Board& other) {
    // The state is negated, so the greatest enum value wins, and among equal states the lowest
    // order: of two open meals 1 and 2, meal 1 is chosen. The choice thus hangs on the numeric
    // order of StaminaRewardTimeStatus.
    return std::tuple(-static_cast<int>(one.status), one.order) <
           std::tuple(-static_cast<int>(other.status), other.order);
  });
  for (const Board& board : _boards) {
    const bool now = board.status == StaminaRewardTimeStatus::kNow;
    // The winner can still be a taken or missed meal when there is nothing better. Then no bubble
    // is shown at all.
    board.node->child("bubble").setVisible(&board == &*soonest &&
                                           (now || board.status == StaminaRewardTimeStatus::kLater));
    const std::string words = now ? "FreePower_Bubble_" + std::to_string(board.order) : "FreePower_Text6";
    board.node->child<Label>("bubble.words").setText(text(words));
  }
  showTime();
}

void FreeStaminaActivityMediator::draw(const Board& board) {
  using Status = StaminaRewardTimeStatus;
  const Value& meal = mealOf(board);
  Node& node = *board.node;
  // amountOf() gives the total, and `more` is what it adds to the meal's own "Amount". With an
  // "Amount" of 50 and a total of 60, the labels read 50 and +10.
  const std::int64_t amount = meals().amountOf(meal), more = amount - meal["Amount"].integer();
  node.child("open").setVisible(board.status == Status::kNow);
  node.child("dark").setVisible(board.status != Status::kNow);
  // A missed meal shows the kept dish under its cloche. A taken or later one shows the shutter
  // with the hours instead.
  for (const char* kept : {"dark.kept", "dark.cloche"}) node.child(kept).setVisible(board.status == Status::kMissed);
  for (const char* shut : {"dark.shutter", "dark.time"}) node.child(shut).setVisible(board.status != Status::kMissed);
  node.child<Label>("dark.time.name").setText(text("FreePower_" + std::to_string(board.order)));
  const auto& time = world().get<TimeUtil>();
  const std::string hours =
      time.localClock(meal["Time"].at(0).view()) + " – " + time.localClock(meal["Time"].at(1).view());
  node.child<Label>("dark.time.Text_time").setText(hours);
  node.child<Label>("dark.kept.note.free").setText(text("FreePower_Free", Value::map({{"hours", hours}})));
  node.child("amount").setVisible(board.status != Status::kTaken);
  node.child<Label>("amount.Text_amount").setText(numberText(static_cast<double>(amount - more)));
  node.child("amount.Text_more").setVisible(more > 0);
  node.child<Label>("amount.Text_more").setText("+" + numberText(static_cast<double>(more)));
  node.child("foot.btn_get").setVisible(board.status == Status::kNow);
  node.child("foot.btn_recover").setVisible(board.status == Status::kMissed);
  CostWidget::show(client(), node.child("foot.btn_recover.cost"),
                   {.id = std::string(CurrencyIdKind::kDiamond), .amount = meals().getRecoverDiamond()});
}

void FreeStaminaActivityMediator::showTime() {
  for (const Board& board : _boards) {
    const Value& hours = mealOf(board)["Time"];
    const StaminaRewardTimeStatus now = _system.isCanGetStamina(hours, board.order).first;
    // The hatch has changed its state since it was drawn, for example because its time has come.
    // refresh() ends with a full showTime(), so this pass stops instead of going on with the
    // remaining boards.
    if (now != board.status) {
      dispatch(EVT_REDPOINT_REFRESH);
      return refresh();
    }
    // Stays empty for a missed meal, which hides the label; the recover button is shown in the
    // foot then.
    std::string state;
    if (now == StaminaRewardTimeStatus::kNow)
      state = text("FreePower_Until", Value::map({{"time", world().get<TimeUtil>().localClock(hours.at(1).view())}}));
    if (now == StaminaRewardTimeStatus::kTaken) state = text("FreePower_Text4");
    if (now == StaminaRewardTimeStatus::kLater) {
      const auto& time = world().get<TimeUtil>();
      const auto left = static_cast<double>(time.todayAt(hours.at(0).view()) - time.now());
      state = text("FreePower_Opens", Value::map({{"time", TimeUtil::formatTime("${H}:${MM}:${SS}", left)}}));
    }
    Label& label = board.node->child<Label>("foot.state");
    label.setVisible(!state.empty());
    label.setText(state);
  }
}

// Decides by the state that is drawn, so the player gets what the hatch showed when he tapped it.
void FreeStaminaActivityMediator::tap(const Board& board) {
  if (!activity()) return;
  switch (board.status) {
    case StaminaRewardTimeStatus::kTaken:
      return showTip(text("FreePower_Text4"));
    case StaminaRewardTimeStatus::kLater:
      return showTip(text("FreePower_Text5"));
    case StaminaRewardTimeStatus::kMissed:
      return offerMissed(board);
    case StaminaRewardTimeStatus::kNow:
      return eat(board);
  }
}

void FreeStaminaActivityMediator::eat(const Board& board) {
  // The amount is read before the request, so the tip at the end tells what the meal was worth at
  // the tap.
  const std::int64_t amount = meals().amountOf(mealOf(board));
  if (!hasRoomFor(board)) return showTip(text("Tapenergy_Tips08"));
  get<Audio>().play("Se_Click_Energy");
  // "index" carries the meal's order, not the place of its board in _boards.
  act(FreeStaminaActivity::kEat, Value::map({{"index", board.order}}),
      [this, &board, amount](const Value&) { fly(board, amount); });
}

/// Asks whether the player wants to buy a missed meal. For taps on the dish, which shows no price.
void FreeStaminaActivityMediator::offerMissed(const Board& board) {
  const std::int64_t amount = meals().amountOf(mealOf(board)), price = meals().getRecoverDiamond();
  if (!hasRoomFor(board)) return showTip(text("Tapenergy_Tips08"));
  popup(kAlertView,
        {.content = text("FreePower_Ask", Value::map({{"num", price}, {"power", amount}})),
         .sureBtn = true,
         .cancelBtn = true,
         .pays = true},
        [this, &board](const AlertAnswer& answer) {
          // The answer can come much later than the question, so buyMissed() checks the activity
          // and the room again.
          if (answer.response == AlertResponse::kOK) buyMissed(board);
        });
}

// Reached both from the priced button and from the alert, so it makes all its checks itself. Room
// comes before the diamonds: a player whose stamina is full isn't told that he lacks diamonds for
// a meal he couldn't take.
void FreeStaminaActivityMediator::buyMissed(const Board& board) {
  if (!activity()) return;
  const std::int64_t amount = meals().amountOf(mealOf(board));
  if (!hasRoomFor(board)) return showTip(text("Tapenergy_Tips08"));
  if (get<BagSystem>().checkCostEnough(CurrencyIdKind::kDiamond, meals().getRecoverDiamond(), Shortage::Source))
    act(FreeStaminaActivity::kBuyMissed, Value::map({{"index", board.order}}),
        [this, &board, amount](const Value&) { fly(board, amount); });
}

void FreeStaminaActivityMediator::fly(const Board& board, std::int64_t amount) {
  constexpr int kFlashes = 5;
  const Node* bar = _top->getBarNode(CurrencyIdKind::kPower);
  // Without a bar there is no target, and the tip with the amount is left out too.
  if (!bar) return;
  // The foot and the bar have different parents, so both centres are taken through world
  // coordinates into those of the view, where the icons are placed.
  const Vec2 from = view().fromWorld(board.node->child("foot").worldBounds().center());
  const Vec2 to = view().fromWorld(bar->worldBounds().center());
  for (int i = 0; i < kFlashes; ++i) {
    auto& flash = view().make<Sprite>("stamina");
    // The icons start invisible, because all five are made at once and wait at the foot for their
    // turn.
    flash.setPosition(from).setZ(1000).setOpacity(0);
    flash.run(sequence(
        {delay(0.08f * static_cast<float>(i)), fadeIn(0.01f), moveTo(0.3f, to).eased(Ease::inSine), removeSelf()}));
  }
  // The timer ends after 0.08 * 5 + 0.3 = 0.7 s. The last icon waits 0.32 s, fades in for 0.01 s
  // and flies for 0.3 s, so it lands at 0.63 s, just before the tip.
  after(0.08f * kFlashes + 0.3f, [this, amount] { showTip(text("Power_Tips_1", Value::map({{"num", amount}}))); });
}

}  // namespace

namespace kinds {

// The view is registered with its mediator and layout, and then tied to the page name
// "FreeStamina". Both use the same view constant, through which the page finds its screen.
void meals(Client& client) {
  client.views().add<FreeStaminaActivityMediator>(kFreeStaminaActivityView, "asset/ui/FreeStaminaActivityView.csb",
                                                  {"Act_Meals"});
  client.get<ActivityPages>().add("FreeStamina", kFreeStaminaActivityView);
}

}  // namespace kinds
}  // namespace qel
