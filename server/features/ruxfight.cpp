// Top Billing: see TopBilling.
#include "protocol/ruxfight.h"

#include <algorithm>

#include "legs/TimeUtil.h"
#include "protocol/develop.h"
#include "protocol/rank.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/ruxfight/model/RuxBattle.h"
#include "server/core/Goods.h"
#include "server/core/Timing.h"
#include "server/features/chat/ChatShares.h"
#include "server/features/debug/DebugOperations.h"
#include "server/features/rank/Ranks.h"
#include "server/features/ruxfight/TopBilling.h"
#include "server/neighbours/SmallTalk.h"

namespace qel {

using namespace protocol::ruxfight;

namespace {

void addDebugOperations(Server& server, TopBilling& house) {
  auto& debug = server.get<DebugOperations>();
  debug.add(259, [&house](PlayerData& player, const Value&) { return house.giveBye(player); });
  debug.add(268, [&house](PlayerData& player, const Value&) { return house.state(player); });
  debug.add(270, [&house](PlayerData& player, const Value& values) -> std::string {
    house.finishRounds(player, values["mode"].integer() == 1);
    return {};
  });
  debug.add(399, [&house](PlayerData& player, const Value& values) {
    return house.setPoints(player, countOf(values["uid"]) - 1, countOf(values["count"]), countOf(values["min"]),
                           countOf(values["max"]));
  });
  debug.add(261, [&house](PlayerData& player, const Value&) -> std::string {
    house.drawAnew(player);
    return {};
  });
  debug.add(262, [&house](PlayerData& player, const Value&) -> std::string {
    house.moveTo(player, house.plan().applyEnds);
    return {};
  });
  debug.add(263, [&house](PlayerData& player, const Value&) -> std::string {
    house.moveTo(player, house.plan().matchesBegin);
    return {};
  });
  debug.add(264, [&house](PlayerData& player, const Value& values) -> std::string {
    house.setSpeed(player, values["velocity"].number(1));
    return {};
  });
  debug.add(267, [&house](PlayerData& player, const Value&) { return house.lift(player); });
}

void addRanking(Server& server, TopBilling& house) {
  const auto placeOf = [&house](std::string_view rid) {
    const auto ranking = house.ranking();
    const auto found = std::find_if(ranking.begin(), ranking.end(), [&](const auto& one) { return one.first == rid; });
    return found == ranking.end() ? 0 : static_cast<int>(found - ranking.begin()) + 1;
  };
  server.get<Ranks>().add(
      protocol::rank::listKey(protocol::rank::kRuxFight),
      Ranks::Order{.places =
                       [&house](int from, int to) {
                         std::vector<std::string> places;
                         int place = 0;
                         for (const auto& [rid, points] : house.ranking())
                           if (++place >= from && place <= to) places.push_back(rid);
                         return places;
                       },
                   .placeOf = placeOf,
                   .size = [&house] { return static_cast<int>(house.ranking().size()); },
                   .more =
                       [&house, placeOf](std::string_view rid, Value& row) {
                         const int place = placeOf(rid);
                         row.set("value", place ? house.ranking()[static_cast<std::size_t>(place - 1)].second : 0);
                       }});
}

}  // namespace

namespace features {

void ruxfight(Server& server) {
  auto& house = server.get<TopBilling>();
  const auto handle = [&](int opcode, std::function<Answer(PlayerData&, const Value&)> work) {
    server.handle(opcode, [work = std::move(work)](Request request) -> Answer {
      if (const int code = refuseLocked(request.player, "RUX")) return Answer::refuse(code);
      return work(request.player, request.params);
    });
  };
  for (const int opcode : {kEnter, kRefreshCurrVsInfo, kRefreshTourInfo})
    handle(opcode, [&](PlayerData& player, const Value&) { return house.enter(player); });
  handle(kApply, [&](PlayerData& player, const Value&) { return house.apply(player); });
  handle(kTeamUp, [&](PlayerData& player, const Value& params) { return house.teamUp(player, params["form"]); });
  handle(kAutoTeamUp, [&](PlayerData& player, const Value&) { return house.autoTeamUp(player); });
  handle(kPlayerInfo, [&](PlayerData& player, const Value& params) {
    return house.playerInfo(player, params["rid"].text(), false);
  });
  handle(kTodayPlayerInfo,
         [&](PlayerData& player, const Value& params) { return house.playerInfo(player, params["rid"].text(), true); });
  handle(kFindCurRoundVsInfo, [&](PlayerData& player, const Value&) { return house.reports(player); });
  handle(kRoundBoxReward, [&](PlayerData& player, const Value& params) -> Answer {
    const auto round = static_cast<int>(params["round"].integer());
    return round > 0 ? house.openBoxes(player, round) : Answer::refuse(protocol::develop::kBadRequest);
  });
  handle(kOnekeyReward, [&](PlayerData& player, const Value&) { return house.openBoxes(player, 0); });
  handle(kInSystemPulse, [](PlayerData&, const Value&) { return Answer(Value::map()); });
  handle(kTourVsShow, [&](PlayerData& player, const Value&) { return house.highlights(player); });
  handle(kWatchTourVsShow,
         [&](PlayerData& player, const Value& params) { return house.watchHighlight(player, params); });
  handle(kBattleRecord, [&](PlayerData&, const Value& params) { return house.watch(params["reportId"].text()); });
  handle(kOddPlayerList, [&](PlayerData& player, const Value&) { return house.odds(player); });
  handle(kBets, [&](PlayerData& player, const Value& params) {
    return house.bet(player, params["bettedId"].text(), static_cast<int>(params["bettingType"].integer()),
                     params["odd"].number());
  });

  every(server, "ruxfight.day", TimeUtil::kDaySeconds, 0, [&](std::int64_t) { house.turnDay(); });
  server.get<ChatShares>().reports(
      GameEnvType::kRux, {.show = [&](PlayerData& player, const Value& id) { return house.show(player, id.view()); },
                          .records =
                              [&server](const Value& fight) {
                                return replayFight(server.world(), readFields<ContestFight>(fight),
                                                   kRuxPunish)["records"];
                              }});
  server.get<GuessBoard>().add(
      GameEnvType::kRux, {.card = [&] { return house.lastEight(); },
                          .fight = [&](const std::string&, const std::string& attacker,
                                       const std::string& defender) { return house.exhibition(attacker, defender); },
                          .punish = std::string(kRuxPunish),
                          .sharpness = 10});
  server.get<SmallTalk>().learn([&](const Neighbour& one, Value& facts) {
    if (house.isListed(server.get<Neighbours>().roleId(one.number()))) facts.set("listed", 1);
  });
  addRanking(server, house);
  addDebugOperations(server, house);
}

}  // namespace features
}  // namespace qel
