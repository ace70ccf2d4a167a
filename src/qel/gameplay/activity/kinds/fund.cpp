/*
 * Shows a fund whose daily rewards are peas in a pod, starts its purchase and claims its rewards
 * one at a time. enterWithData() sets the handlers, and refresh() draws everything anew from the
 * model: first the parts that depend on the purchase, then the peas through showTask(), then the
 * numbers and prices. tasksByDay() sets the order that the rest relies on. firstClaimable() walks
 * that list, so the pea that is marked and the task that btn_get claims are chosen by the same
 * rule.
 */
#include "engine/Action.h"
#include "engine/Layout.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/activity/ActivityPages.h"
#include "qel/gameplay/activity/ActivityView.h"
#include "qel/gameplay/activity/api.h"
#include "qel/gameplay/activity/model/GrowthFundActivity.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/recharge/api.h"

namespace qel {
namespace {

constexpr View<OpenActivity> kGrowthFundActivityView{"GrowthFundActivityView"};

/// The screen of GrowthFundActivity. Each day's reward is a pea in a pod. Until the player has bought the fund, the pod
/// is shown as the picture on a packet of seeds.
class GrowthFundActivityMediator : public ActivityScreen {
 public:
  using ActivityScreen::ActivityScreen;
  void enterWithData(const OpenActivity& data);

 private:
  void refresh() override;
  void showTime() override { setText("time.text_time", timeLeft()); }
  void showTask(const std::string& path, const ActivityTask& task, bool next);
  /// The tasks in the order of their days.
  std::vector<const ActivityTask*> tasksByDay() const;
  /// The first task whose reward can be taken, or null.
  const ActivityTask* firstClaimable() const;
  const GrowthFundActivity& fund() const { return activityAs<GrowthFundActivity>(); }
};

void GrowthFundActivityMediator::enterWithData(const OpenActivity& data) {
  if (!begin<GrowthFundActivity>(data)) return;
  showTopInfo(*this, activity()->getTitle(), {CurrencyIdKind::kDiamond});
  onTap("main.btn_plant",
        [this] { get<RechargeAndVipSystem>().buy(activity()->getActivityConfig()["pay"].at(0).text()); });
  onTap("main.btn_get", [this] {
    // The task is looked up at the tap and not when the page is drawn. If nothing can be claimed
    // by then, the tap does nothing.
    if (const ActivityTask* task = firstClaimable())
      actForReward(BaseActivity::kClaim, Value::map({{"taskId", task->getId()}}));
  });
  // The drops fall by 24 in 0.6 s and jump back in no time. The two moves cancel out, so the loop
  // doesn't drift.
  child("main.drops").run(repeatForever(sequence({moveBy(0.6f, {0, -24}), moveBy(0, {0, 24})})));
  refresh();
}

std::vector<const ActivityTask*> GrowthFundActivityMediator::tasksByDay() const {
  std::vector<const ActivityTask*> all;
  // The order is that of the "tasks" list in the config. Ids without a task are skipped, so the
  // result can be shorter than the list. The pointers belong to the activity and are fetched anew
  // for each use.
  for (const Value& id : activity()->getActivityConfig()["tasks"].items())
    if (const ActivityTask* task = fund().getTaskById(id.view())) all.push_back(task);
  return all;
}

const ActivityTask* GrowthFundActivityMediator::firstClaimable() const {
  for (const ActivityTask* task : tasksByDay())
    if (task->getStatus() == ActivityTaskStatus::kFinishNotGet) return task;
  return nullptr;
}

void GrowthFundActivityMediator::refresh() {
  constexpr Vec2 kGrown{682, 330}, kPictured{694, 338};
  const bool bought = fund().getIsPurchased();
  // btn_get is shown here with the other bought parts and narrowed further below, where it also
  // needs a claimable task. That later line must stay after this loop, or the button would show
  // with nothing to claim.
  for (const char* part : {"stem", "each", "btn_get", "evening"}) child(std::string("main.") + part).setVisible(bought);
  for (const char* part : {"pot", "packet", "btn_plant"}) child(std::string("main.") + part).setVisible(!bought);
  child("main.pod").setScale(bought ? 1 : 0.78f);
  placeAt(child("main.pod"), bought ? kGrown : kPictured);
  child("main.pod.glow").setVisible(bought && firstClaimable());
  child("main.btn_get").setVisible(bought && firstClaimable());
  const auto all = tasksByDay();
  int day = 0;
  for (std::size_t i = 0; i < all.size(); ++i) {
    // The peas are numbered from 1, so all[0] is drawn as pea_1. Before the purchase no pea is
    // marked as next, even if its task is finished.
    showTask("main.pod.pea_" + std::to_string(i + 1), *all[i], bought && all[i] == firstClaimable());
    // Counts the tasks that are finished, whether claimed or not. With the states kGet,
    // kFinishNotGet, kFinishNotGet, kUnfinish, `day` ends at 3, and in a bought fund pea_2 is the
    // next one.
    day += all[i]->getStatus() != ActivityTaskStatus::kUnfinish;
  }
  // The amounts below are read from all[0], so an empty list has to stop here.
  if (all.empty()) return;
  // The first task's reward gives the number for both labels, on the packet and beside the pod.
  const Rewards inside = world().get<RewardSystem>().getContent(all[0]->getReward());
  for (const char* label : {"main.each.num", "main.packet.num"})
    setText(label, inside.empty() ? "" : GameStyle::amountText(inside[0].amount));
  setText("main.packet.reward", GameStyle::amountText(fund().getRewardNumber()));
  setText("main.btn_plant.cost", get<RechargeAndVipSystem>().priceText(fund().getCost()));
  get<RechargeAndVipSystem>().markPrice(view().child<Label>("main.btn_plant.cost"), fund().getCost());
  setText("main.purse", bought ? "" : get<RechargeAndVipSystem>().purseText());
  setText("main.evening", text("GrowthFund_Evening", Value::map({{"num", day}, {"all", all.size()}})));
}

// Draws a pea in one of three looks: taken (gone and ticked), next (today) or green. `next`
// implies kFinishNotGet, so it can't meet `taken`. A finished task that isn't the first in line
// stays green like an unfinished one.
void GrowthFundActivityMediator::showTask(const std::string& path, const ActivityTask& task, bool next) {
  const bool taken = task.getStatus() == ActivityTaskStatus::kGet;
  child(path + ".gone").setVisible(taken);
  child(path + ".tick").setVisible(taken);
  child(path + ".today").setVisible(next);
  child(path + ".green").setVisible(!taken && !next);
  // A second reward is shown beside the diamonds, which every day brings.
  const Rewards inside = world().get<RewardSystem>().getContent(task.getReward());
  for (const char* part : {".goods", ".count"}) child(path + part).setVisible(!taken && inside.size() > 1);
  // inside[1] is read below, so a day with one reward or none ends here, its goods and count
  // already hidden.
  if (inside.size() < 2) return;
  view().child<Sprite>(path + ".goods").setPicture(get<IconFactory>().createPic(inside[1].code));
  setText(path + ".count", GameStyle::amountText(inside[1].amount));
}

}  // namespace

namespace kinds {

void fund(Client& client) {
  client.views().add<GrowthFundActivityMediator>(kGrowthFundActivityView, "asset/ui/GrowthFundActivityView.csb",
                                                 {"Act_Fund"});
  client.get<ActivityPages>().add("FUND", kGrowthFundActivityView);
}

}  // namespace kinds
}  // namespace qel
