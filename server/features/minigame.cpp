// Registers all minigames, and handles the requests for those that are always there.
#include "protocol/minigame.h"

#include "config/ConfigReader.h"
#include "protocol/develop.h"
#include "qel/gameplay/condition/model/DeedKind.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/minigame/model/ClubJumpGame.h"
#include "qel/gameplay/minigame/model/ClubMiniGameList.h"
#include "qel/gameplay/minigame/model/ClubPlaneGame.h"
#include "qel/gameplay/minigame/model/MiniGameConfig.h"
#include "server/core/Goods.h"
#include "server/features/debug/DebugOperations.h"
#include "server/features/minigame/Games.h"

namespace qel {
namespace {

using namespace protocol::minigame;
namespace codes = protocol::develop;

/// Handles a request about a game with `work`, or refuses it when the game is unknown or locked for the player.
template <class Params, class Reply, class Work>
void handleGame(Server& server, const Ask<Params, Reply>& ask, Work work) {
  // This is a reference to the server's own MiniGames, so the handler below may capture it by
  // reference and still use it after this function has returned. `work` is copied into the handler
  // for the same reason.
  auto& games = server.get<MiniGames>();
  server.handle(ask, [&games, work](PlayerData& player, const Params& asked) -> AnswerTo<Reply> {
    const BasicClubGame* game = player.world().get<ClubMiniGameList>().getGameById(asked.game);
    // The null check must come first, because the id of an unknown game finds no object to ask for
    // its unlock id. Unknown and locked games get the same code, so `work` can rely on a game that
    // exists and is open to the player.
    if (!game || !SystemKeeper(player.world()).isUnlock(game->getUnlockId()).unlocked) return codes::kLocked;
    return work(games, player, *game, asked);
  });
}

// Gives an empty map when nothing is stored for the game yet, so callers can set keys in the
// result or send it as it is.
Value dataOf(PlayerData& player, const std::string& id) {
  const Value& data = player.at(kClubGames + id);
  return data.isMap() ? data : Value::map();
}

/// Plays Hop for the player up to a floor, which uses one play. That sets no record, so it is refused when no prize is
/// left to win.
Answer sweepHop(MiniGames& games, PlayerData& player, const ClubJumpGame& hop, int floor) {
  // The floor is turned into the score that reaching it is worth: at 50 points a floor, floor 12
  // is swept as a score of 600.
  const Answer swept = games.sweep(player, hop.getId(), floor * hop.getPoint().floorScore);
  // An error from the sweep passes through with its own code. Only a success with an empty
  // "reward" becomes a refusal.
  return swept.resCode == GS_SUCCESS && swept.data["reward"].empty() ? Answer::refuse(kNoPrizesLeft) : swept;
}

Answer sweep(MiniGames& games, PlayerData& player, const BasicClubGame& game) {
  // This refusal stands unless one of the two branches below replaces it, so a game of another
  // kind, or one that can't be swept yet, ends with kNotReached.
  Answer answer = Answer::refuse(kNotReached);
  if (const auto* hop = dynamic_cast<const ClubJumpGame*>(&game); hop && hop->canSweep())
    answer = sweepHop(games, player, *hop, hop->getSweepFloor());
  if (const auto* kites = dynamic_cast<const ClubPlaneGame*>(&game); kites && kites->canSweep()) {
    answer = games.sweep(player, game.getId(), game.getConfig()["SweepScore"].asInt());
    player.did({DeedKind::kPlanePlay});
  }
  if (answer.resCode != GS_SUCCESS) return answer;
  // Read after the sweep, so that the reply shows the stored data as the sweep left it. The
  // sweep's own members are then laid over it and win where a key is in both.
  Value data = dataOf(player, game.getId());
  for (const auto& [key, value] : answer.data.members()) data.set(key, value);
  return data;
}

Answer custom(MiniGames& games, PlayerData& player, const BasicClubGame& game, const Value& params) {
  const std::string op = params["op"].text();
  if (const auto* hop = dynamic_cast<const ClubJumpGame*>(&game); hop && op == "sweepBest") {
    // Checked before the diamonds are spent, so a player who may not do this pays nothing.
    if (!hop->canSweepBest()) return Answer::refuse(kNotReached);
    if (const int code = spend(player, {{std::string(CurrencyIdKind::kDiamond), hop->getSweepMaxDiamond()}}))
      return Answer::refuse(code);
    // Unlike the ordinary sweep, which goes to getSweepFloor(), this one goes up to the highest
    // stage in the player's own history.
    return sweepHop(games, player, *hop, hop->getHistoryHighStage());
  }
  return Answer::refuse(codes::kBadRequest);
}

}  // namespace

namespace features {

void minigame(Server& server) {
  auto& games = server.get<MiniGames>();
  games.add(MiniGameType::kJump, hop());
  games.add(MiniGameType::kPlaneWar, kites());
  games.add(MiniGameType::kDarts, darts());
  games.add(MiniGameType::kProposal, proposal());
  games.add(MiniGameType::kBreakout, breakout());
  games.add(MiniGameType::kSarvik, sarvik());
  games.add(MiniGameType::kCircus, circus());
  games.add(MiniGameType::kPlumber, plumber());
  visits(server);
  pairs(server);
  points(server);
  clubTasks(server);
  server.get<DebugOperations>().add(281, [](PlayerData& player, const Value&) {
    player.remove(kClubGames + "ClubGame_Jump.used");
    return std::string();
  });
  constexpr int kClubRankings = 17;
  server.get<DebugOperations>().add(414, kClubRankings, [&server](PlayerData&, const Value& values) -> std::string {
    // The request names the game without its prefix: "Jump" becomes "ClubGame_Jump". The row is
    // looked up before any player's data is touched.
    const std::string game = "ClubGame_" + values["subId"].text();
    if (server.world().config().row<"ClubGame">(game).isNull()) return "There is no such game.";
    for (const std::string& roleId : server.roleIds())
      if (PlayerData* player = server.player(roleId)) player->remove(kClubGames + game + ".weeklyHighScore");
    return {};
  });

  handleGame(server, kInfo,
             [&server](MiniGames& games, PlayerData& player, const BasicClubGame& game, const GameRequest&) {
               // The club's additions are written into the player's data first, because the reply
               // is read from that data at the end.
               storeClubGains(server, player);
               games.showLimits(player);
               return dataOf(player, game.getId());
             });
  handleGame(server, kStart, [](MiniGames& games, PlayerData& player, const BasicClubGame& game, const GameRequest&) {
    return games.start(player, game.getId());
  });
  handleGame(server, kFinish,
             [](MiniGames& games, PlayerData& player, const BasicClubGame& game, const GameReport& asked) {
               return games.finish(player, game.getId(), asked.params);
             });
  handleGame(server, kRanks,
             [&server](MiniGames&, PlayerData& player, const BasicClubGame& game, const GamePage& asked) -> Answer {
               // A page of one place, such as 5 to 5, is accepted; 5 to 4 is refused.
               if (asked.end < asked.start) return Answer::refuse(codes::kBadRequest);
               return clubRanking(server, player, game.getId(), static_cast<int>(asked.start),
                                  static_cast<int>(asked.end));
             });
  handleGame(server, kSweep, [](MiniGames& games, PlayerData& player, const BasicClubGame& game, const GameRequest&) {
    return sweep(games, player, game);
  });
  handleGame(server, kBuyTimes,
             [](MiniGames& games, PlayerData& player, const BasicClubGame& game, const GameRequest&) {
               return games.buy(player, game.getId());
             });
  handleGame(server, kCustom,
             [&server](MiniGames& games, PlayerData& player, const BasicClubGame& game, const GameReport& asked) {
               // Every such request for a ClubPlaneGame goes to the club's rewards, so custom()
               // sees only the other games.
               if (const auto* kites = dynamic_cast<const ClubPlaneGame*>(&game))
                 return claimClubReward(server, player, *kites, asked.params);
               return custom(games, player, game, asked.params);
             });
}

}  // namespace features
}  // namespace qel
