// Points of the campaign that are games. They pay no prizes of the Fairground and can be played without a limit. The
// player keeps the stars that he wins there.
#include <algorithm>
#include <set>

#include "common/Fields.h"
#include "config/ConfigReader.h"
#include "protocol/develop.h"
#include "protocol/minigame.h"
#include "protocol/stage.h"
#include "qel/gameplay/reward/model/Reward.h"
#include "qel/gameplay/stage/model/BaseStageMap.h"
#include "qel/gameplay/stage/model/BaseStagePoint.h"
#include "qel/gameplay/stage/model/Stages.h"
#include "server/core/Goods.h"
#include "server/features/minigame/Games.h"

namespace qel {
namespace {

using namespace protocol::minigame;
namespace codes = protocol::develop;

// A part of the player's data that clients don't see: the play that is not reported yet, {pointId, began (ms)}.
constexpr const char* kPointSecret = "stageGame";

// Returns null unless the point exists, is a game, is shown and is unlocked. Both enter and finish
// look the point up here, so a report is refused, too, if the point has closed in the meantime.
const BaseStagePoint* pointOf(PlayerData& player, const std::string& id) {
  const BaseStagePoint* point = player.world().get<Stages>().getPointById(id);
  return point && point->isGame() && point->canShow() && point->isUnlock() ? point : nullptr;
}

// Remembers the point and the server's time for finish. There is one place for an open play, so
// entering another point, or the same one again, replaces the earlier play.
AnswerTo<BegunPoint> enter(PlayerData& player, const PointRequest& asked) {
  const BaseStagePoint* point = pointOf(player, asked.pointId);
  if (!point) return codes::kLocked;
  player.secret(kPointSecret) = Value::map({{"pointId", point->getId()}, {"began", player.world().serverMillis()}});
  return BegunPoint{player.world().random().random(1, 1 << 30)};
}

// The limits are inclusive: with a time of 60, a play of 60 seconds meets the condition and one of
// 61 doesn't. If a condition has both time and times, time decides; with neither, the play must
// report caught.
bool isMet(const Value& condition, const Value& params) {
  if (condition.has("time")) return params["time"].number() <= condition["time"].number();
  if (condition.has("times")) return params["hurts"].number() <= condition["times"].number();
  return params["caught"].boolean();
}

/// Gives the reward for the first victory, and the rewards of new stars that have one.
std::vector<WonReward> rewardsFor(PlayerData& player, const BaseStagePoint& point, const std::set<int>& newStars) {
  std::vector<Rewards> all;
  const auto& rewards = player.world().get<RewardSystem>();
  if (!point.isPass()) all.push_back(rewards.getContent(point.getConfig()["FirstKillReward"].view()));
  for (const Value& star : point.getPointGameConfig()["starCondition"].items())
    if (star.has("reward") && newStars.contains(star["star"].asInt()))
      all.push_back(rewards.getContent(star["reward"].view()));
  std::vector<WonReward> won;
  // The same merged list is given and sent back, so the answer shows what was handed out.
  const Rewards merged = RewardSystem::mergeRewards(all);
  give(player, writeFields(merged));
  for (const Reward& one : merged) won.push_back({one.code, one.amount});
  return won;
}

AnswerTo<PlayedPoint> finish(const MiniGames& games, PlayerData& player, const PointReport& asked) {
  const BaseStagePoint* point = pointOf(player, asked.pointId);
  const Value play = std::as_const(player).secret(kPointSecret);
  // The report must be for the point that enter stored last.
  if (!point || play["pointId"].view() != point->getId()) return kNoOpenPlay;
  const Value& params = asked.params;
  const Value& settings = point->getPointGameConfig();
  // The time played comes from the server's clock and not from the report: 90500 ms since enter
  // are 90.5 seconds.
  const double seconds = (static_cast<double>(player.world().serverMillis()) - play["began"].number()) / 1000;
  const auto score =
      games.scoreOf(settings["MiniGameConfig"]["type"].text(), {player, params, seconds, settings, std::string()});
  // A refused score leaves the play open, so it can still be reported, with the time running on.
  if (!score) return kImpossibleScore;
  // From here the play is used up: the same report sent again finds no open play and gets no
  // second reward.
  player.secret(kPointSecret) = Value();
  const auto path = [&](const char* field) {
    return protocol::stage::pointPath(point->getOwner().getId(), point->getId(), field);
  };
  const int best = player.at(path("score")).asInt();
  std::vector<WonReward> rewards;
  int stars = 0;
  // Games that can't be lost are passed by playing them.
  if (const Value* through = params.find("isWin"); !through || through->boolean()) {
    std::set<int> newStars;
    int all = 0;
    // Counts the stars of this play and those ever won. If the player has stars 1 and 2 and now
    // meets the conditions of 2 and 3, stars is 2, newStars holds 3, and all is 3.
    for (const Value& condition : settings["starCondition"].items()) {
      const int star = condition["star"].asInt();
      const bool kept = isMet(condition, params), before = point->hasGameStar(star);
      if (kept && !before) newStars.insert(star);
      stars += kept;
      all += kept || before;
    }
    // Must come before isPass and the new stars are stored, because rewardsFor gives the reward
    // for the first victory only while the point isn't passed.
    rewards = rewardsFor(player, *point, newStars);
    player.set(path("isPass"), true);
    if (all > point->getStarCount()) player.set(path("stars"), all);
    for (const int star : newStars) player.set(path("gameStars.") + std::to_string(star), true);
  }
  // This stands outside the block for victories, so a lost play can set a new best score, too.
  if (*score > best) player.set(path("score"), *score);
  return PlayedPoint{*score, stars, rewards, std::max(best, *score), *score > best};
}

}  // namespace

void points(Server& server) {
  server.handle(kEnterMiniGame, enter);
  const auto& games = server.get<MiniGames>();
  server.handle(kFinishMiniGame,
                [&games](PlayerData& player, const PointReport& asked) { return finish(games, player, asked); });
}

}  // namespace qel
