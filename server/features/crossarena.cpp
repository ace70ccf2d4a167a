// The World Stage: contests with the best of other towns.
#include "protocol/crossarena.h"

#include "protocol/rank.h"
#include "server/core/Goods.h"
#include "server/features/arena/ArenaLooks.h"
#include "server/features/arena/ArenaReports.h"
#include "server/features/chat/ChatShares.h"
#include "server/features/crossarena/CrossArenaHouse.h"
#include "server/features/rank/Ranks.h"

namespace qel::features {

using namespace protocol::crossarena;

void crossarena(Server& server) {
  auto& house = server.get<CrossArenaHouse>();
  const auto handle = [&](int opcode, std::function<Answer(PlayerData&, const Value&)> work) {
    server.handle(opcode, [&house, work = std::move(work)](Request request) {
      if (const int code = house.admit(request.player)) return Answer::refuse(code);
      return work(request.player, request.params);
    });
  };
  handle(kCrossArenaData, [&](PlayerData& player, const Value&) { return Answer(house.tell(player)); });
  handle(kRefreshRivals, [&](PlayerData& player, const Value&) { return Answer(house.tell(player, true)); });
  handle(kBuyChallengeTimes, [&](PlayerData& player, const Value&) { return house.buyTimes(player); });
  handle(kEnterBattle, [&](PlayerData& player, const Value& params) { return house.challenge(player, params); });
  handle(kReports, [&](PlayerData& player, const Value&) { return house.reports(player); });
  handle(kReportData,
         [&](PlayerData& player, const Value& params) { return house.watch(player, params["reportId"].text()); });
  handle(kScoreReward, [&](PlayerData& player, const Value& params) {
    return house.takeScoreRewards(player, std::max(countOf(params["score"]), 1));
  });
  handle(kAllScoreRewards, [&](PlayerData& player, const Value&) { return house.takeScoreRewards(player, 0); });
  handle(kRankReward, [&](PlayerData& player, const Value& params) {
    return house.takeGradeRewards(player, std::max(countOf(params["rankId"]), 1));
  });
  handle(kAllRankRewards, [&](PlayerData& player, const Value&) { return house.takeGradeRewards(player, 0); });
  handle(kServerReward, [&](PlayerData& player, const Value&) { return house.takeTownReward(player); });
  handle(kBoost,
         [&](PlayerData& player, const Value& params) { return house.boost(player, params["cheeredId"].text()); });
  handle(kChangeSlogan, [&](PlayerData& player, const Value& params) {
    return changeMotto(server, player, "crossArena", params["declareText"]);
  });
  handle(kChangeHeadImg, [&](PlayerData& player, const Value& params) {
    return changeArenaHead(player, "crossArena", params["headImg"].text());
  });

  server.get<ChatShares>().reports(
      TeamType::kCrossArena,
      {.show = [&](PlayerData& player,
                   const Value& id) { return shownReport(server, house.order(), player, id.text()); },
       .records =
           [&](const Value& fight) { return house.order().replay(readFields<Contest::Fight>(fight))["records"]; }});
  server.get<Ranks>().add(protocol::rank::listKey(protocol::rank::kCrossArena),
                          Ranks::Order{.places = [&](int from, int to) { return house.order().places(from, to); },
                                       .placeOf = [&](std::string_view id) { return house.order().placeOf(id); },
                                       .size = [&] { return house.order().size(); },
                                       .more = [&](std::string_view id, Value& row) { house.describe(id, row); }});
}

}  // namespace qel::features
