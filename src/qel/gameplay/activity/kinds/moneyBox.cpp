/*
 * Runs the screen of an activity that saves gold day by day, where a day's gold can be taken from
 * the next day on. Days count from 1, and refresh() derives everything from today's number: the
 * tin shows today, the plate yesterday, and the week all days of saving. Past the last of these
 * days the tin gives way to a closing panel, while gold that is left can still be taken. The
 * button leads to take() when gold is due and to tellNothingDue() when it isn't.
 */
#include "engine/Action.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "legs/DateText.h"
#include "legs/TimeUtil.h"
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/activity/ActivityPages.h"
#include "qel/gameplay/activity/ActivityView.h"
#include "qel/gameplay/activity/api.h"
#include "qel/gameplay/activity/model/MoneyBoxActivity.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/utils/Audio.h"

namespace qel {
namespace {

constexpr View<OpenActivity> kMoneyBoxView{"MoneyBoxView"};

/// The screen of MoneyBoxActivity: a tin with today's gold, a plate with yesterday's gold, and a biscuit for each day.
/// The biscuit of a day is bitten once the player has taken that day's gold.
class MoneyBoxMediator : public ActivityScreen {
 public:
  using ActivityScreen::ActivityScreen;
  void enterWithData(const OpenActivity& data);

 private:
  void refresh() override;
  void showTin();
  void showWeek();
  void take();
  void tellNothingDue();
  void flyCoins();
  // Set in enterWithData(); flyCoins() needs it to find where the coins should land.
  TopInfoWidget* _top = nullptr;
  const MoneyBoxActivity& box() const { return activityAs<MoneyBoxActivity>(); }
};

void MoneyBoxMediator::enterWithData(const OpenActivity& data) {
  constexpr int kFirstWord = 11, kLastWord = 15;
  if (!begin<MoneyBoxActivity>(data)) return;
  _top = &showTopInfo(*this, activity()->getTitle(), {CurrencyIdKind::kGold});
  // The activity ends when a day begins, so the last day that counts is the one before.
  const auto date = [](std::int64_t seconds) { return TimeUtil::localDate(dates::kMoment, seconds); };
  // The activity's times are in milliseconds and date() takes seconds, hence the division by 1000.
  setText("scenery.period.Text_time", text("SpringDesposit_Desc7") + date(activity()->getStartTime() / 1000) + " – " +
                                          date(activity()->getEndTime() / 1000 - TimeUtil::kDaySeconds));
  setText("scenery.bubble.words",
          text("SpringDesposit_Desc" + std::to_string(world().random().random(kFirstWord, kLastWord))));
  onTap("scenery.Button_reward", &MoneyBoxMediator::take);
  // The button is disabled while nothing is due, and a refused tap then explains why instead of
  // doing nothing.
  keep(view().child<Button>("scenery.Button_reward").refused().connect([this] { tellNothingDue(); }));
  onTap("scenery.tin", [this] {
    // The turns add up to zero (2 - 4 + 2), so the tin stands as before after each shake, even if
    // taps overlap.
    child("scenery.tin").run(repeat(sequence({rotateBy(0.05f, 2), rotateBy(0.1f, -4), rotateBy(0.05f, 2)}), 2));
  });
  child("scenery.tin.coin")
      .run(repeatForever(
          sequence({moveBy(0.7f, {0, -60}).eased(Ease::inQuad), hide(), moveBy(0, {0, 60}), delay(1.5f), show()})));
  refresh();
}

void MoneyBoxMediator::refresh() {
  const int today = box().getActivityDays();
  // On the first day this asks for day 0, so the result is checked for null wherever it is used.
  const MoneyBoxActivity::Deposit* yesterday = box().getDeposit(today - 1);
  // With seven days of saving this turns true on day 8, which is also when the gold of day 7 is on
  // the plate.
  const bool over = today > box().getDepositDays();
  const bool taken = yesterday && yesterday->status == ActivityTaskStatus::kGet;
  for (const char* part : {"scenery.tin", "scenery.period.rule"}) child(part).setVisible(!over);
  child("scenery.Node_finish").setVisible(over);
  child("scenery.Node_finish.Text_totalmoney").parent()->setVisible(!box().hasRewardToGet());
  setText("scenery.Node_finish.Text_totalmoney", GameStyle::amountText(box().getMaxGetMoneyAmount()));
  // showTin() reads today's deposit without a null check, so it runs only while today is still a
  // day of saving.
  if (!over) showTin();
  // After the last day on which gold is saved, the plate and the button only show while there is gold to take.
  for (const char* part : {"scenery.Node_reward", "scenery.Button_reward"})
    child(part).setVisible(!over || box().hasRewardToGet());
  bool late = false;
  // Stops two days before today, since yesterday's gold is on the plate: on day 5 it looks at days
  // 1 to 3. One day left untaken is enough for the notice.
  for (int day = 1; day < today - 1; ++day) {
    const MoneyBoxActivity::Deposit* deposit = box().getDeposit(day);
    late |= deposit && deposit->status == ActivityTaskStatus::kFinishNotGet;
  }
  child("scenery.late").setVisible(late);
  const std::int64_t onPlate = yesterday && !taken ? yesterday->deposit : 0;
  child("scenery.Node_reward.pile").setVisible(onPlate > 0);
  setText("scenery.Node_reward.Text_totalmoney", GameStyle::amountText(onPlate));
  auto& button = view().child<Button>("scenery.Button_reward");
  button.setEnabled(box().hasRewardToGet());
  // Without gold to take, the text tells whether yesterday's was already taken or there was none
  // to take.
  button.setText(text(box().hasRewardToGet() ? "Common_Receive"
                      : taken                ? "SpringDesposit_Desc10"
                                             : "SpringDesposit_Desc9"));
  showWeek();
}

void MoneyBoxMediator::showTin() {
  constexpr float kFull = 178;
  // Before the first day the tin shows day 1.
  const int today = std::max(box().getActivityDays(), 1);
  const std::int64_t deposit = box().getDeposit(today)->deposit, bound = box().getBound(today);
  Node& level = child("scenery.tin.level");
  // The gold rises in proportion to the day's bound: 500 of 2000 fills 44.5 of 178. A bound of 0
  // counts as 1, so nothing is divided by zero.
  level.setSize(
      {level.size().width, kFull * static_cast<float>(deposit) / static_cast<float>(std::max<std::int64_t>(bound, 1))});
  setText("scenery.tin.cap.cap", GameStyle::amountText(bound));
  setText("scenery.tin.today.Text_number", GameStyle::amountText(deposit));
  // Hidden by opacity, because the coin's endless animation keeps switching its visibility and
  // would bring it back.
  child("scenery.tin.coin").setOpacity(deposit < bound ? 255 : 0);
  // The lid shuts when the tin is full.
  child("scenery.tin.lid").setRotation(deposit < bound ? -5 : 0);
}

void MoneyBoxMediator::showWeek() {
  Node& week = child("scenery.week");
  // The days are built anew at each refresh, so the old ones have to go first.
  week.removeChildren();
  for (int day = 1; day <= box().getDepositDays(); ++day) {
    Node& node = week.add(child("day").clone()).setVisible(true);
    const ActivityTaskStatus status = box().getDeposit(day)->status;
    const int today = box().getActivityDays();
    // On day 3, a taken day 1 is bitten, an untaken day 2 waits, day 3 is today's and the rest are
    // still to come. Once saving is over, no day is today's or later.
    node.child("biscuits.taken").setVisible(status == ActivityTaskStatus::kGet);
    node.child("biscuits.waits").setVisible(status != ActivityTaskStatus::kGet && day < today);
    node.child("biscuits.today").setVisible(day == today);
    node.child("biscuits.later").setVisible(day > today);
    node.child<Label>("name").setText(text("Activity_Short" + std::to_string(day)));
  }
}

void MoneyBoxMediator::take() {
  // Just longer than the coins need: the third starts after 0.34 seconds, and with 0.01 to fade in
  // and 0.5 to fly it lands at 0.85.
  constexpr float kPours = 0.9f;
  get<Audio>().play("Se_Effect_Gold");
  act(BaseActivity::kClaim, {}, [this](const Value& answer) {
    // Both lists go into one popup, with the extra rewards last and flagged as a surprise.
    auto rewards = readFields<Rewards>(answer["data"]["reward"]);
    for (Reward& extra : readFields<Rewards>(answer["data"]["extraReward"])) {
      extra.isSurprise = true;
      rewards.push_back(extra);
    }
    // Holds its own copy of the rewards, as it may run long after the answer has been handled.
    const auto show = [this, rewards] { popup(kGetRewardView, {.rewards = rewards}); };
    // Taking the last day's gold has an animation.
    if (!activity() || box().getActivityDays() <= box().getDepositDays()) return show();
    flyCoins();
    after(kPours, show);
  });
}

void MoneyBoxMediator::flyCoins() {
  constexpr int kCoins = 3;
  const Node* bar = _top->getBarNode(CurrencyIdKind::kGold);
  // Without a gold bar there is nowhere to fly to; the popup still follows, as take() schedules it
  // by itself.
  if (!bar) return;
  // The plate and the bar sit in different parts of the scene, so both centres are converted to
  // the view's coordinates, in which the coins move.
  const Vec2 from = view().fromWorld(child("scenery.Node_reward").worldBounds().center());
  const Vec2 to = view().fromWorld(bar->worldBounds().center());
  for (int i = 0; i < kCoins; ++i) {
    auto& coin = view().make<Sprite>("gold");
    // Coins start invisible, so that those still waiting for their turn don't lie on the plate.
    coin.setPosition(from).setZ(1000).setOpacity(0);
    coin.run(sequence({delay(0.17f * static_cast<float>(i)), fadeIn(0.01f), jumpTo(0.5f, to, 80, 1), removeSelf()}));
  }
}

void MoneyBoxMediator::tellNothingDue() {
  // On the first day there is no yesterday, and the player gets the same tip as when yesterday's
  // gold isn't taken.
  const MoneyBoxActivity::Deposit* yesterday = box().getDeposit(box().getActivityDays() - 1);
  get<Audio>().play("Se_Ty_Error");
  showTip(text(yesterday && yesterday->status == ActivityTaskStatus::kGet ? "SpringDesposit_Desc5"
                                                                          : "SpringDesposit_Desc4"));
}

}  // namespace

namespace kinds {

// Registers the screen and ties it to the activity type under which ActivityPages finds it.
void moneyBox(Client& client) {
  client.views().add<MoneyBoxMediator>(kMoneyBoxView, "asset/ui/MoneyBoxView.csb", {"SpringDeposit"});
  client.get<ActivityPages>().add("SPRINGDEPOSIT", kMoneyBoxView);
}

}  // namespace kinds
}  // namespace qel
