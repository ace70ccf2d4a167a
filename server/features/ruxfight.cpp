// Top Billing: see RuxFightHouse.
#include "protocol/ruxfight.h"

#include <utility>

#include "legs/TimeUtil.h"
#include "protocol/develop.h"
#include "protocol/rank.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/ruxfight/model/RuxBattle.h"
#include "server/core/Timing.h"
#include "server/core/Unlocked.h"
#include "server/features/chat/ChatShares.h"
#include "server/features/debug/DebugOperations.h"
#include "server/features/rank/Ranks.h"
#include "server/features/ruxfight/RuxFightHouse.h"
#include "server/neighbours/SmallTalk.h"

namespace qel {

using namespace protocol::ruxfight;

namespace {

void addDebugOperations(Server& server, RuxFightHouse& house) {
  auto& debug = server.get<DebugOperations>();
  debug.add(259, [&house](PlayerData& player, const Value&) { return house.giveBye(player); });
  debug.add(268, [&house](PlayerData& player, const Value&) { return house.describe(player); });
  debug.add(270, [&house](PlayerData& player, const Value& values) -> std::string {
    house.finishRounds(player, values["mode"].integer() == 1);
    return {};
  });
  debug.add(399, [&house](PlayerData& player, const Value& values) {
    return house.setPoints(player, countOf(values["uid"]) - 1, countOf(values["count"]), countOf(values["min"]),
                           countOf(values["max"]));
  });
  debug.add(261, [&house](PlayerData& player, const Value&) -> std::string {
    house.restartDay(player);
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
  debug.add(267, [&house](PlayerData& player, const Value&) { return house.bringToLastEight(player); });
}

void addRanking(Server& server, RuxFightHouse& house) {
  // A player's place and points; both are 0 for a player who is not ranked.
  const auto standing = [&house](std::string_view rid) {
    int place = 0;
    for (const auto& [one, points] : house.ranking())
      if (++place; one == rid) return std::pair(place, points);
    return std::pair(0, 0);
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
                   .placeOf = [standing](std::string_view rid) { return standing(rid).first; },
                   .size = [&house] { return static_cast<int>(house.ranking().size()); },
                   .more = [standing](std::string_view rid, Value& row) { row.set("value", standing(rid).second); }});
}

}  // namespace

namespace features {

void ruxfight(Server& server) {
  auto& house = server.get<RuxFightHouse>();
  const auto handle = [&](const auto& ask, auto work) {
    handleUnlocked(server, "RUX", ask, std::move(work));
    // The fights of an evening take long, so their results stay even if the request is refused.
    server.beforeRequest(ask.opcode, [&](PlayerData& player) {
      if (SystemKeeper(player.world()).isUnlock("RUX")) house.evening(player);
    });
  };
  for (const auto& ask : {kEnter, kRefreshCurrVsInfo, kRefreshTourInfo})
    handle(ask, [&](PlayerData& player, const Nothing&) { return house.enter(player); });
  handle(kApply, [&](PlayerData& player, const Nothing&) { return house.apply(player); });
  handle(kTeamUp, [&](PlayerData& player, const Teams& asked) { return house.teamUp(player, asked.form); });
  handle(kAutoTeamUp, [&](PlayerData& player, const Nothing&) { return house.autoTeamUp(player); });
  handle(kPlayerInfo,
         [&](PlayerData& player, const PlayerId& asked) { return house.playerInfo(player, asked.rid, false); });
  handle(kTodayPlayerInfo,
         [&](PlayerData& player, const PlayerId& asked) { return house.playerInfo(player, asked.rid, true); });
  handle(kFindCurRoundVsInfo, [&](PlayerData& player, const Nothing&) { return house.reports(player); });
  handle(kRoundBoxReward,
         [&](PlayerData& player, const Box& asked) { return house.openBoxes(player, static_cast<int>(asked.round)); });
  handle(kOnekeyReward, [&](PlayerData& player, const Nothing&) { return house.openBoxes(player, 0); });
  handle(kInSystemPulse, [](PlayerData&, const Pulse&) { return Nothing(); });
  handle(kTourVsShow, [&](PlayerData& player, const Nothing&) { return house.highlights(player); });
  handle(kWatchTourVsShow,
         [&](PlayerData& player, const Highlight& asked) { return house.watchHighlight(player, asked); });
  handle(kBattleRecord, [&](PlayerData&, const ReportToWatch& asked) { return house.watch(asked.reportId); });
  handle(kOddPlayerList, [&](PlayerData& player, const Nothing&) { return house.odds(player); });
  handle(kBets, [&](PlayerData& player, const Bet& asked) {
    return house.bet(player, asked.bettedId, asked.bettingType, asked.odd);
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
      GameEnvType::kRux, {.candidates = [&] { return house.lastEight(); },
                          .fight = [&](const std::string&, const std::string& attacker,
                                       const std::string& defender) { return house.exhibition(attacker, defender); },
                          .punish = std::string(kRuxPunish),
                          .sharpness = 10});
  server.get<SmallTalk>().addFacts([&](const Neighbour& one, Value& facts) {
    if (house.isListed(server.get<Neighbours>().roleId(one.number()))) facts.set("listed", 1);
  });
  addRanking(server, house);
  addDebugOperations(server, house);
}

}  // namespace features
}  // namespace qel
