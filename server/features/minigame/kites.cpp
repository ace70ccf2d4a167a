#include <map>

#include "config/ConfigReader.h"
#include "protocol/minigame.h"
#include "qel/gameplay/condition/model/DeedKind.h"
#include "qel/gameplay/minigame/model/plane/MiniPlanePoint.h"
#include "server/features/minigame/Games.h"

namespace qel {
namespace {

/// What is possible in a play: rewards and score of all enemies that have come in the time played, the most that a
/// victory adds to the score, and the second in which the boss comes.
struct Possible {
  std::map<std::string, std::int64_t> rewards;
  int score = 0, victory = 0;
  double boss = 0;
};
Possible possibleIn(const MiniGameReport& play) {
  Possible possible;
  // In the campaign the settings are those of the point.
  const Value& campaignPoint = play.settings["MiniGameConfig"]["point"];
  const MiniPlanePoint point = readMiniPlanePoint(
      play.player.world().config(), (campaignPoint.present() ? campaignPoint : play.settings["Point"]).view());
  for (const MiniPlanePoint::Wave& wave : point.waves) {
    const MiniPlaneEnemy& enemy = point.enemies.at(wave.enemy);
    if (enemy.isBoss == 1) possible.boss = wave.at;
    for (int i = 0; i < wave.count && wave.at + wave.gap * i <= play.seconds; ++i) {
      ++possible.rewards[enemy.boomReward];
      possible.score += enemy.score;
    }
  }
  possible.victory = point.lives * point.lifeScore + static_cast<int>(point.bossTime) * point.secondScore;
  return possible;
}

std::optional<int> kitesScore(const MiniGameReport& play) {
  const Possible possible = possibleIn(play);
  const Value* won = play.params.find("isWin");
  const int score = play.params["score"].asInt(-1);
  if (!won || (won->boolean() && play.seconds < possible.boss)) return std::nullopt;
  if (score > possible.score + (won->boolean() ? possible.victory : 0)) return std::nullopt;
  for (const auto& [id, times] : play.params["rewards"].members()) {
    const auto sent = possible.rewards.find(std::string(id));
    const double number = times.number(-1);
    if (id.empty() || sent == possible.rewards.end() || number < 0 || number > static_cast<double>(sent->second))
      return std::nullopt;
  }
  return score;
}

Amounts kitePicks(const MiniGameReport& play) { return contentOf(play.player.world(), play.params["rewards"]); }

void countKiteFight(const MiniGameReport& play, int) {
  play.player.did({DeedKind::kPlanePlay});
  if (!play.params["isWin"].boolean()) return;
  play.player.set(play.path + "everKillBoss", true);
  play.player.did({DeedKind::kPlaneBoss});
}

}  // namespace

MiniGames::Game kites() { return {.score = kitesScore, .picks = kitePicks, .counted = countKiteFight}; }

}  // namespace qel
