#include "qel/gameplay/stage/view/MainStageWipeMediator.h"

#include <algorithm>
#include <iterator>

#include "engine/Action.h"
#include "engine/Layout.h"
#include "engine/Note.h"
#include "engine/Stage.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Cell.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"
#include "qel/base/Events.h"
#include "qel/base/TapSound.h"
#include "qel/gameplay/activity/model/ResourceDoubleActivity.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/ResourceDoubleWidget.h"
#include "qel/gameplay/develop/BagSystem.h"
#include "qel/gameplay/develop/DevelopSystem.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/luckybag/api.h"
#include "qel/gameplay/reward/model/Reward.h"
#include "qel/gameplay/stage/controller/StageSystem.h"
#include "qel/gameplay/stage/controller/WipeSums.h"
#include "qel/gameplay/stage/model/EliteStagePoint.h"
#include "qel/gameplay/stage/model/WorldLevel.h"
#include "qel/gameplay/stage/view/SweepButton.h"
#include "qel/utils/Audio.h"

namespace qel {

namespace {
// Seconds until the next fight is listed, and for the whole list at most.
constexpr float kRunSeconds = 0.34f, kMostSeconds = 3;
}  // namespace

void MainStageWipeMediator::enterWithData(const StageWipe& data) {
  _data = data;
  _point = get<StageSystem>().getPointById(data.pointId);
  if (!_point) return after(0, [this] { close(); });
  for (std::size_t run = 0; run < std::min(_data.rewardItems.size(), data.activityExtraReward.size()); ++run)
    std::ranges::copy(data.activityExtraReward[run], std::back_inserter(_data.rewardItems[run]));
  bindWidget<ResourceDoubleWidget>("main.double", {.environment = _point->getType()});
  for (const char* path : {"main.btn_ok", "main.btn_again"}) child(path).setVisible(false);
  constexpr float kFrame = 166, kRun = 94;
  constexpr std::size_t kShown = 4;
  // The list ends with a line for the extra rewards, if there are any, and after several fights with a line for the
  // sum.
  const std::size_t runs = data.rewardItems.size(), lines = (runs > 1 ? runs + 1 : 1) + !data.extraReward.empty();
  child("main.sum").setVisible(runs >= kShown);
  setText("main.sum.text", text("Stage_Wipe_Hurry"));
  child("main").setSize({child("main").size().width, kFrame + kRun * static_cast<float>(std::min(lines, kShown))});
  // Many fights are listed faster, so that the list takes at most kMostSeconds seconds. A tap speeds it up further.
  _speed = std::max(1.0f, static_cast<float>(data.rewardItems.size()) * kRunSeconds / kMostSeconds);
  onTap("main", &MainStageWipeMediator::speedUp);
  Note<TapSound>::on(child("main.btn_ok")).value = {"Se_Click_Common_2"};
  onTap("main.btn_ok", &MainStageWipeMediator::leave);
  onTap("main.btn_again", &MainStageWipeMediator::onClickReWipe);
  // The next sweep opens a popup of its own, so this one closes.
  mapEvent<StageWipe>(EVT_STAGE_WIPE_SUCC, [this](const StageWipe&) { close(); });
  showRun(0);
}

void MainStageWipeMediator::speedUp() {
  if (!std::exchange(_isSpedUp, true)) _speed *= 4;
}

void MainStageWipeMediator::showRun(std::size_t run) {
  if (run == _data.rewardItems.size()) {
    if (!_data.extraReward.empty())
      addEntry(text(worldLevelRate(world()) > 1 ? "WorldLevel_Text_4" : "Stage_Wipe_Extra_Title"), "",
               _data.extraReward);
    return finish();
  }
  const auto exp = _data.rewardPlayerExp / static_cast<std::int64_t>(_data.rewardItems.size());
  markDoubled(addEntry(text("Stage_Wipe_Run", Value::map({{"num", run + 1}})),
                       text("Stage_Exp", Value::map({{"num", exp}})), inWipeOrder(world(), _data.rewardItems[run])));
  after(kRunSeconds / _speed, [this, run] { showRun(run + 1); });
}

Node& MainStageWipeMediator::addEntry(const std::string& name, const std::string& exp, const Rewards& rewards) {
  auto& list = view().child<ScrollView>("main.runs");
  Node& entry = list.content().add(child("run").clone());
  entry.setVisible(true);
  entry.child<Label>("name").setText(name);
  entry.child<Label>("exp").setText(exp);
  entry.child("items").setVisible(!rewards.empty());
  entry.child("nothing").setVisible(rewards.empty());
  get<IconFactory>().fill(entry.child("items"), rewards, {.size = 62});
  // Marks the item for which the player has swept the point, if it is known how many are needed.
  for (std::size_t i = 0; i < rewards.size(); ++i)
    if (_data.wipeTarget.needCount > 0 && rewards[i].code == _data.wipeTarget.id)
      entry.child("items").children()[i]->as<Cell>().setChosen(true);
  qel::adjustLayout(view());
  list.reveal(entry);
  entry.setScale(Vec2{1, 0});
  entry.run(scaleTo(0.2f / _speed, Vec2{1, 1}).eased(Ease::outBack));
  return entry;
}

/// Marks what an activity has doubled: the goods of a fight, but neither the extra experience nor the sum.
void MainStageWipeMediator::markDoubled(Node& run) {
  const ResourceDoubleWidget::Data doubled{
      .environment = _point->getType(), .iconType = ResourceDoubleIconType::kRed, .notAutoRefresh = true};
  if (resourceRate(world(), doubled.environment) <= 1) return;
  for (const auto& cell : run.child("items").children())
    addWidget<ResourceDoubleWidget>(*cell, doubled).view().setScale(0.7f).setPosition(35, 50);
  qel::adjustLayout(run);
}

void MainStageWipeMediator::finish() {
  _allShown = true;
  get<Audio>().play("Se_Alert_New_Reward");
  for (const char* path : {"main.btn_ok", "main.btn_again"}) child(path).setVisible(true);
  // Ignores taps for a moment, because a tap that speeds up the list must not press a button.
  protect();
  if (_data.rewardItems.size() > 1) {
    std::vector<Rewards> all = _data.rewardItems;
    std::int64_t exp = _data.rewardPlayerExp;
    for (const Reward& one : _data.extraReward) {
      if (one.code == CurrencyIdKind::kExp)
        exp += one.amount;
      else
        all.push_back({one});
    }
    addEntry(text("Stage_Wipe_Sum"), text("Stage_Exp", Value::map({{"num", exp}})),
             inWipeOrder(world(), RewardSystem::mergeRewards(all)));
  }
  showSweepAgain();
  // The player may buy more tries meanwhile.
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &MainStageWipeMediator::showSweepAgain);
  child("main.sum").setVisible(true);
  // The player has a moment to spare here, so the lucky bag is announced, unless there is a new level to look at.
  if (!get<DevelopSystem>().popupPlayerLevelup()) get<LuckBagSystem>().announce();
}

void MainStageWipeMediator::showSweepAgain() {
  showSweep(client(), child("main.btn_again"), *_point, timesAgain());
  const auto* elite = dynamic_cast<const EliteStagePoint*>(_point);
  const bool hasTries = !elite || elite->getChallengeTimes() > 0;
  if (!hasTries) setText("main.btn_again.what", text("Stage_MoreTries"));
  child("main.btn_again.cost").setVisible(hasTries);
  child("main.btn_again").setGray(!hasTries && elite->getResetPrice().isNull());
  // The stamina that is left is shown here, because the cost of a sweep is easily missed.
  setText("main.sum.text",
          text("Stage_Wipe_PepLeft", Value::map({{"num", world().get<Bag>().count(CurrencyIdKind::kPower)}})));
  if (!_data.wipeTarget.id.empty()) showTarget();
}

/// Shows how many of the wanted item the sweep gave, and how many the player has now.
void MainStageWipeMediator::showTarget() {
  const WipeTarget& target = _data.wipeTarget;
  const std::int64_t gained = countOf(_data.rewardItems, target.id);
  const std::int64_t held = get<BagSystem>().getItemCount(target.id);
  const bool full = gained == 0 && held >= world().get<Bag>().holdingLimit(target.id);
  const bool needed = target.needCount > 0, enough = held >= target.needCount;
  const char* words = full      ? "Stage_Wipe_TargetFull"
                      : !needed ? "Stage_Wipe_Target"
                      : enough  ? "Stage_Wipe_TargetDone"
                                : "Stage_Wipe_TargetOf";
  setText("main.sum.gained",
          text("Stage_Wipe_Gained",
               Value::map({{"num", gained}, {"name", world().get<RewardSystem>().getName({.code = target.id})}})));
  setText("main.sum.target", text(words, Value::map({{"held", GameStyle::amountText(held)},
                                                     {"need", GameStyle::amountText(target.needCount)}})));
  if (needed) GameStyle::setTrendText(label("main.sum.target"), enough);
  for (const char* line : {"main.sum.gained", "main.sum.target"}) child(line).setVisible(true);
}

void MainStageWipeMediator::onClickReWipe() {
  get<StageSystem>().requestWipe(_data.pointId, timesAgain(), _data.wipeTarget);
}

/// How many fights the next sweep does: as many as this one, or fewer if the stamina doesn't suffice.
int MainStageWipeMediator::timesAgain() const {
  return std::min(static_cast<int>(_data.wipeTimes), get<StageSystem>().getBigSweep(*_point));
}

void MainStageWipeMediator::onTouchMaskLayer() { _allShown ? leave() : speedUp(); }

void MainStageWipeMediator::leave() { close(); }

}  // namespace qel
