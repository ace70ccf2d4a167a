// Top Billing: see RuxFightHost.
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
#include "server/features/ruxfight/RuxFightHost.h"
#include "server/neighbours/SmallTalk.h"

namespace qel {

using namespace protocol::ruxfight;

namespace {

void addDebugOperations(Server& server, RuxFightHost& host) {
  auto& debug = server.get<DebugOperations>();
  debug.add(259, [&host](PlayerData& player, const Value&) { return host.giveBye(player); });
  debug.add(268, [&host](PlayerData& player, const Value&) { return host.describe(player); });
  debug.add(270, [&host](PlayerData& player, const Value& values) -> std::string {
    host.finishRounds(player, values["mode"].integer() == 1);
    return {};
  });
  debug.add(399, [&host](PlayerData& player, const Value& values) {
    return host.setPoints(player, countOf(values["uid"]) - 1, countOf(values["count"]), countOf(values["min"]),
                          countOf(values["max"]));
  });
  debug.add(261, [&host](PlayerData& player, const Value&) -> std::string {
    host.restartDay(player);
    return {};
  });
  debug.add(262, [&host](PlayerData& player, const Value&) -> std::string {
    host.moveTo(player, host.plan().applyEnds);
    return {};
  });
  debug.add(263, [&host](PlayerData& player, const Value&) -> std::string {
    host.moveTo(player, host.plan().matchesBegin);
    return {};
  });
  debug.add(264, [&host](PlayerData& player, const Value& values) -> std::string {
    host.setSpeed(player, values["velocity"].number(1));
    return {};
  });
  debug.add(267, [&host](PlayerData& player, const Value&) { return host.bringToLastEight(player); });
}

void addRanking(Server& server, RuxFightHost& host) {
  // A player's place and points; both are 0 for a player who is not ranked.
  const auto standing = [&host](std::string_view rid) {
    int place = 0;
    for (const auto& [one, points] : host.ranking())
      if (++place; one == rid) return std::pair(place, points);
    return std::pair(0, 0);
  };
  server.get<Ranks>().add(
      protocol::rank::listKey(protocol::rank::kRuxFight),
      Ranks::Order{.places =
                       [&host](int from, int to) {
                         std::vector<std::string> places;
                         int place = 0;
                         for (const auto& [rid, points] : host.ranking())
                           if (++place >= from && place <= to) places.push_back(rid);
                         return places;
                       },
                   .placeOf = [standing](std::string_view rid) { return standing(rid).first; },
                   .size = [&host] { return static_cast<int>(host.ranking().size()); },
                   .more = [standing](std::string_view rid, Value& row) { row.set("value", standing(rid).second); }});
}

}  // namespace

namespace features {

void ruxfight(Server& server) {
  auto& host = server.get<RuxFightHost>();
  const auto handle = [&](const auto& ask, auto work) {
    handleUnlocked(server, "RUX", ask, std::move(work));
    // The fights of an evening take long, so their results stay even if the request is refused.
    server.beforeRequest(ask.opcode, [&](PlayerData& player) {
      if (SystemKeeper(player.world()).isUnlock("RUX")) host.evening(player);
    });
  };
  for (const auto& ask : {kEnter, kRefreshCurrVsInfo, kRefreshTourInfo})
    handle(ask, [&](PlayerData& player, const Nothing&) { return host.enter(player); });
  handle(kApply, [&](PlayerData& player, const Nothing&) { return host.apply(player); });
  handle(kTeamUp, [&](PlayerData& player, const Teams& asked) { return host.teamUp(player, asked.form); });
  handle(kAutoTeamUp, [&](PlayerData& player, const Nothing&) { return host.autoTeamUp(player); });
  handle(kPlayerInfo,
         [&](PlayerData& player, const PlayerId& asked) { return host.playerInfo(player, asked.rid, false); });
  handle(kTodayPlayerInfo,
         [&](PlayerData& player, const PlayerId& asked) { return host.playerInfo(player, asked.rid, true); });
  handle(kFindCurRoundVsInfo, [&](PlayerData& player, const Nothing&) { return host.reports(player); });
  handle(kRoundBoxReward,
         [&](PlayerData& player, const Box& asked) { return host.openBoxes(player, static_cast<int>(asked.round)); });
  handle(kOnekeyReward, [&](PlayerData& player, const Nothing&) { return host.openBoxes(player, 0); });
  handle(kInSystemPulse, [](PlayerData&, const Pulse&) { return Nothing(); });
  handle(kTourVsShow, [&](PlayerData& player, const Nothing&) { return host.highlights(player); });
  handle(kWatchTourVsShow,
         [&](PlayerData& player, const Highlight& asked) { return host.watchHighlight(player, asked); });
  handle(kBattleRecord, [&](PlayerData&, const ReportToWatch& asked) { return host.watch(asked.reportId); });
  handle(kOddPlayerList, [&](PlayerData& player, const Nothing&) { return host.odds(player); });
  handle(kBets, [&](PlayerData& player, const Bet& asked) {
    return host.bet(player, asked.bettedId, asked.bettingType, asked.odd);
  });

  every(server, "ruxfight.day", TimeUtil::kDaySeconds, 0, [&](std::int64_t) { host.turnDay(); });
  server.get<ChatShares>().reports(
      GameEnvType::kRux, {.show = [&](PlayerData& player, const Value& id) { return host.show(player, id.view()); },
                          .records =
                              [&server](const Value& fight) {
                                return replayFight(server.world(), readFields<ContestFight>(fight),
                                                   kRuxPunish)["records"];
                              }});
  server.get<GuessBoard>().add(
      GameEnvType::kRux, {.candidates = [&] { return host.lastEight(); },
                          .fight = [&](const std::string&, const std::string& attacker,
                                       const std::string& defender) { return host.exhibition(attacker, defender); },
                          .punish = std::string(kRuxPunish),
                          .sharpness = 10});
  server.get<SmallTalk>().addFacts([&](const Neighbour& one, Value& facts) {
    if (host.isListed(server.get<Neighbours>().roleId(one.number()))) facts.set("listed", 1);
  });
  addRanking(server, host);
  addDebugOperations(server, host);
}

}  // namespace features
}  // namespace qel
