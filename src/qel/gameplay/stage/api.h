#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "qel/base/AlertView.h"
#include "qel/base/View.h"
#include "qel/gameplay/common/TextBoardView.h"
#include "qel/gameplay/reward/model/Reward.h"

/// The campaign for other features: its screens, popups and events. Stages knows what the player has won:
///
///   push(kStageView);                            the map with the next fight
///   push(kStageView, {.pointId = "M01P04"});     the map with the details of this point
///   world().get<Stages>().isPass("M01P03")
namespace qel {

class Client;
class World;

/// The item that a sweep is for.
struct WipeTarget {
  std::string id;
  // How many of the item the player needs in all; 0 when there is no such number.
  std::int64_t needCount = 0;
  FIELDS(id, needCount)
};

/// Opens the map `mapId`, or the details of `pointId` above the map of this point. If both are empty, the map with the
/// player's next fight opens.
struct OpenStage {
  std::string stageType = "NORMAL";
  std::string mapId;
  std::string pointId;
  // What the player needs from this point, if it is known.
  WipeTarget wipeTarget;
  // Whether the player has just won the last point of the map. Then an animation celebrates that.
  bool won = false;
  // A screen to open above the map; empty for none. Going back from it leads to the map.
  Route way;
  FIELDS(stageType, mapId, pointId, wipeTarget)
};
inline constexpr View<OpenStage> kStageView{"stageView"};

/// The details of a point: its enemies, its rewards, and the buttons to fight or sweep it.
struct OpenPoint {
  std::string pointId;
  // What sweeps from here are for. Without an id it is the main item of the point.
  WipeTarget wipeTarget;
  FIELDS(pointId, wipeTarget)
};
inline constexpr Popup<OpenPoint> kStagePointDetailView{"stagePointDetailView"};
inline constexpr Popup<OpenPoint> kElitePointDetailView{"ElitePointDetailView"};

/// The details of a hard point: the enemies of each of the two teams, which team fights first, and the rewards.
struct OpenHardPoint {
  std::string pointId;
  bool showRankView = false;
  FIELDS(pointId, showRankView)
};
inline constexpr View<OpenHardPoint> kHardPointDetailView{"HardPointDetailView"};

/// The screen where the player arranges the two teams for a hard point and starts the fight.
struct HardStageEmbattle {
  std::string pointId;
  // Who fights first: 1 the sun team, 2 the moon team, 0 the one that went first the last time.
  int selectIndex = 0;
  FIELDS(pointId, selectIndex)
};
inline constexpr View<HardStageEmbattle> kHardStageEmbattleView{"HardStageEmbattleView"};

/// Shows the result of a won fight. The player has already received the rewards.
struct StageWin {
  std::string pointId;
  int stars = 0;
  Rewards rewards;
  Rewards firstRewards;
  std::int64_t exp = 0;
  FIELDS(pointId, stars, rewards, firstRewards, exp)
};
inline constexpr Popup<StageWin> kStageWinView{"stageWinView"};

/// Shows what a sweep gave: several fights at one point, done at once without a battle.
struct StageWipe {
  std::string pointId;
  // How many fights were asked for. Fewer were done when stamina or tries ran out, or enough of the item was found.
  int wipeTimes = 0;
  std::vector<Rewards> rewardItems;
  // The rewards that activities have added to each run.
  std::vector<Rewards> activityExtraReward;
  // Extra rewards for the sweep as a whole.
  Rewards extraReward;
  std::int64_t rewardPlayerExp = 0;
  std::int64_t rewardGold = 0;
  WipeTarget wipeTarget;
  FIELDS(pointId, wipeTimes, rewardItems, activityExtraReward, extraReward, rewardPlayerExp, rewardGold, wipeTarget)
};
inline constexpr Popup<StageWipe> kMainStageWipeView{"mainStageWipeView"};

/// What kStageSuperWipeView lists: points to sweep, or points where a star is still missing.
enum class StageFastType { kSweep = 1, kChallenge = 2 };
/// Lists the points of a campaign.
struct FastStages {
  StageFastType fastType = StageFastType::kSweep;
  std::string stageType = "NORMAL";
  FIELDS(fastType, stageType)
};
inline constexpr Popup<FastStages> kStageSuperWipeView{"stageSuperWipeView"};

/// Whether the main campaign has a point to sweep, and the player has the stamina for it.
bool canSweep(World& world);

/// The badges of the campaign and their rewards.
inline constexpr Popup<> kStageBadgeView{"stageBadgeView"};

/// A question with up to three answers; all are text keys.
struct StageQuestion {
  std::string question;
  std::vector<std::string> answer;
  // The replies, one for each answer.
  std::vector<std::string> text;
  // The right answer, from 1.
  int right = 1;
  FIELDS(question, answer, text, right)
};
inline constexpr Popup<StageQuestion> kStageAnswerTipView{"stageAnswerTipView"};

/// The hero that the player gets next for progress in the main campaign.
inline constexpr Popup<> kStageHeroPresentView{"StageHeroPresentView"};

/// The rules of the hard campaign.
inline constexpr Popup<TextBoard> kHardStageRuleView{"HardStageRuleView"};

/// A warning that the player can switch off for the rest of the day. Check isSilentToday() before opening it.
struct DailyWarning {
  // The text of the warning. If it is empty, the popup warns that little vitality is left.
  std::string content;
  // The texts on the buttons. If they are empty, the buttons say OK and Cancel.
  std::string okText, cancelText;
  // The key for isSilentToday().
  std::string key = "AdventureWeakTip_Time";
  FIELDS(content, okText, cancelText, key)
};
inline constexpr Popup<DailyWarning, AlertAnswer> kAdventureWeakTipView{"adventureWeakTipView"};

inline constexpr Event<StageWipe> EVT_STAGE_WIPE_SUCC{"EVT_STAGE_WIPE_SUCC"};
/// A reward of a hard point was taken.
inline constexpr Event<> EVT_HARDSTAGE_POINTREWARD_SUCC{"EVT_HARDSTAGE_POINTREWARD_SUCC"};
/// The player has bought more tries at an elite point.
inline constexpr Event<> EVT_STAGE_RESETTIMES_SUCC{"EVT_STAGE_RESETTIMES_SUCC"};

/// A way to grow stronger that would help now.
struct GrowthTip {
  // A name for Pictures.
  std::string icon;
  // A text key
  std::string name;
  Route way;
  // The combat value that the team gains if the player buys all he can pay for; 0 when there is nothing to buy.
  double gain = 0;
  // Values for the placeholders in the text `name`.
  Value nameParams = Value::map();
};

/// Tips after a defeat in a mode other than the campaign, the best first. `teamType` is a TeamType.
std::vector<GrowthTip> getGrowthTips(Client& client, std::string_view teamType);

}  // namespace qel
