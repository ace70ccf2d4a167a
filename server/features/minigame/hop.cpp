#include "config/ConfigReader.h"
#include "protocol/minigame.h"
#include "qel/gameplay/minigame/model/hop/MiniJumpPoint.h"
#include "server/features/minigame/Games.h"

namespace qel {
namespace {

/// The fewest seconds in which a roof can be reached. A player who jumps again as soon as he lands needs 1.04 on
/// average.
constexpr double kSecondsPerRoof = 1;

std::optional<int> hopScore(const MiniGameReport& play) {
  const auto floor = play.params["floor"].integer(-1), score = play.params["score"].integer(-1);
  const auto point =
      readFields<MiniJumpPoint>(play.player.world().config().row<"MiniJumpPoint">(play.settings["Point"].view()));
  if (floor < 0 || floor > point.lastFloor || static_cast<double>(floor) * kSecondsPerRoof > play.seconds) return {};
  const std::int64_t best =
      floor * (point.floorScore + point.middleScore * point.middleMost) + point.lives * point.lifeScore;
  return score >= floor * point.floorScore && score <= best ? std::optional(static_cast<int>(score)) : std::nullopt;
}

}  // namespace

MiniGames::Game hop() {
  return {.score = hopScore, .counted = [](const MiniGameReport& play, int) {
            const auto floor = play.params["floor"].integer();
            if (play.player.at(play.path + "historyHighStage").integer() < floor)
              play.player.set(play.path + "historyHighStage", floor);
          }};
}

}  // namespace qel
