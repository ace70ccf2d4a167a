// Top Billing: see RuxFightHost.
#include "protocol/ruxfight.h"

#include <algorithm>
#include <memory>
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

// Registers the debug operations by number. The lambdas keep a reference to the host, so it has to
// outlive them. Operations that have something to tell return the host's text; the others return
// an empty string, and need the explicit return type because `{}` alone gives no type to deduce.
void addDebugOperations(Server& server, RuxFightHost& host) {
  auto& debug = server.get<DebugOperations>();
  debug.add(259, [&host](PlayerData& player, const Value&) { return host.giveBye(player); });
  debug.add(268, [&host](PlayerData& player, const Value&) { return host.describe(player); });
  debug.add(270, [&host](PlayerData& player, const Value& values) -> std::string {
    // Only a mode of exactly 1 passes true; any other number passes false.
    host.finishRounds(player, values["mode"].integer() == 1);
    return {};
  });
  debug.add(399, [&host](PlayerData& player, const Value& values) {
    // The uid is lowered by one on its way to the host: 1 arrives as 0.
    return host.setPoints(player, countOf(values["uid"]) - 1, countOf(values["count"]), countOf(values["min"]),
                          countOf(values["max"]));
  });
  debug.add(261, [&host](PlayerData& player, const Value&) -> std::string {
    host.restartDay(player);
    return {};
  });
  debug.add(262, [&host](PlayerData& player, const Value&) -> std::string {
    // The plan is read when the operation runs, not when it is registered.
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

// Offers the host's ranking to Ranks. The four callbacks share one vector, which lives as long as
// any of them does. `places` and `placeOf` refill it, while `size` and `more` read what the last
// refill has left; before the first one, the size is 0 and a row gets the value 0.
void addRanking(Server& server, RuxFightHost& host) {
  // All who are ranked, with their points. On a busy evening this order takes a while, so it is made once whenever a
  // page or a place is asked for; `size` and `more` then use the same one.
  const auto ranked = std::make_shared<std::vector<std::pair<std::string, int>>>();
  // Searches from the front, and yields the end of the list for a player who isn't ranked, so
  // callers have to test for that before they use the result.
  const auto find = [ranked](std::string_view rid) {
    return std::ranges::find_if(*ranked, [&](const auto& one) { return one.first == rid; });
  };
  server.get<Ranks>().add(
      protocol::rank::listKey(protocol::rank::kRuxFight),
      Ranks::Order{.places =
                       [&host, ranked](int from, int to) {
                         *ranked = host.ranking();
                         // Places count from 1 and the vector from 0, so `from` must be at least
                         // 1. Asked for places 1 to 10 with 3 ranked, the loop stops at min(10, 3)
                         // and returns three ids; a page that starts behind the end comes back
                         // empty.
                         std::vector<std::string> places;
                         for (int place = from; place <= std::min(to, static_cast<int>(ranked->size())); ++place)
                           places.push_back((*ranked)[static_cast<std::size_t>(place) - 1].first);
                         return places;
                       },
                   .placeOf =
                       [&host, ranked, find](std::string_view rid) {
                         *ranked = host.ranking();
                         // Index 0 becomes place 1, which leaves 0 free to mean unranked.
                         const auto found = find(rid);
                         return found == ranked->end() ? 0 : static_cast<int>(found - ranked->begin()) + 1;
                       },
                   .size = [ranked] { return static_cast<int>(ranked->size()); },
                   .more =
                       [ranked, find](std::string_view rid, Value& row) {
                         const auto found = find(rid);
                         row.set("value", found == ranked->end() ? 0 : found->second);
                       }});
}

}  // namespace

namespace features {

// Connects the requests of this mode, and the features around it, to one RuxFightHost. The lambdas
// are kept after this function returns. They can capture by reference because `server` and `host`
// are themselves references to objects that live elsewhere; a plain local variable captured like
// this would dangle.
void ruxfight(Server& server) {
  auto& host = server.get<RuxFightHost>();
  // Registers the handler and a step that runs before it. That step tests the unlock itself,
  // because it is registered apart from handleUnlocked. It calls evening() for its effect and
  // drops the result; odds() and bet() call it again and refuse when the result is empty.
  const auto handle = [&](const auto& ask, auto work) {
    handleUnlocked(server, "RUX", ask, std::move(work));
    // The fights of an evening take long, so their results stay even if the request is refused.
    server.beforeRequest(ask.opcode, [&](PlayerData& player) {
      if (SystemKeeper(player.world()).isUnlock("RUX")) host.evening(player);
    });
  };
  // Both refresh requests get the same full answer as entering.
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
  // This request names no round, so 0 is passed in its place. A kRoundBoxReward with round 0 ends
  // in the same call.
  handle(kOnekeyReward, [&](PlayerData& player, const Nothing&) { return host.openBoxes(player, 0); });
  // The answer is empty, but since the pulse goes through `handle`, it still lets evening() run
  // for a player who has unlocked the mode.
  handle(kInSystemPulse, [](PlayerData&, const Pulse&) { return Nothing(); });
  handle(kTourVsShow, [&](PlayerData& player, const Nothing&) { return host.highlights(player); });
  handle(kWatchTourVsShow,
         [&](PlayerData& player, const Highlight& asked) { return host.watchHighlight(player, asked); });
  // The report id alone picks the fight; who asks makes no difference.
  handle(kBattleRecord, [&](PlayerData&, const ReportToWatch& asked) { return host.watch(asked.reportId); });
  handle(kOddPlayerList, [&](PlayerData& player, const Nothing&) { return host.odds(player); });
  // `odd` is what the client has shown to the player. The host refuses the bet if its own odds
  // have fallen below that, and otherwise books its own: with 3.5 shown, a present 3.2 is refused,
  // and a present 4 is booked as 4.
  handle(kBets, [&](PlayerData& player, const Bet& asked) {
    return host.bet(player, asked.bettedId, asked.bettingType, asked.odd);
  });

  every(server, "ruxfight.day", TimeUtil::kDaySeconds, 0, [&](std::int64_t) { host.turnDay(); });
  // `show` gets the player and the report's id. `records` instead fights again from the fields of
  // a ContestFight and keeps only the records, so a change to those fields or to kRuxPunish also
  // changes what a shared report replays.
  server.get<ChatShares>().reports(
      GameEnvType::kRux, {.show = [&](PlayerData& player, const Value& id) { return host.show(player, id.view()); },
                          .records =
                              [&server](const Value& fight) {
                                return replayFight(server.world(), readFields<ContestFight>(fight),
                                                   kRuxPunish)["records"];
                              }});
  // Uses the same kRuxPunish as the replays above. The first argument of `fight` plays no part in
  // an exhibition and is dropped.
  server.get<GuessBoard>().add(
      GameEnvType::kRux, {.candidates = [&] { return host.lastEight(); },
                          .fight = [&](const std::string&, const std::string& attacker,
                                       const std::string& defender) { return host.exhibition(attacker, defender); },
                          .punish = std::string(kRuxPunish)});
  // The fact is set only for neighbours who are listed; for others the key is left alone rather
  // than set to 0.
  server.get<SmallTalk>().addFacts([&](const Neighbour& one, Value& facts) {
    if (host.isListed(server.get<Neighbours>().roleId(one.number()))) facts.set("listed", 1);
  });
  addRanking(server, host);
  addDebugOperations(server, host);
}

}  // namespace features
}  // namespace qel
