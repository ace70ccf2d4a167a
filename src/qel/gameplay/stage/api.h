#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "qel/base/AlertView.h"
#include "qel/base/View.h"
#include "qel/gameplay/common/TextBoardView.h"
#include "qel/gameplay/reward/model/Reward.h"

/// The campaign for other features: its map, its popups, what happens in it. What the player has won is Stages' to say:
///
///   push(kStageView);                            the map with the next fight
///   push(kStageView, {.pointId = "M01P04"});     what is to be known of that one
///   world().get<Stages>().isPass("M01P03")
namespace qel {

class Client;
class World;

/// Without a map it opens the one where the player goes on; with a point it opens what is to be known of that point.
struct OpenStage {
  std::string stageType = "NORMAL";
  std::string mapId;
  std::string pointId;
  // With its last point just now: the map celebrates.
  bool won = false;
  // Opened above the map, which then is the way back.
  Route way;
  FIELDS(stageType, mapId, pointId)
};
inline constexpr View<OpenStage> kStageView{"stageView"};

/// Who waits at a point, what can be won there, and the ways to win it.
struct OpenPoint {
  std::string pointId;
  FIELDS(pointId)
};
inline constexpr Popup<OpenPoint> kStagePointDetailView{"stagePointDetailView"};
inline constexpr Popup<OpenPoint> kElitePointDetailView{"ElitePointDetailView"};

/// A point of Storm Night: what waits for each of the two teams, who goes first, and its rewards.
struct OpenHardPoint {
  std::string pointId;
  bool showRankView = false;
  FIELDS(pointId, showRankView)
};
inline constexpr View<OpenHardPoint> kHardPointDetailView{"HardPointDetailView"};

/// Puts its two teams in order, and goes in.
struct HardStageEmbattle {
  std::string pointId;
  // Who fights first: 1 the sun team, 2 the moon team, 0 the one that went first the last time.
  int selectIndex = 0;
  FIELDS(pointId, selectIndex)
};
inline constexpr View<HardStageEmbattle> kHardStageEmbattleView{"HardStageEmbattleView"};

/// A fight was won; the rewards are in the player's hands already.
struct StageWin {
  std::string pointId;
  int stars = 0;
  Rewards rewards;
  Rewards firstRewards;
  std::int64_t exp = 0;
  FIELDS(pointId, stars, rewards, firstRewards, exp)
};
inline constexpr Popup<StageWin> kStageWinView{"stageWinView"};

/// The item that a sweep is for.
struct WipeTarget {
  std::string id;
  // How many the player needs in all; 0 for no end.
  std::int64_t needCount = 0;
  FIELDS(id, needCount)
};
/// Several fights of a point, done at once.
struct StageWipe {
  std::string pointId;
  // Asked for; fewer were done when stamina or tries ran out.
  int wipeTimes = 0;
  std::vector<Rewards> rewardItems;
  // What running activities added to each run.
  std::vector<Rewards> activityExtraReward;
  // For the whole sweep.
  Rewards extraReward;
  std::int64_t rewardPlayerExp = 0;
  std::int64_t rewardGold = 0;
  WipeTarget wipeTarget;
  FIELDS(pointId, wipeTimes, rewardItems, activityExtraReward, extraReward, rewardPlayerExp, rewardGold, wipeTarget)
};
inline constexpr Popup<StageWipe> kMainStageWipeView{"mainStageWipeView"};

/// Points to sweep, or to win the last stars at, without walking the maps.
enum class StageFastType { kSweep = 1, kChallenge = 2 };
struct FastStages {
  StageFastType fastType = StageFastType::kSweep;
  std::string stageType = "NORMAL";
  FIELDS(fastType, stageType)
};
inline constexpr Popup<FastStages> kStageSuperWipeView{"stageSuperWipeView"};

/// The play has something to sweep, and there is stamina for it.
bool canSweep(World& world);

/// The keepsakes of the campaign and their rewards.
inline constexpr Popup<> kStageBadgeView{"stageBadgeView"};

/// A question with up to three answers; all are text keys.
struct StageQuestion {
  std::string question;
  std::vector<std::string> answer;
  // What is said to each of them.
  std::vector<std::string> text;
  int right = 1;
  FIELDS(question, answer, text, right)
};
inline constexpr Popup<StageQuestion> kStageAnswerTipView{"stageAnswerTipView"};

/// The hero who joins next for what was won in the play.
inline constexpr Popup<> kStageHeroPresentView{"StageHeroPresentView"};

/// The rules of Storm Night.
inline constexpr Popup<TextBoard> kHardStageRuleView{"HardStageRuleView"};

/// A warning that the player may send away for the rest of the day. Whoever opens it asks isSilentToday() first.
struct WeakTip {
  // By default: there is little vitality left.
  std::string content;
  // By default OK and Cancel.
  std::string okText, cancelText;
  std::string key = "AdventureWeakTip_Time";
  FIELDS(content, okText, cancelText, key)
};
inline constexpr Popup<WeakTip, AlertAnswer> kAdventureWeakTipView{"adventureWeakTipView"};

inline constexpr Event<StageWipe> EVT_STAGE_WIPE_SUCC{"EVT_STAGE_WIPE_SUCC"};
/// A reward of a hard point was taken.
inline constexpr Event<> EVT_HARDSTAGE_POINTREWARD_SUCC{"EVT_HARDSTAGE_POINTREWARD_SUCC"};
/// The tries of an elite point were bought anew.
inline constexpr Event<> EVT_STAGE_RESETTIMES_SUCC{"EVT_STAGE_RESETTIMES_SUCC"};

/// A way to grow stronger that would help now.
struct GrowthTip {
  // A name for Pictures.
  std::string icon;
  // A text key
  std::string name;
  Route way;
  // Strength that the team has more, once all is bought that can be paid for; 0 for a lesson.
  double gain = 0;
  // For the gaps in its name.
  Value words = Value::map();
};

/// After a defeat elsewhere, for a kind of team: the best first.
std::vector<GrowthTip> getGrowthTips(Client& client, std::string_view teamType);

}  // namespace qel
