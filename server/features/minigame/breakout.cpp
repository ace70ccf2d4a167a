/*
 * Scores breakout from the reported kills and names its one-time bonus. A report counts only if
 * BreakoutGame finds it possible for the point's settings and the seconds measured by the server.
 */
#include "common/Fields.h"
#include "qel/gameplay/minigame/model/breakout/BreakoutGame.h"
#include "server/features/minigame/Games.h"

namespace qel {
namespace {

// The key of the player's data that notes that the bonus was paid. It is paid once in a visit.
constexpr const char* kCaught = "caught";

const Value& starWithReward(const MiniGameReport& play) {
  // Static because the function returns a reference, which must stay valid when no star has a
  // reward.
  static const Value kNone;
  for (const Value& star : play.settings["starCondition"].items())
    if (star.has("reward")) return star;
  return kNone;
}

}  // namespace

MiniGames::Game breakout() {
  return {.score = [](const MiniGameReport& play) -> std::optional<int> {
            ConfigReader& config = play.player.world().config();
            if (!BreakoutGame::isPossible(config, play.settings["MiniGameConfig"]["point"].view(), play.params,
                                          play.seconds))
              return {};
            return Breakout::scoreOf(config, readFields<std::map<std::string, int>>(play.params["kills"]));
          },
          .bonus = [](const MiniGameReport& play) -> std::string {
            if (!play.params["caught"].boolean() || play.player.at(play.path + kCaught).boolean()) return {};
            // Noted before the id is returned, so a later report that claims the catch gets an
            // empty id, which finish() pays nothing for.
            play.player.set(play.path + kCaught, true);
            return starWithReward(play)["reward"].text();
          }};
}

}  // namespace qel
