// Requests about the club boss: his health, rankings, rewards and likes.
#include <algorithm>

#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "protocol/develop.h"
#include "qel/gameplay/club/model/ClubBoss.h"
#include "server/core/Goods.h"
#include "server/core/Timing.h"
#include "server/features/club/ClubBossFights.h"
#include "server/features/club/ClubBossHost.h"
#include "server/features/club/ClubBossRace.h"
#include "server/features/club/ClubRequests.h"
#include "server/neighbours/Neighbours.h"

namespace qel {
namespace {

using namespace protocol::club;
namespace codes = protocol::develop;

// Players by the damage that they have dealt to a boss: {damage, role id}.
using Order = std::vector<std::pair<double, std::string>>;

// Both lie inside the player's own boss data, so clubBossNow sends them along with the rest of it.
// `kLikes` holds the likes that are left, not those given. It stays null until the first like, and
// null counts as the full number.
const std::string kLikes = ClubBossHost::kInfo + ".likeTimes", kLiked = ClubBossHost::kInfo + ".likedIds";

// --- the boss and both clubs

Value topPlayers(Server& server, const Order& order) {
  constexpr std::size_t kTop = 3;
  Value top = Value::list();
  // With fewer than three players the list is just shorter, and for none it is empty. Ranks follow
  // the order given, so `order` must already have the most damage first.
  for (std::size_t i = 0; i < std::min(order.size(), kTop); ++i) {
    const Resident one = server.get<Neighbours>().resident(order[i].second);
    top.push(Value::map({{"rank", i + 1},
                         {"rid", one.roleId},
                         {"nickname", one.name},
                         {"headImg", one.head},
                         {"level", one.level},
                         {"dps", order[i].first}}));
  }
  return top;
}

// The attendance is for today, while the top players are for the present boss over the whole
// round. Unlike damageRanking, this keeps players with 0 damage, so a neighbour may appear here
// with 0.
Value ownSide(Server& server, const Club& club) {
  return Value::map({{"timestamp", server.world().get<TimeUtil>().now()},
                     {"clubId", club.id},
                     {"clubName", club.name},
                     {"icon", club.icon},
                     {"hpPct", club.boss.hpPct()},
                     {"allMemberCount", club.members.size()},
                     {"attendMemberCount", server.get<ClubBossHost>().cameToday(club).size()},
                     {"topPlayers", topPlayers(server, server.get<ClubBossHost>().hitters(club, club.boss.point))}});
}

// Only to be called when the club has a rival. ClubBossRace supplies health and damage, either as
// stored by a club with real players or calculated for a club of the town.
Value rivalSide(Server& server, const ClubBossRecord& boss) {
  const auto& clubs = server.get<Clubs>();
  const auto& race = server.get<ClubBossRace>();
  return Value::map({{"clubId", boss.rival},
                     {"clubName", clubs.nameOf(boss.rival)},
                     {"icon", clubs.iconOf(boss.rival)},
                     {"hpPct", race.rivalHpPct(boss)},
                     {"topPlayers", topPlayers(server, race.rivalHitters(boss))}});
}

Written<ClubBoss> clubBossNow(Server& server, PlayerData& player, const Club& club) {
  const ClubBossRecord& boss = club.boss;
  Value passed = Value::list();
  // Only the ids of the defeated bosses are sent. What the record keeps about each defeat stays on
  // the server.
  for (const auto& [point, fallen] : boss.defeated) passed.push(point);
  Value state = player.at(ClubBossHost::kInfo);
  if (state.isNull()) state = Value::map();
  state.set("currPoint", Value::map({{"id", boss.point}, {"hpPct", boss.hpPct()}}));
  state.set("passedPoints", passed);
  state.set("challengeTimes", Value::map({{"value", server.get<ClubBossFights>().triesOf(player, club)}}));
  // A player who hasn't liked anybody yet has no number stored. The same constant is the fallback
  // in addLike, so the number shown is the one that counts there.
  if (state["likeTimes"].isNull())
    state.set("likeTimes", server.world().config().constant("ClubBoss_LikeTimes").integer());
  state.set("roundStartTime", boss.roundSince);
  const Value own = ownSide(server, club);
  // Without a rival there is nothing to compare, so the answer ends here with the club's own side
  // only.
  if (boss.rival.empty()) {
    state.set("pkInfo", Value::map({{"firstPoint", true}, {"selfPkInfo", own}}));
    return state;
  }
  const Value rival = rivalSide(server, boss);
  // `top` means that the own club is ahead: its boss has less health left. With 30 left against
  // the rival's 45 it is true; at 45 against 45 it is false.
  state.set("pkInfo", Value::map({{"firstPoint", false},
                                  {"top", own["hpPct"].integer() < rival["hpPct"].integer()},
                                  {"pkPointId", boss.point},
                                  {"selfPkInfo", own},
                                  {"rivalPkInfo", rival}}));
  return state;
}

// --- rankings

BossDamageRanking damageRanking(Server& server, PlayerData& player, const Club& club, const PointPage& asked) {
  Order order = server.get<ClubBossHost>().hitters(club, asked.pointId);
  // hitters may list neighbours with 0 damage. They must go before the page and the places are
  // worked out: of 900, 400 and 0, two rows remain, and a player with 0 has no place.
  std::erase_if(order, [](const auto& one) { return one.first == 0; });
  const auto row = [&](std::size_t place) {
    const Resident one = server.get<Neighbours>().resident(order[place].second);
    return BossDamageRanking::Hitter{one.roleId, one.name, one.head, one.headFrame, order[place].first};
  };
  // The size is that of the whole ranking, not of the page. `row` takes places that count from 0.
  BossDamageRanking ranking{.lb = clubPage(asked, order.size(), row)};
  const auto own = std::ranges::find_if(order, [&](const auto& one) { return one.second == player.roleId(); });
  // Without damage to this boss the player gets the page, but no row of his own.
  if (own == order.end()) return ranking;
  const auto place = static_cast<std::size_t>(own - order.begin());
  ranking.pr = row(place);
  ranking.pr->rank = static_cast<int>(place) + 1;
  return ranking;
}

BossDamageRanking pointInfo(Server& server, PlayerData& player, const Club& club, const PointPage& asked) {
  BossDamageRanking ranking = damageRanking(server, player, club, asked);
  // Health is known for the present boss only; any other point is answered with 0.
  ranking.hpPct = asked.pointId == club.boss.point ? club.boss.hpPct() : 0;
  return ranking;
}

BossDefeatRanking defeatRanking(Server& server, PlayerData&, const Club& club, const PointPage& asked) {
  auto& clubs = server.get<Clubs>();
  const auto felled = server.get<ClubBossRace>().whoDefeated(asked.pointId, club.boss);
  const auto row = [&](std::size_t place) {
    const auto& [time, id] = felled[place];
    // whoDefeated gives server seconds, and the row takes milliseconds.
    return BossDefeatRanking::ClubRow{id, clubs.nameOf(id), clubs.iconOf(id), time * 1000};
  };
  BossDefeatRanking ranking{.lb = clubPage(asked, felled.size(), row)};
  const auto own = std::ranges::find_if(felled, [&](const auto& one) { return one.second == club.id; });
  const bool fell = own != felled.end();
  BossDefeatRanking::ClubRow& self = ranking.selfClub;
  // The asking club always gets its own row, even if it isn't on the page asked for. If it isn't
  // in the ranking, the row has just id, name and icon.
  self = fell ? row(static_cast<std::size_t>(own - felled.begin()))
              : BossDefeatRanking::ClubRow{club.id, club.name, club.icon};
  // whoDefeated puts the earliest defeat first, so the place gives the rank; -1 stands for no
  // defeat.
  self.rank = fell ? static_cast<int>(own - felled.begin()) + 1 : -1;
  // Progress is the health taken, not the health left. With a quarter left on the present boss it
  // is three quarters of kFullBossHealth; for a boss that is neither defeated nor present it is 0.
  self.progress = fell ? kFullBossHealth : asked.pointId == club.boss.point ? kFullBossHealth - club.boss.hpPct() : 0;
  return ranking;
}

/// The members who have fought the boss today. Those who have not aren't listed, so that nobody is blamed.
BossAttendance attendance(Server& server, PlayerData&, const Club& club) {
  BossAttendance came;
  // The map is sorted by role id, so the list is too, and not by the number of fights.
  for (const auto& [rid, fights] : server.get<ClubBossHost>().cameToday(club)) {
    const Resident one = server.get<Neighbours>().resident(rid);
    came.lb.push_back({rid, one.name, one.head, fights});
  }
  came.came = static_cast<int>(came.lb.size());
  came.all = static_cast<int>(club.members.size());
  return came;
}

// --- rewards and likes

AnswerTo<TakenRewards> takeOne(Server& server, PlayerData& player, const Club& club, const std::string& wanted) {
  const Value rewards =
      server.get<ClubBossHost>().takeRewards(player, club, [&](const std::string& key) { return key == wanted; });
  // Nothing was given, whether the reward was taken before, isn't earned yet or has an unknown
  // key. The answer is the same for all three.
  if (rewards.empty()) return codes::kAlreadyDone;
  return TakenRewards{rewards};
}

AllRewards takeAll(Server& server, PlayerData& player, const Club& club) {
  const Value rewards = server.get<ClubBossHost>().takeRewards(player, club, [](const std::string&) { return true; });
  // Having nothing to take is no error here, unlike in takeOne.
  return rewards.empty() ? AllRewards() : AllRewards{rewards};
}

/// Likes a member of the player's club or of its rival.
AnswerTo<TakenRewards> addLike(Server& server, PlayerData& player, const Club& club, const Like& asked) {
  if (const int code = refuseLocked(player, "ClubStage_System")) return code;
  ConfigReader& config = player.world().config();
  const std::int64_t times = player.at(kLikes).integer(config.constant("ClubBoss_LikeTimes").integer());
  if (times < 1) return codes::kNoTimesLeft;
  // The rival's id is compared only if there is a rival, so that an empty id can never match.
  const bool races = club.members.contains(asked.rid) ||
                     (!club.boss.rival.empty() && server.get<Clubs>().clubOf(asked.rid) == club.boss.rival);
  if (asked.rid == player.roleId() || !races || club.boss.point.empty()) return codes::kBadRequest;
  Value liked = player.at(kLiked);
  // Each person can be liked once until the list is emptied, however many likes are left.
  for (const Value& one : liked.items())
    if (one.view() == asked.rid) return codes::kAlreadyDone;
  liked.push(asked.rid);
  // Stored only after every check has passed, so a refused like costs nothing. If the constant is
  // 5, the first like stores 4.
  player.set(kLiked, liked);
  player.set(kLikes, times - 1);
  return TakenRewards{give(player, config.constant("ClubBoss_Rewards")["like"].view())};
}

/// Like handleMember, but the club's boss is up to date when the handler runs.
template <class Params, class Reply>
void handleClubBoss(Server& server, const Ask<Params, Reply>& ask, auto handler,
                    std::source_location owner = std::source_location::current()) {
  // The handler is captured by value, because requests come after handleClubBoss has returned.
  const auto answer = [handler](Server& server, PlayerData& player, Club& club,
                                const Params& asked) -> AnswerTo<Reply> {
    // Must come before the handler: it takes off the neighbours' damage and may bring the next
    // boss, so health, rankings and rewards would otherwise be out of date.
    server.get<ClubBossHost>().bringUpToDate(club);
    // Handlers may leave out the request's data if they don't need it, as clubBossNow, attendance
    // and takeAll do.
    return callHandler(handler, asked, server, player, club);
  };
  handleMember(server, ask, answer, owner);
}

}  // namespace

void clubBoss(Server& server) {
  auto& fights = server.get<ClubBossFights>();
  handleClubBoss(server, kBossEnter, clubBossNow);
  handleClubBoss(server, kBossPointInfo, pointInfo);
  handleClubBoss(server, kDamageRank, damageRanking);
  handleClubBoss(server, kPointPassRank, defeatRanking);
  handleClubBoss(server, kMembersProgress, attendance);
  handleClubBoss(server, kBeginFight, [&fights](Server&, PlayerData& player, Club& club, const OfPoint& asked) {
    return fights.begin(player, club, asked.pointId);
  });
  // The end of a fight is registered directly, without handleClubBoss: the handler gets no club,
  // and the boss isn't brought up to date here. ClubBossFights works from the player and the
  // report alone.
  server.handle(kEndFight, [&fights](PlayerData& player, const protocol::FightReport& report) {
    return fights.end(player, report);
  });
  handleClubBoss(server, kQuickFight, [&fights](Server&, PlayerData& player, Club& club, const OfPoint& asked) {
    return fights.quickFight(player, club, asked.pointId);
  });
  // The reward for a defeated boss has the bare point id as its key.
  handleClubBoss(server, kTakePassReward, [](Server& server, PlayerData& player, Club& club, const OfPoint& asked) {
    return takeOne(server, player, club, asked.pointId);
  });
  handleClubBoss(server, kTakeProgressReward,
                 [](Server& server, PlayerData& player, Club& club, const ClubBossStep& asked) {
                   // Rewards for progress add the step to the point id: point "p7" and index 2
                   // give the key "p7_2". This must match the keys that takeRewards offers.
                   return takeOne(server, player, club, asked.pointId + "_" + std::to_string(asked.index));
                 });
  handleClubBoss(server, kTakeAllRewards, takeAll);
  handleClubBoss(server, kAddLike, addLike);
  resetBy(server, "ClubBoss_LikeTimes", kLikes);
  // The list of liked people is reset under the same name as the number of likes. If only the
  // number came back, people liked before would still be refused.
  resetBy(server, "ClubBoss_LikeTimes", [](PlayerData& player) {
    if (!player.at(kLiked).isNull()) player.set(kLiked, Value::list());
  });
}

}  // namespace qel
