/*
 * Runs a daily gem game in which players open packs, open them again for better gems and take the
 * rewards of all packs together. open() and reopen() draw gems through ClubTolvek and pass the
 * packs to store(), which saves them in the player's tree and the total score in a server secret,
 * and to tellFind(), which announces orange gems. The rewards are paid by finish(), or mailed by
 * newDay() if the player has not finished. Neighbours have no stored packs: neighboursFinds()
 * works out their whole day at once, and findsSince() and rank() show each find when its time has
 * come.
 */
#include "server/features/club/Trunk.h"

#include <algorithm>
#include <set>
#include <utility>

#include "common/Tree.h"
#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "protocol/club.h"
#include "protocol/develop.h"
#include "qel/gameplay/club/model/ClubTechnology.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "server/core/Goods.h"
#include "server/core/Mail.h"
#include "server/features/club/ClubFacts.h"
#include "server/features/club/ClubRequests.h"
#include "server/features/debug/DebugOperations.h"
#include "server/neighbours/Neighbours.h"

namespace qel {
namespace {

using namespace protocol::club;
namespace codes = protocol::develop;

// Everything that a player has done today lies under this node: packs, bigPrize, free, paid and
// manualFinish. Removing the node therefore resets the day in one step.
const std::string kToday = "player.playerClub.playerTVInfo";
// The server's secret with real players' finds of orange gems: [{time (ms), rid, itemId, amount}].
constexpr const char* kFinds = "clubFinds";
// The server's secret with real players' scores of today's gems: {day, scores: {rid: score}}.
constexpr const char* kScores = "clubScores";
// The list is shared by all players, so a busy hour can push older finds out before everyone has
// asked for them.
constexpr std::size_t kMostFinds = 50;
// The least seconds between two finds of neighbours that are announced.
constexpr std::int64_t kPause = 20;

int orangeIn(const TolvekPack& pack) {
  return static_cast<int>(std::ranges::count(pack.gemsQualityList, static_cast<int>(GemQuality::orange)));
}

}  // namespace

// The handlers capture `this`, so the Trunk must live as long as the server can call them.
Trunk::Trunk(Server& server) : _server(server) {
  handleMember(server, kOpenNewPack, [this](Server&, PlayerData& player, Club&) { return open(player); });
  handleMember(server, kReopenPack,
               [this](Server&, PlayerData& player, Club&, const PackIndex& asked) { return reopen(player, asked); });
  handleMember(server, kGetAnnounce,
               [this](Server&, PlayerData&, Club&, const Since& asked) { return findsSince(asked); });
  handleMember(server, kTolvekRank,
               [this](Server&, PlayerData& player, Club&, const Page& asked) { return rank(player, asked); });
  // Players who have left the club still get the rewards of the packs that they have opened.
  server.handle(kTolvekFinish, [this](PlayerData& player) { return finish(player); });
  server.onNewDay([this](PlayerData& player) { newDay(player); });
  // Neighbours never pass through tellFind(), so their orange gems reach the weekly count here.
  // The finds of the whole day are added at once, even those whose time is still to come.
  server.get<Clubs>().onClubDay([this](Club& club) {
    for (const Find& find : neighboursFinds())
      if (find.orange > 0 && club.members.contains(find.rid)) club.week[ClubDeed::kOrange][find.rid] += find.orange;
  });

  auto& debug = server.get<DebugOperations>();
  // This drops the day without mailing its rewards, and the next open() counts as the first of the
  // day.
  debug.add(285, [](PlayerData& player, const Value&) -> std::string {
    player.remove(kToday);
    return {};
  });
  constexpr int kRanking = 31;
  debug.add(413, kRanking, [this](PlayerData&, const Value& values) { return fillRanking(values); });
  debug.add(286, [this](PlayerData& player, const Value&) -> std::string {
    allowReopening(player);
    return {};
  });
  debug.add(287, [](PlayerData& player, const Value&) -> std::string {
    player.set(kToday + ".manualFinish", false);
    return {};
  });
}

// The numbers are set, not added, so a second call restores the full allowance instead of doubling
// it. The free part depends on the club that the player is in at this moment.
void Trunk::allowReopening(PlayerData& player) {
  ConfigReader& config = player.world().config();
  player.set(kToday + ".free", config.constant("TolVek_ResetFreeTimes").integer() + helpOf(player).freeReopenings);
  player.set(kToday + ".paid", config.constant("TolVek_ResetTimes").integer());
}

// A player without a club gets a Help of zeros, so callers need no check of their own. Both
// technology points are dereferenced at once and must exist in the configuration.
Trunk::Help Trunk::helpOf(const PlayerData& player) const {
  const auto club = _server.get<Clubs>().of(player);
  if (!club) return {};
  const ClubTechnologyList points = technologyOf(_server, *club);
  const ClubTechPoint &packing = *points.getPointById("Club_TolVek_Reward"),
                      &again = *points.getPointById("Club_TolVek_Free");
  return {.luck = packing.getTechPointParameter("showNumber"),
          .better = packing.getTechPointParameter("betterReward"),
          .clubCurrency = static_cast<int>(packing.getTechPointParameter("reward")),
          .freeReopenings = static_cast<int>(again.getTechPointParameter("times"))};
}

// `packs` must not be empty, because the best pack is dereferenced; both callers pass at least
// one. Of packs with equal scores the earliest becomes bigPrize.
void Trunk::store(PlayerData& player, const std::vector<TolvekPack>& packs) {
  player.set(kToday + ".packs", writeFields(packs));
  const auto worth = [&](const TolvekPack& pack) { return ClubTolvek(player.world()).getScore({pack}); };
  const auto best =
      std::ranges::max_element(packs, [&](const TolvekPack& a, const TolvekPack& b) { return worth(a) < worth(b); });
  player.set(kToday + ".bigPrize", writeFields(*best));
  // The score of all packs replaces the player's earlier one, so storing the same packs twice does
  // not count them twice.
  scoresToday().set(player.roleId(), ClubTolvek(player.world()).getScore(packs));
}

// Nothing clears the scores when a day ends. The first call on a new day finds another day number
// and starts an empty map, so writers must come through here. The result refers into the secret
// itself, and changes to it are stored.
Value& Trunk::scoresToday() {
  Value& scores = _server.secret(kScores);
  const std::int64_t today = _server.get<Clubs>().today();
  if (scores["day"].integer() != today) scores = Value::map({{"day", today}, {"scores", Value::map()}});
  return scores.edit("scores");
}

// Neighbours with a find today are skipped, since rank() lists them already and they would appear
// twice. A neighbour that got a score from an earlier call gets a new one and counts again towards
// `count`.
std::string Trunk::fillRanking(const Value& values) {
  const std::int64_t least = std::max<std::int64_t>(values["min"].integer(), 0);
  // With min 100 and max 150 the span is 50, which is added to 100 as a random part. If max is
  // below min, the span is 0 and everyone gets min. The upper bound keeps the cast to int below
  // from overflowing.
  const std::int64_t span = std::clamp<std::int64_t>(values["max"].integer() - least, 0, 1 << 30);
  const std::string club = values["subId"].text();
  std::set<std::string> found;
  for (const Find& find : neighboursFinds()) found.insert(find.rid);
  Value& scores = scoresToday();
  std::int64_t left = values["count"].integer();
  for (int number = 1; number <= Neighbours::kPerTown && left > 0; ++number) {
    const std::string rid = _server.get<Neighbours>().roleId(number);
    if (found.contains(rid) || (!club.empty() && _server.get<Clubs>().clubOf(rid) != club)) continue;
    scores.set(rid, least + _server.world().random().random(0, static_cast<int>(span)));
    --left;
  }
  return left > 0 ? "All others have opened packs today." : "";
}

AnswerTo<Written<TolvekPack>> Trunk::open(PlayerData& player) {
  const ClubTolvek trunk(player.world());
  if (trunk.getLeaveOpenCount() < 1) return codes::kNoTimesLeft;
  std::vector<TolvekPack> packs = trunk.getRecordList();
  const Help help = helpOf(player);
  // The first pack of the day brings the reopenings. The test uses the list as it was before the
  // new pack is added; later packs must not refill the allowance.
  if (packs.empty()) allowReopening(player);
  TolvekPack pack{.gemsQualityList = trunk.drawGems(help.luck), .ribbons = help.clubCurrency};
  // The reward depends on the gems, so it is chosen after they are drawn.
  pack.rewardId = trunk.rewardFor(pack.gemsQualityList, help.better);
  packs.push_back(pack);
  store(player, packs);
  tellFind(player, orangeIn(pack));
  return Written<TolvekPack>(writeFields(pack));
}

AnswerTo<Written<TolvekPack>> Trunk::reopen(PlayerData& player, const PackIndex& asked) {
  const ClubTolvek trunk(player.world());
  std::vector<TolvekPack> packs = trunk.getRecordList();
  // The index counts from 1, as the subtraction below shows, so 0 and anything beyond the opened
  // packs are refused before a reopening is used or paid for.
  if (asked.index < 1 || asked.index > static_cast<int>(packs.size())) return codes::kBadRequest;
  if (trunk.getLeaveDiamondReopenCount() < 1) return codes::kNoTimesLeft;
  // Free reopenings go first. Otherwise the diamonds are spent before the paid count goes down, so
  // a player who cannot pay keeps both the count and the old gems.
  if (trunk.getFreeReopenCount() > 0)
    player.add(kToday + ".free", -1);
  else if (const int code = spend(player, {{std::string(CurrencyIdKind::kDiamond), trunk.getDiamondReopenCost()}}))
    return code;
  else
    player.add(kToday + ".paid", -1);

  TolvekPack& pack = packs[static_cast<std::size_t>(asked.index) - 1];
  const int before = orangeIn(pack);
  const Help help = helpOf(player);
  const std::vector<int> drawn = trunk.drawGems(help.luck);
  // Each place keeps the better of its old and new gem: qualities 3, 1, 2 with a draw of 2, 4, 2
  // become 3, 4, 2. The draw must not be longer than the pack. The ribbons stay as open() set
  // them, but the reward is chosen anew.
  for (std::size_t i = 0; i < drawn.size(); ++i) pack.gemsQualityList[i] = std::max(pack.gemsQualityList[i], drawn[i]);
  pack.rewardId = trunk.rewardFor(pack.gemsQualityList, help.better);
  const TolvekPack opened = pack;
  store(player, packs);
  // Only the gain is announced: a pack that had one orange gem and now has three reports two.
  // Without the subtraction the first would be counted again.
  tellFind(player, orangeIn(opened) - before);
  return Written<TolvekPack>(writeFields(opened));
}

// manualFinish is the mark that the rewards are paid. It refuses a second request here and keeps
// newDay() from mailing the same rewards.
AnswerTo<TakenRewards> Trunk::finish(PlayerData& player) {
  const ClubTolvek trunk(player.world());
  const Rewards all = trunk.getAllRewards();
  if (all.empty() || trunk.getManualFinish()) return codes::kAlreadyDone;
  player.set(kToday + ".manualFinish", true);
  return TakenRewards{give(player, writeFields(all))};
}

/// Mails the rewards that the player has not taken, and begins the day anew.
void Trunk::newDay(PlayerData& player) {
  // Without this node the player has opened nothing since the last reset, so there is nothing to
  // mail or remove.
  if (player.at(kToday).isNull()) return;
  const ClubTolvek trunk(player.world());
  if (const Rewards all = trunk.getAllRewards(); !all.empty() && !trunk.getManualFinish())
    sendMail(player, "Mail_TolVek", {}, writeFields(all));
  // The removal has to come last, because the rewards above are worked out from the packs stored
  // under this node.
  player.remove(kToday);
}

// --- announcements and the ranking

void Trunk::tellFind(PlayerData& player, int orange) {
  // Most often a reopened pack has no new orange gem, and then neither the list nor the club
  // changes.
  if (!orange) return;
  Value& finds = _server.secret(kFinds);
  finds.push(Value::map({{"time", _server.world().serverMillis()},
                         {"rid", player.roleId()},
                         {"itemId", ClubTolvek(player.world()).getGemItem(static_cast<int>(GemQuality::orange))},
                         {"amount", orange}}));
  tree::keepLast(finds, kMostFinds);
  auto& clubs = _server.get<Clubs>();
  // A player without a club still appears in the announcements; only the weekly count and the
  // club's log are left out. The club is kept after both changes, so that they are stored
  // together.
  if (auto club = clubs.of(player)) {
    club->week[ClubDeed::kOrange][player.roleId()] += orange;
    clubs.note(*club, "Club_News_Bead", Value::map({{"name", player.at("player.nickname")}}));
    clubs.keep(*club);
  }
}

// The list is built on the first call of a day and then reused. The returned reference is valid as
// a list of that day only, since the first call on the next day clears and refills it.
const std::vector<Trunk::Find>& Trunk::neighboursFinds() {
  const std::int64_t today = _server.get<Clubs>().today();
  if (std::exchange(_neighboursDay, today) == today) return _neighboursFinds;
  _neighboursFinds.clear();
  const auto& town = _server.get<Neighbours>();
  ConfigReader& config = _server.world().config();
  const Value &chances = config.constant("TolVek_GemChance"), &scores = config.constant("TolVek_RankScoreRule");
  const std::int64_t begin = _server.get<Clubs>().todayBegan();
  constexpr int kGems = 25;
  // Neighbours open their packs from 08:00 to 22:00: kFrom counts seconds from 05:00, and kLong is how long that lasts.
  constexpr double kFrom = 3 * 3600, kLong = 14 * 3600;
  for (int number = 1; number <= Neighbours::kPerTown; ++number) {
    const std::string rid = town.roleId(number);
    const Neighbour& one = *town.neighbour(rid);
    // A neighbour whose draw is above his zeal opens nothing today, and so appears in neither the
    // ranking nor the announcements.
    if (one.randomFor("trunk", today) > one.zeal(town.age())) continue;
    // A draw of 0.5 gives 10800 + 25200 = 36000 seconds after the day began, which is 15:00.
    Find find{.time = begin + static_cast<std::int64_t>(kFrom + one.randomFor("trunkTime", today) * kLong), .rid = rid};
    for (int gem = 0; gem < kGems; ++gem) {
      // The number differs for each day and gem: day 10 uses 250 to 274, and day 11 starts at 275.
      double lot = one.randomFor("bead", today * kGems + gem);
      std::size_t place = 0;
      // The draw walks through the chances, subtracting each one it passes. With chances 0.5, 0.3
      // and 0.2, a lot of 0.7 passes the first, leaves 0.2 and stops at the second. The last row
      // takes whatever remains, so rounding cannot lead past the end.
      while (place + 1 < chances.size() && lot >= chances.at(place)["chance"].number())
        lot -= chances.at(place++)["chance"].number();
      for (const Value& rule : scores.items())
        if (rule["id"] == chances.at(place)["id"]) find.score += rule["score"].integer();
      // The last row of the chances counts as orange, so the order of that table matters.
      find.orange += place + 1 == chances.size();
    }
    _neighboursFinds.push_back(find);
  }
  // findsSince() measures the pause from one find to the next and relies on this order.
  std::ranges::sort(_neighboursFinds, [](const Find& a, const Find& b) { return a.time < b.time; });
  return _neighboursFinds;
}

Finds Trunk::findsSince(const Since& asked) {
  constexpr std::size_t kMostAtOnce = 10;
  constexpr std::int64_t kLookBack = 3600;
  const auto& town = _server.get<Neighbours>();
  // Whatever time the client sends, it gets at most the last hour.
  const std::int64_t now = _server.world().serverMillis(), since = std::max(asked.since, now - kLookBack * 1000);
  std::vector<Finds::Find> finds;
  for (const Value& find : std::as_const(_server).secret(kFinds).items())
    if (find["time"].integer() > since)
      finds.push_back({find["time"].integer(), town.resident(find["rid"].view()).name, find["itemId"].text(),
                       find["amount"].asInt()});
  const std::string orange = ClubTolvek(_server.world()).getGemItem(static_cast<int>(GemQuality::orange));
  std::int64_t last = 0;
  // The pause counts from the last neighbour's find that was announced, not from the last one
  // seen. Of finds at 100, 110 and 125 seconds, the second is dropped and the third stays. Finds
  // of real players neither cause a pause nor wait for one.
  for (const Find& find : neighboursFinds())
    if (const std::int64_t time = find.time * 1000;
        find.orange > 0 && time > since && time <= now && time - last >= kPause * 1000)
      finds.push_back({last = time, town.resident(find.rid).name, orange, find.orange});
  std::ranges::stable_sort(finds, [](const auto& a, const auto& b) { return a.time < b.time; });
  // The oldest go first, so the ten latest remain.
  if (finds.size() > kMostAtOnce) finds.erase(finds.begin(), finds.end() - kMostAtOnce);
  return {std::move(finds)};
}

GemRanking Trunk::rank(const PlayerData& player, const Page& asked) {
  std::vector<std::pair<std::int64_t, std::string>> order;
  const Value& today = std::as_const(_server).secret(kScores);
  // This reads the secret without scoresToday() and so without a reset, which is why it must
  // compare the day itself. Yesterday's scores are ignored until someone stores a new one.
  if (today["day"].integer() == _server.get<Clubs>().today())
    for (const auto& [rid, score] : today["scores"].members()) order.emplace_back(score.integer(), rid);
  const std::int64_t now = _server.world().get<TimeUtil>().now();
  // Neighbours join the ranking once their time has come, with the score of all their packs.
  for (const Find& find : neighboursFinds())
    if (find.time <= now) order.emplace_back(find.score, find.rid);
  // Equal scores keep the order in which they were added, so stored scores stand before those of
  // neighbours' finds.
  std::ranges::stable_sort(order, [](const auto& a, const auto& b) { return a.first > b.first; });
  const auto row = [&](std::size_t place) {
    const Resident one = _server.get<Neighbours>().resident(order[place].second);
    return GemRanking::Row{one.roleId, one.name, one.head, one.headFrame, order[place].first};
  };
  GemRanking ranking{.lb = clubPage(asked, order.size(), row)};
  const auto own = std::ranges::find_if(order, [&](const auto& one) { return one.second == player.roleId(); });
  // A player without a score today has no row of his own. The position counts from 0 and the rank
  // from 1.
  if (own != order.end()) {
    const auto place = static_cast<std::size_t>(own - order.begin());
    ranking.pr = row(place);
    ranking.pr->rank = static_cast<int>(place) + 1;
  }
  return ranking;
}

// Asking for the Trunk is enough, because its constructor registers all handlers.
void clubTrunk(Server& server) { server.get<Trunk>(); }

}  // namespace qel
