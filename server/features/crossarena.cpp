// The requests of the World Stage, where players fight the best of other towns.
#include "protocol/crossarena.h"

#include "protocol/rank.h"
#include "server/core/Goods.h"
#include "server/features/arena/ArenaLooks.h"
#include "server/features/arena/ArenaReports.h"
#include "server/features/chat/ChatShares.h"
#include "server/features/crossarena/CrossArenaHost.h"
#include "server/features/rank/Ranks.h"

namespace qel::features {

using namespace protocol::crossarena;

// Connects the requests to CrossArenaHost, which does most of the work, and offers the same
// contest to chat and to the rankings. The lambdas outlive this function but capture by reference.
// That works for `server` and `host`, which refer to objects outside it; a local variable captured
// in this way would dangle.
void crossarena(Server& server) {
  auto& host = server.get<CrossArenaHost>();
  // Each request registered through this helper first asks the host to admit the player. A code
  // other than 0 is the answer, and the work is not started.
  const auto handle = [&]<class Params, class Reply>(const Ask<Params, Reply>& ask, auto work) {
    server.handle(ask, [&host, work](PlayerData& player, const Params& asked) -> AnswerTo<Reply> {
      if (const int code = host.admit(player)) return code;
      return work(player, asked);
    });
  };
  handle(kCrossArenaData, [&](PlayerData& player, const Nothing&) { return host.describe(player); });
  handle(kRefreshRivals, [&](PlayerData& player, const Nothing&) { return host.describe(player, true); });
  handle(kBuyChallengeTimes, [&](PlayerData& player, const Nothing&) { return host.buyTimes(player); });
  handle(kEnterBattle, [&](PlayerData& player, const ChallengedRival& met) { return host.challenge(player, met); });
  handle(kReports, [&](PlayerData& player, const Nothing&) { return host.reports(player); });
  handle(kReportData, [&](PlayerData& player, const OneReport& one) { return host.watch(player, one.reportId); });
  handle(kScoreReward,
         [&](PlayerData& player, const ScoreBox& box) { return host.takeScoreRewards(player, box.score); });
  // Here 0 takes the place of the score of a single box, to ask for all boxes at once. The rank
  // rewards below use 0 in the same way.
  handle(kAllScoreRewards, [&](PlayerData& player, const Nothing&) { return host.takeScoreRewards(player, 0); });
  handle(kRankReward,
         [&](PlayerData& player, const GradeReached& grade) { return host.takeGradeRewards(player, grade.rankId); });
  handle(kAllRankRewards, [&](PlayerData& player, const Nothing&) { return host.takeGradeRewards(player, 0); });
  handle(kServerReward, [&](PlayerData& player, const Nothing&) { return host.takeTownReward(player); });
  handle(kBoost, [&](PlayerData& player, const Cheer& cheer) { return host.boost(player, cheer.cheeredId); });
  handle(kChangeSlogan, [&](PlayerData& player, const Motto& motto) {
    return changeMotto(server, player, "crossArena", motto.declareText);
  });
  handle(kChangeHeadImg,
         [](PlayerData& player, const Head& head) { return changeArenaHead(player, "crossArena", head.headImg); });

  // Chat needs two things of a shared fight: the report as the reader sees it, found by its id,
  // and the records, which come from replaying the stored fight.
  server.get<ChatShares>().reports(
      TeamType::kCrossArena,
      {.show = [&](PlayerData& player,
                   const Value& id) { return shownReport(server, host.contest(), player, id.text()); },
       .records =
           [&](const Value& fight) { return host.contest().replay(readFields<Contest::Fight>(fight))["records"]; }});
  // The ranking asks the contest each time instead of keeping a copy, so it follows the current
  // places. The host then adds its details to each row.
  server.get<Ranks>().add(protocol::rank::listKey(protocol::rank::kCrossArena),
                          Ranks::Order{.places = [&](int from, int to) { return host.contest().places(from, to); },
                                       .placeOf = [&](std::string_view id) { return host.contest().placeOf(id); },
                                       .size = [&] { return host.contest().size(); },
                                       .more = [&](std::string_view id, Value& row) { host.describe(id, row); }});
}

}  // namespace qel::features
