/*
 * Draws a row of achievement rewards and lets the player claim them. updateView stores the map id
 * and rebuilds the list through showReward; a tap leads to openBox, whose answer may send the
 * claim. The other methods find their data through progress(), which depends on the stored id, so
 * updateView must run before they can speak about a certain map. Places count from 1 throughout.
 */
#include "qel/gameplay/myth/view/ProgressBarWidget.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "engine/Pictures.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/RewardBoxView.h"

namespace qel {

// An id that belongs to no map falls back to the progress of all maps together.
const MythGlobalDp& ProgressBarWidget::progress() const {
  const MythAchieveMent& all = _game.getMythAchieveMent();
  const MythMapDp* map = all.getMapById(_mapId);
  return map ? *map : all.getGlobalDp();
}

// `place` must lie between 1 and the size of the reward list; place 1 reads index 0.
RowOf<"MythDPReward"> ProgressBarWidget::rewardAt(int place) const {
  const Value& id = progress().getRewardList().at(static_cast<std::size_t>(place) - 1);
  return world().config().row<"MythDPReward">(id.view());
}

void ProgressBarWidget::updateView(const std::string& mapId) {
  _mapId = mapId;
  auto& list = view().child<ScrollView>("list");
  list.content().removeChildren();
  // Holds the points needed for the previous reward, where the next part of the bar begins. The
  // first part begins at 0.
  double before = 0;
  for (int place = 1; place <= static_cast<int>(progress().getRewardList().size()); ++place) {
    showReward(place, before);
    before = rewardAt(place)["ScoreCondition"].number();
  }
  // Relies on showReward having added one child per place in the same order, so that place 3 is
  // child 2. When everything is claimed, the list isn't moved.
  for (int place = 1; place <= static_cast<int>(progress().getRewardList().size()); ++place)
    if (!MythGame::getRewardState(place, progress().getTakenRewards()))
      return list.reveal(*list.content().children()[static_cast<std::size_t>(place) - 1], false);
}

void ProgressBarWidget::showReward(int place, double before) {
  const auto prize = rewardAt(place);
  const double needed = prize["ScoreCondition"].number(), score = progress().getScore();
  Node& share = view().child<ScrollView>("list").content().add(child("share").clone());
  // The part fills between the previous threshold and its own: with 100 before, 250 needed and a
  // score of 160 it shows 60 / 150, which is 40 percent. The lower limit of 1 prevents a division
  // by zero when two thresholds are equal, and the clamp keeps parts that are far ahead or long
  // passed at 0 or 100.
  share.child<Bar>("progress_bar")
      .setPercent(static_cast<float>(100 * std::clamp((score - before) / std::max(needed - before, 1.0), 0.0, 1.0)));
  Node& box = share.child("box");
  const bool taken = MythGame::getRewardState(place, progress().getTakenRewards());
  box.child<Sprite>("picture").setPicture(Pictures::icon(prize["BigIcon"].integer() != 0 ? "chestGold" : "gift", 50));
  box.child<Label>("needed").setText(prize["ScoreCondition"].text());
  share.setOpacity(taken ? 110 : 255);
  redPoint(box, [this, place] { return _game.canTake(progress(), place); });
  onTap(box, [this, place] { openBox(place); });
  // Templates without "goods" end here, so "skill" and "good" are needed just where "goods"
  // exists.
  Node* goods = share.find("goods");
  if (!goods) return;
  const bool skill = prize["Type"].view() == "SKILL";
  share.child("skill").setVisible(skill);
  if (skill) share.child<Label>("skill").setText(_system.describeSkill(prize["Value"].view()));
  // For a skill, Value names the skill and not a reward content, so the loop gets an empty list.
  for (const Reward& reward : skill ? Rewards() : RewardSystem(world()).getContent(prize["Value"].view())) {
    Node& one = goods->add(child("good").clone());
    one.child<Sprite>("icon").setPicture(Pictures::icon(RewardSystem(world()).getPicture(reward), 26));
    one.child<Label>("num").setText(GameStyle::amountText(reward.amount));
  }
}

void ProgressBarWidget::openBox(int place) {
  const auto prize = rewardAt(place);
  const bool taken = MythGame::getRewardState(place, progress().getTakenRewards());
  const bool skill = prize["Type"].view() == "SKILL";
  // A taken reward shows as received before canTake is even asked. The claim goes out when the
  // popup answers, with the map id the widget holds at that moment.
  popup(kRewardBoxView,
        {.title = text("Myth_Finds"),
         .desc = skill ? _system.describeSkill(prize["Value"].view())
                       : text("Myth_Finds_Box", Value::map({{"num", prize["ScoreCondition"]}})),
         .rewards = skill ? Rewards() : RewardSystem(world()).getContent(prize["Value"].view()),
         .state = taken                              ? RewardBox::State::kReceived
                  : _game.canTake(progress(), place) ? RewardBox::State::kReady
                                                     : RewardBox::State::kClosed},
        [this, place](const RewardBoxAnswer& answer) {
          if (answer.claim) _system.requestTakeDpReward(_mapId, place);
        });
}

int ProgressBarWidget::firstReady() const {
  for (int place = 1; place <= static_cast<int>(progress().getRewardList().size()); ++place)
    if (_game.canTake(progress(), place)) return place;
  return 0;
}

void ProgressBarWidget::claimFirstReady() {
  // Sends at most one claim per call, and nothing when firstReady gives 0.
  if (const int place = firstReady()) _system.requestTakeDpReward(_mapId, place);
}

}  // namespace qel
