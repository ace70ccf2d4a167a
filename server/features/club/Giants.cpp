/*
 * Lets a club fight one Giant after another with a health that its members share. Requests of
 * members first pass through settle, which brings a Giant or books what neighbours have done since
 * the last look. Fights, by hand or automatic, end in count, which passes their damage to hit; at
 * zero health hit calls fall, and fall calls come for the next Giant, or for the first after a
 * round's last. The club's part lives in club.giant, a player's tries and taken rewards in his own
 * data, and rivals, the month's ranking and open fights in server secrets.
 */
#include "server/features/club/Giants.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "legs/TimeUtil.h"
#include "protocol/chat.h"
#include "protocol/club.h"
#include "protocol/develop.h"
#include "qel/battle/controller/BattleSession.h"
#include "qel/battle/extensions/BossBattle.h"
#include "qel/gameplay/club/model/ClubBossRules.h"
#include "qel/gameplay/club/model/ClubTechnology.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/team/TeamBook.h"
#include "qel/gameplay/reward/model/Reward.h"
#include "server/core/Goods.h"
#include "server/core/Mail.h"
#include "server/core/OpenFight.h"
#include "server/core/Timing.h"
#include "server/features/chat/ChatHall.h"
#include "server/features/club/ClubRequests.h"
#include "server/features/debug/DebugOperations.h"
#include "server/features/eventpoints/DailyCombo.h"
#include "server/neighbours/Neighbours.h"

namespace qel {
namespace {

using namespace protocol::club;
using protocol::chat::ChatRoomType;
namespace codes = protocol::develop;

const std::string kInfo = "player.playerClub.clubBossInfo";
// Both fields may be empty. Then timesLeft and like take the full daily number from the config, so
// a new player needs no setup.
const std::string kTimes = kInfo + ".challengeTimes.value", kLikes = kInfo + ".likeTimes";

const OpenFight kFight("clubGiant");               // keeps {club}
constexpr const char* kOpenFights = "clubFights";  // {rid: server seconds}: of all players
constexpr const char* kExpired = "club.expired";   // the seed of the player's last fight that ended by itself
constexpr std::int64_t kFightTime = 30 * 60;
constexpr std::int64_t kAwake = 2 * 19 * 3600;  // in which neighbours take their part: two days from five to midnight
constexpr std::int64_t kPatience = 6 * TimeUtil::kDaySeconds;  // after which the part of missing people goes, too,
constexpr std::int64_t kHelp = 2 * TimeUtil::kDaySeconds;      // within so long
// Counted by the clock from giant.held, the night included, unlike kAwake.
constexpr std::int64_t kLastBlowWaits = 16 * 3600;
// The part of hpMax that neighbours leave standing while people may still come: of 14,285 it is
// 286, rounded up.
constexpr double kLastBlow = 0.02;
constexpr int kSeenLately = 3;   // days
constexpr std::size_t kTop = 3;  // whom others clap for

/// {club: {point, since, pct, level, top: [{rid, damage}]}}: how far people's clubs are.
constexpr const char* kOthers = "clubGiants";
/// {month, points: {point: {club: server seconds}}}: the month rules the ranking alone.
constexpr const char* kPassed = "clubPassed";

// Switches the player's side to automatic before the first step and runs to the end. Quick fights
// and fights that nobody finished are played this way.
void playByItself(BattleSimulator& battle, const std::string& rid) {
  BattleInput automatic{rid, "Auto"};
  automatic.on = true;
  battle.input(automatic);
  battle.run();
}

/// The Giant is the first of his army; the town says "he" or "she" of him.
bool isShe(World& world, std::string_view point) {
  const Value& army =
      world.config().getRecordById("StageArmy", ClubBossRules(world).getPoint(point)["StageArmy"].at(0).view());
  // A Sex of 0 gives "she"; a missing one reads as 1 and gives "he".
  return world.config().getDataByNameIdAndKey("StageEnemy", army["enemies"].at(0)["id"].view(), "Sex").integer(1) == 0;
}

std::string nameOf(World& world, std::string_view point) {
  return world.strings().get(ClubBossRules(world).getPoint(point)["EnemyName"].view());
}

/// Next year's is another one.
int monthOf(const DateTime& date) { return date.year * 12 + date.month; }

bool isPaper(std::string_view rid) { return Neighbours::isNeighbour(rid); }

}  // namespace

Giants::Giants(Server& server) : _server(server) {
  const auto member = [&](int opcode, std::function<Answer(PlayerData&, Club&, const Value&)> handler) {
    handleMember(server, opcode,
                 [this, handler = std::move(handler)](PlayerData& player, Club& club, const Value& params) {
                   // The handlers work on the Giant as he is now. Without this they would show old
                   // health, or let a fight begin against one whom neighbours have felled by now.
                   settle(club);
                   return handler(player, club, params);
                 });
  };
  member(kBossEnter, [this](PlayerData& player, Club& club, const Value&) { return Answer(state(player, club)); });
  member(kBossPointInfo, [this](PlayerData& player, Club& club, const Value& params) {
    Answer answer = damageRank(player, club, params);
    const bool current = params["pointId"].view() == club.giant.point;
    // The percentage is known for the Giant who stands there; other points are answered with 0.
    answer.data.set("hpPct", current ? club.giant.hpPct() : 0);
    return answer;
  });
  member(kBeginFight,
         [this](PlayerData& player, Club& club, const Value& params) { return begin(player, club, params); });
  // Registered without the wrapper above: the player may have left the club during the fight, so
  // end looks the club up itself and settles it there.
  server.handle(kEndFight, [this](Request request) { return end(request); });
  member(kQuickFight,
         [this](PlayerData& player, Club& club, const Value& params) { return quick(player, club, params); });
  member(kTakePassReward, [this](PlayerData& player, Club& club, const Value& params) -> Answer {
    // A reward's key is the point alone for felling the Giant, and point_index for a step on the
    // way, such as "4_2".
    const Value rewards = take(player, club, [&](const std::string& key) { return key == params["pointId"].view(); });
    return rewards.empty() ? Answer::refuse(codes::kAlreadyDone) : Answer(Value::map({{"rewards", rewards}}));
  });
  member(kTakeProgressReward, [this](PlayerData& player, Club& club, const Value& params) -> Answer {
    const std::string wanted = params["pointId"].text() + "_" + params["index"].text();
    const Value rewards = take(player, club, [&](const std::string& key) { return key == wanted; });
    return rewards.empty() ? Answer::refuse(codes::kAlreadyDone) : Answer(Value::map({{"rewards", rewards}}));
  });
  member(kTakeAllRewards, [this](PlayerData& player, Club& club, const Value&) -> Answer {
    const Value rewards = take(player, club, [](const std::string&) { return true; });
    // Taking everything is no mistake when nothing waits, so this answers with an empty map where
    // the two requests above refuse.
    return rewards.empty() ? Answer(Value::map()) : Answer(Value::map({{"reward", rewards}}));
  });
  member(kDamageRank,
         [this](PlayerData& player, Club& club, const Value& params) { return damageRank(player, club, params); });
  member(kPointPassRank,
         [this](PlayerData& player, Club& club, const Value& params) { return passRank(player, club, params); });
  member(kMembersProgress, [this](PlayerData&, Club& club, const Value&) {
    // Nobody is named for staying away.
    Value came = Value::list();
    for (const auto& [rid, fights] : club.giant.cameToday) {
      const Resident one = _server.get<Neighbours>().resident(rid);
      came.push(Value::map({{"rid", rid}, {"nickname", one.name}, {"headImg", one.head}, {"times", fights}}));
    }
    return Answer(Value::map({{"lb", came}, {"came", came.size()}, {"all", club.members.size()}}));
  });
  member(kAddLike, [this](PlayerData& player, Club& club, const Value& params) { return like(player, club, params); });

  auto& clubs = server.get<Clubs>();
  // On a new club day the list of who came is emptied. Neighbours fight no real battles, so a
  // neighbour whose lot for the day is below his keenness gets his mark for the week here.
  clubs.onClubDay([this](Club& club) {
    club.giant.cameToday.clear();
    if (club.giant.point.empty()) return;
    const auto& town = _server.get<Neighbours>();
    for (const auto& [rid, member] : club.members)
      if (const Neighbour* one = town.neighbour(rid); one && one->lot("giant", club.day) < one->keen(town.age()))
        ++club.week[ClubDeed::kFight][rid];
  });
  clubs.onLeaving([this](PlayerData& player, Club& club) {
    // Has to come before the Giant is cleared, because the letters are worked out from club.giant.
    sendLeft(player, club);
    // Neighbours and the leaver himself don't count: the Giant stays only if another person does.
    const auto stays = [&](const auto& one) { return !isPaper(one.first) && one.first != player.roleId(); };
    if (std::any_of(club.members.begin(), club.members.end(), stays)) return;
    _server.secret(kOthers).erase(club.id);  // nobody fights on, so it races no more
    club.giant = {};                         // and whoever comes next finds one of his own size
  });
  clubs.onJoined([this](PlayerData& player, Club& club) {
    // What the others had done before somebody came is not his: nobody goes from club to club to collect.
    const auto leaveToOthers = [&] {
      player.set(kInfo + ".rewardTaken", Value::list());
      Value taken = Value::list();
      for (const ClubBossReward& reward : ClubBossRules(_server.world()).getAllReward(bossOf(player, club)))
        taken.push(reward.key);
      player.set(kInfo + ".rewardTaken", taken);
    };
    leaveToOthers();  // if the round ends right now, its parcels are sent
    // May fell a Giant or even end the round, which sends letters to the members and empties their
    // rewardTaken. The call before keeps the newcomer from getting such a letter; the one after
    // marks what this step has added.
    settle(club);
    leaveToOthers();
  });
  resetBy(server, "ClubBoss_ChallengeTimes", kTimes);
  resetBy(server, "ClubBoss_LikeTimes", kLikes);
  // The names go together with the count, so that the same member can be clapped for again once
  // the likes are refilled.
  resetBy(server, "ClubBoss_LikeTimes", [](PlayerData& player) {
    if (!player.at(kInfo + ".likedIds").isNull()) player.set(kInfo + ".likedIds", Value::list());
  });
  every(server, "club.giants", 60, 0, [this](std::int64_t) { expire(); });
  addDebugOperations();
}

// --- who stands there

void Giants::settle(Club& club) {
  // Without a Giant the first one comes once the club's level is high enough and people are in it,
  // and the round starts then. Otherwise the neighbours' part is brought up to now. Either way it
  // can be called as often as one likes.
  const ClubBossRules rules(_server.world());
  if (club.giant.point.empty()) {
    const bool grown = _server.get<Clubs>().technologyOf(club).getClubLevel() >= rules.getOpenLevel();
    const auto people = _server.get<Clubs>().people(club.id);
    if (!grown || people.empty()) return;
    club.giant.roundSince = _server.world().get<TimeUtil>().now();
    come(club, rules.getClubBossPoint().front());
    return _server.get<Clubs>().keep(club);
  }
  // Saves the club only if something moved. A fall shows here as well, even if the next Giant has
  // the same health: neighbours can fell one only after held was set, and come puts it back to 0.
  const auto before = std::pair(club.giant.hp, club.giant.held);
  settlePaper(club);
  if (std::pair(club.giant.hp, club.giant.held) != before) _server.get<Clubs>().keep(club);
}

/// His health is what the people who come deal in some days, and what neighbours add to it.
void Giants::come(Club& club, const std::string& point) {
  ConfigReader& config = _server.world().config();
  const auto& town = _server.get<Neighbours>();
  ClubGiant& giant = club.giant;
  // Wipes what belonged to the last Giant, so fall has to copy the damage and the neighbours' part
  // into fallen before it calls this.
  giant.point = point, giant.since = _server.world().get<TimeUtil>().now();
  giant.damage.clear(), giant.paperTaken = 0, giant.held = 0;
  double people = 0, paper = 0;
  // Neighbours are counted by head, people by their strength. People who have been away for three
  // days or more add no strength, though they still count in the number of members below.
  for (const auto& [rid, member] : club.members) {
    if (isPaper(rid))
      ++paper;
    else if (town.daysAway(rid) < kSeenLately)
      people += town.combat(rid);
  }
  // With a PaperShare of 0.5 and 6 neighbours among 10 members, the share is 0.3.
  const double share =
      config.constant("ClubBoss_PaperShare").number() * paper / static_cast<double>(club.members.size());
  const double damage = ClubBossRules(_server.world()).getPoint(point)["FightDamage"].number(1);
  // If the people's strength, the point's factor and the number of fights multiply to 10,000, a
  // share of 0.3 gives 10,000 / 0.7, so about 14,285 health. Of that 4,285 is the neighbours' part
  // and 10,000 is left to people. The divisor stays at 0.1 or more, and the health at 1 or more
  // even if nobody came lately.
  giant.hpMax = std::max(
      1.0, floorFixed(people * damage * config.constant("ClubBoss_HealthFights").number(1) / std::max(1 - share, 0.1)));
  giant.hp = giant.hpMax, giant.paper = floorFixed(giant.hpMax * share);
  // Compares point and since, so both must be set by now. tellOthers then writes the new Giant
  // down, which lets other clubs find this one as their rival.
  findRival(club);
  tellOthers(club);
  const Value name = Value::map({{"giant", nameOf(_server.world(), point)}});
  _server.get<Clubs>().note(club, "Club_News_GiantNew", name);
}

// Works out from the clock how much neighbours should have done by now and takes off what is
// booked in paperTaken. So it doesn't matter how often it runs or how long nobody looked.
void Giants::settlePaper(Club& club) {
  ClubGiant& giant = club.giant;
  const auto& time = _server.world().get<TimeUtil>();
  const std::int64_t now = time.now();
  // He sleeps from midnight to five.
  constexpr std::int64_t kNight = TimeUtil::kResetSeconds, kDay = TimeUtil::kDaySeconds;
  // Counts the waking seconds up to a stamp, so that the difference of two stamps leaves out the
  // nights. Day 10 at seven gives 10 * 68,400 + 7,200 = 691,200; at three in the night it is still
  // 684,000.
  const auto awakeUntil = [&](std::int64_t stamp) {
    const std::int64_t local = stamp + time.getRemoteZoneDiff();
    return local / kDay * (kDay - kNight) + std::max<std::int64_t>(local % kDay - kNight, 0);
  };
  // A Giant who came at noon is at 0.5 by the next noon: twelve waking hours of the first day and
  // seven of the second, out of 38.
  const double passed = static_cast<double>(awakeUntil(now) - awakeUntil(giant.since)) / static_cast<double>(kAwake);
  // Whoever was to do most may have left, or stay away: the others don't stand before him for weeks.
  const double helped =
      std::clamp(static_cast<double>(now - giant.since - kPatience) / static_cast<double>(kHelp), 0.0, 1.0);
  // On the seventh day, at its end, helped is 0.5. With 14,285 health and a neighbours' part of
  // 4,285, the people's 10,000 shrinks to 5,000, and after eight days to 0.
  const double left = std::ceil((giant.hpMax - giant.paper) * (1 - helped));
  // The larger of two claims: the neighbours' own part by time, less what is booked, or the health
  // that stands above left. With 9,000 health and left at 5,000 the second one claims 4,000. It
  // may come out below zero, which ends the method further down.
  const double due =
      std::max(floorFixed(giant.paper * std::min(passed, 1.0)) - giant.paperTaken, helped > 0 ? giant.hp - left : 0.0);
  const double least = std::ceil(giant.hpMax * kLastBlow);
  // Starts the wait for the last blow, once per Giant, when the neighbours' time is over and their
  // due would bring him down to the last part.
  if (giant.held == 0 && passed >= 1 && giant.hp - due <= least) giant.held = now;
  // Once nobody has come for the last blow, a neighbour gives it, if there are any.
  const bool open = giant.paper > 0 && giant.held != 0 && now - giant.held >= kLastBlowWaits;
  // Until the wait is over, at least the last part stays. If people have brought him lower
  // already, this is zero or less and nothing happens.
  const double blow = open ? giant.hp : std::min(due, giant.hp - least);
  if (blow <= 0) return;
  // Must be added before hit. If this blow fells him, fall copies paperTaken into the record and
  // come sets it to 0; added later, it would be charged to the next Giant.
  giant.paperTaken += blow;
  hit(club, "", blow);
}

// An empty rid stands for the neighbours together. Their damage isn't written to anybody here;
// hitters shares it out when a ranking is asked for.
void Giants::hit(Club& club, const std::string& rid, double damage) {
  ClubGiant& giant = club.giant;
  // Rounds up to quarters of 10,000: 7,501 gives 4, 7,500 gives 3, 1 gives 1, and just 0 gives 0.
  const int before = (giant.hpPct() + 2499) / 2500;
  giant.hp = std::max(giant.hp - damage, 0.0);
  if (!rid.empty()) giant.damage[rid] += damage;
  const int quarter = (giant.hpPct() + 2499) / 2500;
  // This and told below are made before fall, which puts the next Giant into the same place. The
  // news and the push have to speak of the one who was hit.
  const Value name = Value::map({{"giant", nameOf(_server.world(), giant.point)}});
  // Told when he passes from above half to half or less. A blow that fells him outright skips it,
  // since fall has its own news.
  if (giant.hp > 0 && before > 2 && quarter <= 2) _server.get<Clubs>().note(club, "Club_News_Half", name);
  const Value told = Value::map({{"id", giant.point}, {"hpPct", giant.hpPct()}});
  if (giant.hp <= 0)
    fall(club, rid);
  else
    tellOthers(club);
  // A push goes out when a quarter is passed: from 80% to 76% there is none, from 76% to 74% there
  // is one.
  if (quarter != before) _server.get<Clubs>().push(club, kPushBossPoint, told, rid);
}

// Records the fall, tells the news, closes the race, enters the month's ranking and then brings
// the next Giant. come has to be last, as it overwrites the rival, the damage and the point that
// the steps before it read.
void Giants::fall(Club& club, const std::string& last) {
  const ClubBossRules rules(_server.world());
  const auto& town = _server.get<Neighbours>();
  ClubGiant& giant = club.giant;
  const std::string point = giant.point;
  // The copy from which hitters later gives the ranking of this point, and bossOf knows that it
  // was passed.
  giant.fallen[point] = {_server.world().get<TimeUtil>().now(), giant.hpMax, giant.paperTaken, giant.damage};
  std::string hero = last;  // of the last blow; a neighbour's is the keenest one's
  const std::string giantName = nameOf(_server.world(), point);
  const Value facts = Value::map(
      {{"giant", giantName}, {"giantId", point}, {"club", club.name}, {"she", isShe(_server.world(), point) ? 1 : 0}});
  // Looks for a hero only if the blow came from neighbours. hero.empty() is tested before the
  // comparison, so neighbour(hero) is asked only after one was chosen; of equals the first stays.
  for (const auto& [rid, member] : club.members)
    if (last.empty() && isPaper(rid) && (hero.empty() || town.neighbour(rid)->stay() > town.neighbour(hero)->stay()))
      hero = rid;
  _server.get<Clubs>().note(club, "Club_News_Giant",
                            Value::map({{"giant", giantName}, {"name", town.resident(hero).name}}));
  // A neighbour as hero speaks for himself; for a person's blow the thanks go into the club's room
  // without a fixed speaker.
  if (isPaper(hero))
    _server.get<Neighbours>().happened({.roleId = hero, .occasion = "Giant", .facts = facts});
  else
    _server.get<Neighbours>().happened({.roleId = {}, .occasion = "ThanksGiant", .facts = facts, .room = club.id});
  ++club.week[ClubDeed::kPass][hero];
  tellRace(club);
  const auto& time = _server.world().get<TimeUtil>();
  Value& passed = _server.secret(kPassed);
  const int month = monthOf(time.remoteDate(time.now()));
  // The first fall in a new month replaces the whole list, so older months need no clearing.
  if (passed["month"].integer() != month) passed = Value::map({{"month", month}, {"points", Value::map()}});
  Value& clubs = passed.edit("points").edit(point);
  // Only the first fall of the month counts. A club that comes round to the same Giant again keeps
  // its earlier time.
  if (!clubs.contains(club.id)) clubs.set(club.id, time.now());
  const std::vector<std::string> points = rules.getClubBossPoint();
  const auto at = std::find(points.begin(), points.end(), point);
  // The last point ends the round, and so does one that the config no longer lists: the club then
  // starts again at the first instead of being stuck.
  if (at == points.end() || at + 1 == points.end()) {
    // The letters have to be sent while fallen and the felled Giant are still there, so this goes
    // before come.
    endRound(club);
    return come(club, points.front());
  }
  come(club, *(at + 1));
}

/// What nobody has taken comes by letter, and all begins anew.
void Giants::endRound(Club& club) {
  // Neighbours have no rewards to collect, and a person whose data can't be had is passed over.
  // fallen is cleared after the letters, because sendLeft reads from it which points were passed.
  for (const auto& [rid, member] : club.members)
    if (PlayerData* person = isPaper(rid) ? nullptr : _server.player(rid)) sendLeft(*person, club);
  club.giant.fallen.clear();
  club.giant.roundSince = _server.world().get<TimeUtil>().now();
}

// --- the race

void Giants::tellRace(Club& club) {
  const std::string rival = _server.get<Clubs>().nameOf(club.giant.rival);
  if (rival.empty()) return;
  // Called from fall, so this club's Giant is down: health left at the rival's means that it was
  // slower. A rival who has gone on to another point reads as 0 and has won.
  const bool won = rivalPct(club.giant) > 0;
  const Value facts =
      Value::map({{"giant", nameOf(_server.world(), club.giant.point)}, {"club", club.name}, {"rival", rival}});
  _server.get<Clubs>().note(club, won ? "Club_News_RaceWon" : "Club_News_RaceLost", facts);
  // A won race is told to the whole world's chat as well; a lost one stays in the club.
  if (won) _server.get<ChatHall>().news(ChatRoomType::kWorld, "all", "Club_News_Race", facts);
}

// Writes one entry for the club over its last one. findRival, rivalPct and rivalSide of other
// clubs read it, so it is renewed after a hit that leaves the Giant standing and when a new one
// comes.
void Giants::tellOthers(const Club& club) {
  const ClubGiant& giant = club.giant;
  const int level = _server.get<Neighbours>().level(club.leader());
  Value top = Value::list();
  for (const auto& [damage, rid] : hitters(club, giant.point))
    if (top.size() < kTop) top.push(Value::map({{"rid", rid}, {"damage", damage}}));
  _server.secret(kOthers).set(
      club.id,
      Value::map(
          {{"point", giant.point}, {"since", giant.since}, {"pct", giant.hpPct()}, {"level", level}, {"top", top}}));
}

/// Of people's clubs the nearest in strength to which the same Giant came today; else one of the town's.
void Giants::findRival(Club& club) {
  constexpr std::int64_t kLike = 12;  // levels
  const int level = _server.get<Neighbours>().level(club.leader());
  ClubGiant& giant = club.giant;
  giant.rival.clear(), giant.rivalBest.clear();
  // The comparison below is strict, so a leader 11 levels apart can be a rival and one 12 apart
  // can't. Each closer club lowers the bound; of two at the same distance the first stays.
  std::int64_t least = kLike;
  // A Value of its own, since the loop erases closed clubs from the secret while it goes through
  // the list.
  const Value others = std::as_const(_server).secret(kOthers);
  const auto& clubs = _server.get<Clubs>();
  const auto& time = _server.world().get<TimeUtil>();
  for (const auto& [id, one] : others.members())
    if (clubs.nameOf(id).empty())
      _server.secret(kOthers).erase(id);  // it has closed
    else if (const std::int64_t apart = std::abs(one["level"].integer() - level);
             id != club.id && one["point"].view() == giant.point && apart < least &&
             time.isSameDay(one["since"].integer(), giant.since))
      giant.rival = id, least = apart;
  // The lively ones of the town race, each in its turn; but where people are, another Giant may stand.
  const auto& town = _server.get<Neighbours>();
  constexpr int kRacing = 8;
  for (int i = 0; i < kRacing && giant.rival.empty(); ++i) {
    // The day picks who is asked first: day 20,000 starts at number 1, the next day at 2, and
    // after 8 it goes on at 1. If all eight are passed over, the club has no rival for this Giant.
    const int number = static_cast<int>((giant.since / 86400 + i) % kRacing) + 1;
    const std::string id = town.roleId(number);
    if (id == club.id || others.contains(id)) continue;
    giant.rival = id;
    // Members may have moved since, so the names are taken only from those who still belong to the
    // rival.
    for (const std::string& one : town.clubMembers(number))
      if (giant.rivalBest.size() < kTop && clubs.clubOf(one) == id) giant.rivalBest.push_back(one);
  }
}

/// People's clubs tell how far they are; the town's need two or three days.
int Giants::rivalPct(const ClubGiant& giant) const {
  const Value& other = std::as_const(_server).secret(kOthers)[giant.rival];
  // A people's club that has another Giant now counts as done with this one, so it gives 0.
  if (!other.isNull()) return other["point"].view() == giant.point ? static_cast<int>(other["pct"].integer()) : 0;
  // Between 2.2 and 3 days, taken from the last three digits of since, so it stays the same for as
  // long as this Giant stands. Digits of 500 give 2.6 days, and after 1.3 days the rival is at
  // 5,000.
  const double days = 2.2 + 0.8 * static_cast<double>(giant.since % 1000) / 1000;
  const double passed = static_cast<double>(_server.world().get<TimeUtil>().now() - giant.since) / 86400 / days;
  return std::max(static_cast<int>(10000 * (1 - passed)), 0);
}

std::vector<std::pair<std::int64_t, std::string>> Giants::whoPassed(const std::string& point) const {
  std::vector<std::pair<std::int64_t, std::string>> passed;
  const auto& time = _server.world().get<TimeUtil>();
  const DateTime today = time.remoteDate(time.now());
  const Value& known = std::as_const(_server).secret(kPassed);
  // After a change of month the old list may still lie there until the next fall; it is passed
  // over here.
  if (known["month"].integer() == monthOf(today))
    for (const auto& [id, when] : known["points"][point].members())
      if (!_server.get<Clubs>().nameOf(id).empty()) passed.emplace_back(when.integer(), id);
  // The town's clubs begin with the month, and each has a pace of its own.
  DateTime first = today;
  // The town's clubs start on the first of the month at five in the morning, by the game's own
  // time zone.
  first.day = 1, first.hour = 5, first.min = first.sec = 0;
  const auto& town = _server.get<Neighbours>();
  const std::vector<std::string> points = ClubBossRules(_server.world()).getClubBossPoint();
  const auto place = std::find(points.begin(), points.end(), point) - points.begin() + 1;
  for (int number = 1; number <= 8; ++number) {
    const Neighbour& leader = *town.neighbour(town.clubMembers(number).front());
    // The leader's lot for the month sets the pace. With 0.5 it is 2.6 days for each Giant, so the
    // third falls 7.8 days after the start.
    const double days = (2.2 + 0.8 * leader.lot("giant", today.month)) * static_cast<double>(place);
    const std::int64_t when = time.remoteTime(first) + static_cast<std::int64_t>(days * 86400);
    const std::string id = town.roleId(number);
    // A town club can also be in the month's list through a real fall. That time stands, and the
    // reckoned one is left out.
    const bool counted = std::any_of(passed.begin(), passed.end(), [&](const auto& one) { return one.second == id; });
    if (when <= time.now() && !counted) passed.emplace_back(when, id);
  }
  // Sorts by time and, for equal times, by club id, so the order doesn't change from one request
  // to the next.
  std::sort(passed.begin(), passed.end());
  return passed;
}

// --- fights

int Giants::timesLeft(const PlayerData& player) const {
  const Value& left = player.at(kTimes);
  return left.isNull() ? ClubBossRules(_server.world()).getDailyTimes() : static_cast<int>(left.integer());
}

// Gives 0 if the player may fight, otherwise the code of the first hindrance. A try is looked at
// but not spent; begin and quick do that after this check.
int Giants::whyNot(PlayerData& player, const Club& club) const {
  const ClubBossRules rules(player.world());
  if (const int code = refuseLocked(player, "ClubStage_System")) return code;
  if (club.giant.point.empty()) return kClubTooSmall;
  if (!rules.isWaitOver(player.at("player.playerClub.lastJoinTime").integer(),
                        static_cast<int>(player.at("player.playerClub.joinedClubCount").integer())) ||
      !rules.getWindow().open)
    return codes::kConditionMissing;
  if (player.world().get<TeamBook>().activeTeam(TeamType::kClubBoss).getOccupiedMemberCount(1) == 0)
    return GS_CLUBBOSS_TEAM_ERROR;
  return timesLeft(player) < 1 ? int(codes::kNoTimesLeft) : 0;
}

// Holds the Giant's health at this moment. count measures the damage from this bossHp, not from
// the club's health at the end.
Value Giants::battleOf(PlayerData& player, const Club& club) const {
  const auto& town = _server.get<Neighbours>();
  const Value team = town.team(player.roleId(), TeamType::kClubBoss);
  // A team with a combat of 1,500 gets a counterFactor of 0.5, one with 1,000 gets 0.
  return Value::map({{"stageId", club.giant.point},
                     {"playerData", team},
                     {"bossHp", club.giant.hp},
                     {"bossHpMax", club.giant.hpMax},
                     {"counterFactor", team["combat"].number() / 1000 - 1}});
}

/// The open fight can still be fought to its end.
bool Giants::stands(const PlayerData& player, const Club& club) const {
  const auto& time = _server.world().get<TimeUtil>();
  const Value& fight = kFight.opened(player);
  const std::int64_t begun = fight["begun"].integer();
  // The Giant must be the one it began with, the club the same, the fight at most 30 minutes old
  // and begun today. Otherwise begin, or expire later, brings it to an end.
  return !fight.isNull() && fight["club"].view() == club.id && fight["stageId"].view() == club.giant.point &&
         time.now() - begun <= kFightTime && time.isSameDay(begun, time.now());
}

Answer Giants::begin(PlayerData& player, Club& club, const Value& params) {
  if (stands(player, club)) {  // the game was closed in the middle of it
    Value fight = kFight.opened(player);
    // These two are the server's own notes. The rest goes back as it was first sent, and no second
    // try is spent.
    for (const char* kept : {"club", "begun"}) fight.erase(kept);
    return fight;
  }
  if (!kFight.opened(player).isNull()) {
    // Closes the old fight first, which may hit or even fell the Giant. The club is then fetched
    // again, so that the checks below see what came of it.
    fightOn(player);
    club = *_server.get<Clubs>().of(player);
  }
  if (params["pointId"].view() != club.giant.point) return Answer::refuse(GS_ClubBossKilled);
  if (const int code = whyNot(player, club)) return Answer::refuse(code);
  // The try is spent at the start, so breaking off a fight doesn't save it. The entry in
  // kOpenFights lets expire find the fight if the player doesn't come back.
  player.set(kTimes, timesLeft(player) - 1);
  _server.secret(kOpenFights).set(player.roleId(), _server.world().get<TimeUtil>().now());
  Value battle = battleOf(player, club);
  battle.set("comboArt", beginDailyCombo(player));
  return kFight.begin(player, battle, Value::map({{"club", club.id}}));
}

// Turns a finished battle into damage to the club's Giant. The damage is the health at the start
// less what units with the boss tag have left at the end.
Answer Giants::count(PlayerData& player, Club& club, BattleSimulator& battle, const Value& fight) {
  double damage = 0;
  for (const auto& [id, unit] : battle.summary(true).units)
    if (std::find(unit.tags.begin(), unit.tags.end(), kClubBossTag) != unit.tags.end())
      damage += std::max(fight["bossHp"].number() - unit.hp, 0.0);
  const std::string point = fight["stageId"].text();
  // Others may have hit him during the fight. If it took him from 5,000 to 1,000 while the club's
  // Giant fell to 3,000, damage is 4,000, dealt is 3,000 and the blow is the last one. hpMax is
  // copied because after hit the next Giant may stand there.
  const double dealt = std::min(damage, club.giant.hp), hpMax = club.giant.hpMax;
  const bool last = dealt >= club.giant.hp;
  ++club.giant.cameToday[player.roleId()];
  ++club.week[ClubDeed::kFight][player.roleId()];
  hit(club, player.roleId(), dealt);
  _server.get<Clubs>().keep(club);
  player.set(kInfo + ".fought." + point, true);  // by hand, or by the team alone
  const Value rewards = player.world().config().constant("ClubBoss_Rewards");
  // After the last blow club.giant is the next one already, hence the 0 for hpPct. The player
  // reads his full damage, but damagePct comes from what the Giant really lost.
  return Value::map({{"damage", floorFixed(damage)},
                     {"damagePct", std::round(dealt / hpMax * 10000)},
                     {"hpPct", last ? 0 : club.giant.hpPct()},
                     {"last", last},
                     {"rewards", give(player, rewards["fight"].view())}});
}

Answer Giants::end(Request request) {
  PlayerData& player = request.player;
  const std::int64_t reported = request.params["battle"].integer();
  // The server may have ended this very fight by itself, and then the stored outcome is the
  // answer. The test for 0 keeps a report without a number from matching a player who has no such
  // record.
  if (reported != 0 && std::as_const(player).secret(kExpired)["battle"].integer() == reported)
    return Value::map({{"battleExpired", std::as_const(player).secret(kExpired)["left"].integer()}});
  const auto rules = [&](const Value& fight) {
    return OpenFight::Rules{clubBossBattle(player.world(), fight, fight["playerData"])};
  };
  return kFight.finish(request, rules, [&](OpenFight::Fought& fought) -> Answer {
    // Taken off before the checks below, so that expire doesn't come upon a fight that has ended,
    // whatever the answer is.
    _server.secret(kOpenFights).erase(player.roleId());
    endDailyCombo(player, fought.battle.records());
    auto club = _server.get<Clubs>().of(player);
    if (!club || club->id != fought.fight["club"].view()) return Value::map({{"battleExpired", 1}});
    // Neighbours may have struck since the fight began, so their part is booked before the
    // question whether the Giant still stands.
    settle(*club);
    if (hasFallenMeanwhile(player, *club, fought.fight)) return Value::map({{"killedByOther", true}});
    return count(player, *club, fought.battle, fought.fight);
  });
}

Answer Giants::quick(PlayerData& player, Club& club, const Value& params) {
  const std::string point = params["pointId"].text();
  // Quick fights need one counted fight against the same point before; count sets this mark.
  if (!player.at(kInfo + ".fought." + point).present()) return Answer::refuse(codes::kConditionMissing);
  if (stands(player, club)) {  // it is among the tries that the player sees
    // The open fight is dropped without being counted and its try given back, so the loop can use
    // as many tries as state showed.
    kFight.leave(player);
    _server.secret(kOpenFights).erase(player.roleId());
    player.set(kTimes, timesLeft(player) + 1);
  }
  double damage = 0, pct = 0;
  Value rewards = Value::list(), answer;
  int fights = 0;
  // Goes on until the tries are gone or the Giant falls: count may bring the next one, and then
  // the point no longer matches.
  while (club.giant.point == point && timesLeft(player) > 0) {
    if (const int code = whyNot(player, club)) return Answer::refuse(code);
    player.set(kTimes, timesLeft(player) - 1);
    // Made anew in each turn, so that the next battle starts at the health that the last one left.
    const Value fight = battleOf(player, club);
    const int logic = player.world().random().random(1, 1 << 30), data = player.world().random().random(1, 1 << 30);
    BattleSimulator battle(clubBossBattle(player.world(), fight, fight["playerData"]), {logic, data});
    playByItself(battle, player.roleId());
    answer = count(player, club, battle, fight).data;
    damage += answer["damage"].number(), pct += answer["damagePct"].number(), ++fights;
    append(rewards, answer["rewards"]);
  }
  if (!fights) return Answer::refuse(club.giant.point == point ? int(codes::kNoTimesLeft) : GS_ClubBossKilled);
  // hpPct and last stay those of the last fight. Damage, share and rewards are replaced by the
  // sums of the whole row.
  answer.set("damage", damage), answer.set("damagePct", pct), answer.set("rewards", rewards);
  answer.set("fights", fights);
  return answer;
}

// Ends fights that are over half an hour old or from another day. The player doesn't have to be
// there: his team fights on by itself, and end later tells him what happened if he reports the
// battle.
void Giants::expire() {
  const auto& time = _server.world().get<TimeUtil>();
  const std::int64_t now = time.now();
  const Value open = std::as_const(_server).secret(kOpenFights);
  for (const auto& [rid, since] : open.members())
    if (now - since.integer() > kFightTime || !time.isSameDay(since.integer(), now)) {
      // Erased first, so an entry whose player or fight is gone isn't met again. The loop runs
      // over a Value of its own, not over the secret.
      _server.secret(kOpenFights).erase(rid);
      PlayerData* player = _server.player(rid);
      if (!player || kFight.opened(*player).isNull()) continue;
      // Read before fightOn, which takes the fight out of the player's data.
      const Value seed = kFight.opened(*player)["logicSeed"];
      player->secret(kExpired) = Value::map({{"battle", seed}, {"left", fightOn(*player) ? 0 : 1}});
    }
}

/// Nobody pays for a fight with a Giant whom somebody else has felled: the try comes back.
bool Giants::hasFallenMeanwhile(PlayerData& player, const Club& club, const Value& fight) const {
  if (club.giant.point == fight["stageId"].view()) return false;
  // A try comes back only for a fight begun today. Tries of an earlier day have been refilled
  // since, and this would be one too many.
  if (begunToday(player, fight)) player.set(kTimes, timesLeft(player) + 1);
  return true;
}

/// Whether the player is still in the club for which he fought.
bool Giants::fightOn(PlayerData& player) {
  // Leaving comes first, so the fight is gone from the player's data before it is counted and
  // can't be counted a second time.
  const Value fight = kFight.leave(player);
  auto club = _server.get<Clubs>().of(player);
  if (!club || club->id != fight["club"].view()) return false;
  settle(*club);
  if (hasFallenMeanwhile(player, *club, fight)) return true;
  // The seeds are those handed out at the start, so the team plays the battle that the player had
  // begun and not a new draw.
  BattleSimulator battle(clubBossBattle(player.world(), fight, fight["playerData"]),
                         {fight["logicSeed"].integer(), fight["dataSeed"].integer()});
  playByItself(battle, player.roleId());
  count(player, *club, battle, fight);
  return true;
}

// --- what the player sees and takes

ClubBoss Giants::bossOf(PlayerData& player, const Club& club) const {
  // Puts the player's own record of taken rewards together with the club's progress. This is the
  // form in which ClubBossRules works out what he may take.
  ClubBoss boss;
  boss.sync(player.at(kInfo));
  boss.currPoint.id = club.giant.point, boss.currPoint.hpPct = club.giant.hpPct();
  for (const auto& [point, fallen] : club.giant.fallen) boss.passedPoints.insert(point);
  return boss;
}

std::vector<std::pair<double, std::string>> Giants::hitters(const Club& club, const std::string& point) const {
  const auto& town = _server.get<Neighbours>();
  const auto fallen = club.giant.fallen.find(point);
  // Fallen Giants have a record of their own; the one who stands there now is read from
  // club.giant, even if the same point has a record.
  const bool over = fallen != club.giant.fallen.end() && point != club.giant.point;
  std::vector<std::pair<double, std::string>> order;
  for (const auto& [rid, dealt] : over ? fallen->second.damage : club.giant.damage) order.emplace_back(dealt, rid);
  // By strength and zeal.
  double all = 0;
  std::vector<std::pair<double, std::string>> paper;
  for (const auto& [rid, member] : club.members)
    if (const Neighbour* one = town.neighbour(rid))
      paper.emplace_back(town.combat(rid) * one->keen(town.age()), rid), all += paper.back().first;
  // With 900 taken and weights of 200 and 100, the two get 600 and 300. Shares are rounded down,
  // and a neighbour whose share is 0 isn't listed.
  const double taken = over ? fallen->second.paper : club.giant.paperTaken;
  for (const auto& [weight, rid] : paper)
    if (const double dealt = all > 0 ? floorFixed(taken * weight / all) : 0; dealt > 0) order.emplace_back(dealt, rid);
  // Stable, so at equal damage people stay before neighbours.
  std::stable_sort(order.begin(), order.end(), [](const auto& a, const auto& b) { return a.first > b.first; });
  return order;
}

Value Giants::topPlayer(std::size_t place, const std::string& rid, double damage) const {
  const Resident one = _server.get<Neighbours>().resident(rid);
  return Value::map({{"rank", place},
                     {"rid", one.roleId},
                     {"nickname", one.name},
                     {"headImg", one.head},
                     {"level", one.level},
                     {"dps", damage}});
}

Value Giants::side(const Club& club) const {
  const auto order = hitters(club, club.giant.point);
  Value top = Value::list();
  for (std::size_t i = 0; i < std::min(order.size(), kTop); ++i)
    top.push(topPlayer(i + 1, order[i].second, order[i].first));
  return Value::map({{"timestamp", _server.world().get<TimeUtil>().now()},
                     {"clubId", club.id},
                     {"clubName", club.name},
                     {"icon", club.icon},
                     {"hpPct", club.giant.hpPct()},
                     {"allMemberCount", club.members.size()},
                     {"attendMemberCount", club.giant.cameToday.size()},
                     {"topPlayers", top}});
}

Value Giants::rivalSide(const Club& club) const {
  const ClubGiant& giant = club.giant;
  const int pct = rivalPct(giant);
  Value top = Value::list();
  // Filled for people's clubs, which write down their best themselves. For a town club rivalBest
  // is used instead, and its damage is made up below.
  const Value& known = std::as_const(_server).secret(kOthers)[giant.rival]["top"];
  for (const Value& one : known.items()) top.push(topPlayer(top.size() + 1, one["rid"].text(), one["damage"].number()));
  for (const std::string& rid : giant.rivalBest) {
    // The divisor grows with the rows so far: a fifth, a sixth, a seventh. If hpMax is 10,000 and
    // the rival is at 4,000, the 6,000 lost give 1,200, 1,000 and 857.
    const double share = 1.0 / static_cast<double>(5 + top.size());
    top.push(topPlayer(top.size() + 1, rid, floorFixed(giant.hpMax * (10000 - pct) / 10000 * share)));
  }
  return Value::map({{"clubId", giant.rival},
                     {"clubName", _server.get<Clubs>().nameOf(giant.rival)},
                     {"icon", _server.get<Clubs>().iconOf(giant.rival)},
                     {"hpPct", pct},
                     {"topPlayers", top}});
}

Value Giants::state(PlayerData& player, const Club& club) const {
  const ClubGiant& giant = club.giant;
  Value passed = Value::list();
  for (const auto& [point, fallen] : giant.fallen) passed.push(point);
  // Starts from the player's stored record and lays the club's progress over it. This is a Value
  // of its own, so nothing added here is saved with the player.
  Value state = player.at(kInfo);
  if (state.isNull()) state = Value::map();
  state.set("currPoint", Value::map({{"id", giant.point}, {"hpPct", giant.hpPct()}}));
  state.set("passedPoints", passed);
  // Whoever was interrupted finds his try again, even if it was the last one.
  state.set("challengeTimes", Value::map({{"value", timesLeft(player) + stands(player, club)}}));
  if (state["likeTimes"].isNull())
    state.set("likeTimes", _server.world().config().constant("ClubBoss_LikeTimes").integer());
  state.set("roundStartTime", giant.roundSince);
  if (!giant.rival.empty()) {
    const Value own = side(club), rival = rivalSide(club);
    // top means that this club is ahead: its Giant has less health left, such as 3,000 against
    // 4,500. At equal health it is false.
    state.set("pkInfo", Value::map({{"firstPoint", false},
                                    {"top", own["hpPct"].integer() < rival["hpPct"].integer()},
                                    {"pkPointId", giant.point},
                                    {"selfPkInfo", own},
                                    {"rivalPkInfo", rival}}));
  } else {
    state.set("pkInfo", Value::map({{"firstPoint", true}}));
  }
  return state;
}

// The rules name the rewards that are open, and wanted picks from them by key. rewardTaken is
// written back at the end, so a second request finds the same keys closed.
Value Giants::take(PlayerData& player, const Club& club, const std::function<bool(const std::string&)>& wanted) {
  Value got = Value::list(), taken = player.at(kInfo + ".rewardTaken"),
        first = player.at(kInfo + ".firstPassRewardTaken");
  const ClubBoss boss = bossOf(player, club);
  for (const ClubBossReward& reward : ClubBossRules(player.world()).getAllReward(boss)) {
    if (!wanted(reward.key)) continue;
    taken.push(reward.key);
    const bool ofPoint = reward.key.find('_') == std::string::npos;
    // The first pass of a point is noted once for good. sendLeft empties rewardTaken for a new
    // round but leaves this list.
    if (ofPoint && !boss.firstPassRewardTaken.contains(reward.key)) first.push(reward.key);
    append(got, give(player, reward.rewardId));
  }
  if (got.empty()) return got;
  player.set(kInfo + ".rewardTaken", taken);
  if (!first.isNull()) player.set(kInfo + ".firstPassRewardTaken", first);
  return writeFields(RewardSystem::mergeRewards({readFields<Rewards>(got)}));
}

// Sends what is still open by mail, at the end of a round or when the player leaves the club, and
// then starts his list of taken rewards anew.
void Giants::sendLeft(PlayerData& player, const Club& club) {
  const ClubBoss boss = bossOf(player, club);
  Value first = player.at(kInfo + ".firstPassRewardTaken");
  std::map<std::string, std::vector<Rewards>> byPoint;
  for (const ClubBossReward& reward : ClubBossRules(player.world()).getAllReward(boss)) {
    // Brings both kinds of key to their point: "4_2" gives "4", and "4" stays whole. So each point
    // gets one letter with its rewards merged.
    const std::string point = reward.key.substr(0, reward.key.find('_'));
    byPoint[point].push_back(player.world().get<RewardSystem>().getContent(reward.rewardId));
    if (point == reward.key && !boss.firstPassRewardTaken.contains(point)) first.push(point);
  }
  for (const auto& [point, rewards] : byPoint) {
    // The first letter is for a Giant who fell, the second for one who still stands, of whom only
    // the steps reached are paid.
    const char* letter = boss.passedPoints.contains(point) ? "Mail_ClubBoss" : "Mail_ClubBoss_Left";
    sendMail(player, letter, Value::map({{"pointId", point}}), writeFields(RewardSystem::mergeRewards(rewards)));
  }
  if (!first.isNull()) player.set(kInfo + ".firstPassRewardTaken", first);
  player.set(kInfo + ".rewardTaken", Value::list());
}

Answer Giants::damageRank(PlayerData& player, const Club& club, const Value& params) const {
  const auto& town = _server.get<Neighbours>();
  const auto order = hitters(club, params["pointId"].text());
  const auto row = [&](std::size_t place) {
    const Resident one = town.resident(order[place].second);
    return Value::map({{"rid", one.roleId},
                       {"nickname", one.name},
                       {"headImg", one.head},
                       {"headFrame", one.headFrame},
                       {"dps", order[place].first}});
  };
  Value page = clubPage(params, order.size(), row);
  const auto own =
      std::find_if(order.begin(), order.end(), [&](const auto& one) { return one.second == player.roleId(); });
  // Whoever hasn't hit this Giant gets the page without a row of his own. Otherwise pr is added
  // even if his place lies outside the page asked for.
  if (own == order.end()) return page;
  const auto place = static_cast<std::size_t>(own - order.begin());
  Value self = row(place);
  self.set("rank", place + 1);
  page.set("pr", self);
  return page;
}

Answer Giants::passRank(PlayerData&, const Club& club, const Value& params) {
  auto& clubs = _server.get<Clubs>();
  const std::string point = params["pointId"].text();
  const auto passed = whoPassed(point);
  const auto row = [&](std::size_t place) {
    const auto& [time, id] = passed[place];
    return Value::map(
        {{"clubId", id}, {"clubName", clubs.nameOf(id)}, {"headImg", clubs.iconOf(id)}, {"ts", time * 1000}});
  };
  Value page = clubPage(params, passed.size(), row);
  const auto own = std::find_if(passed.begin(), passed.end(), [&](const auto& one) { return one.second == club.id; });
  const bool fell = own != passed.end();
  Value self = fell ? row(static_cast<std::size_t>(own - passed.begin()))
                    : Value::map({{"clubId", club.id}, {"clubName", club.name}, {"headImg", club.icon}});
  // A club that hasn't felled this Giant in the month has rank -1. Its progress is then what the
  // present Giant has lost, so 3,000 health left gives 7,000, and for other points it is 0.
  self.set("rank", fell ? own - passed.begin() + 1 : -1);
  self.set("progress", fell ? 10000 : point == club.giant.point ? 10000 - club.giant.hpPct() : 0);
  page.set("selfClub", self);
  return page;
}

Answer Giants::like(PlayerData& player, const Club& club, const Value& params) {
  ConfigReader& config = player.world().config();
  const Value& left = player.at(kLikes);
  const std::int64_t times = left.isNull() ? config.constant("ClubBoss_LikeTimes").integer() : left.integer();
  const std::string rid = params["rid"].text();
  if (times < 1) return Answer::refuse(codes::kNoTimesLeft);
  // Nobody claps for himself or for a role without a name, and there must be a Giant.
  if (rid == player.roleId() || _server.get<Neighbours>().resident(rid).name.empty() || club.giant.point.empty())
    return Answer::refuse(codes::kBadRequest);
  Value liked = player.at(kInfo + ".likedIds");
  // Each member can be clapped for once until the daily reset empties the list, however many likes
  // are left.
  for (const Value& one : liked.items())
    if (one.view() == rid) return Answer::refuse(codes::kAlreadyDone);
  liked.push(rid);
  player.set(kInfo + ".likedIds", liked);
  player.set(kLikes, times - 1);
  return Value::map({{"rewards", give(player, config.constant("ClubBoss_Rewards")["like"].view())}});
}

void Giants::addDebugOperations() {
  auto& debug = _server.get<DebugOperations>();
  // Wraps each operation as the requests are wrapped: the club is settled first, must have a
  // Giant, and is kept afterwards. The work itself therefore needn't save the club.
  const auto add = [&](int number, std::function<std::string(PlayerData&, Club&, const Value&)> work) {
    debug.add(number, [this, work = std::move(work)](PlayerData& player, const Value& values) -> std::string {
      auto club = _server.get<Clubs>().of(player);
      if (club) settle(*club);
      if (!club || club->giant.point.empty()) return "Your club has no Giant yet.";
      std::string told = work(player, *club, values);
      _server.get<Clubs>().keep(*club);
      return told;
    });
  };
  const auto points = [this] { return ClubBossRules(_server.world()).getClubBossPoint(); };
  add(441, [this, points](PlayerData&, Club& club, const Value&) -> std::string {
    endRound(club);
    come(club, points().front());
    return {};
  });
  add(442, [this](PlayerData&, Club&, const Value&) -> std::string {
    _server.secret(kPassed) = {};
    return {};
  });
  add(443, [this, points](PlayerData&, Club& club, const Value& values) -> std::string {
    const std::vector<std::string> all = points();
    const auto place = static_cast<std::size_t>(
        std::clamp<std::int64_t>(values["count"].integer(1), 1, static_cast<std::int64_t>(all.size())));
    club.giant.fallen.clear();  // all before him have, and none behind him
    // With a count of 3 the first two points are marked as fallen and the third Giant comes. The
    // marks hold a time but no damage.
    for (std::size_t i = 0; i + 1 < place; ++i) club.giant.fallen[all[i]].time = _server.world().get<TimeUtil>().now();
    come(club, all[place - 1]);
    return {};
  });
  add(444, [this](PlayerData& player, Club& club, const Value& values) -> std::string {
    // Goes through hit as a real fight does, so news, pushes and a fall follow. It can't take more
    // than the health that is left.
    hit(club, player.roleId(), std::clamp(values["damage"].number(), 0.0, club.giant.hp));
    return {};
  });
  add(445, [this](PlayerData& player, Club&, const Value&) -> std::string {
    player.set(kTimes, ClubBossRules(_server.world()).getDailyTimes());
    return {};
  });
  add(446, [this](PlayerData& player, Club& club, const Value& values) -> std::string {
    const std::string point = values["pointId"].text().empty() ? club.giant.point : values["pointId"].text();
    const Value page = damageRank(player, club, Value::map({{"pointId", point}, {"start", 1}, {"end", 10}})).data;
    std::string told;
    for (const Value& row : page["lb"].items())
      told += row["rank"].text() + ". " + row["nickname"].text() + ": " + row["dps"].text() + "\n";
    return told.empty() ? "Nobody has hit this Giant." : told;
  });
}

// Asking for Giants is enough, because its constructor registers the requests, the hooks into
// Clubs, the resets and the timer.
void clubGiant(Server& server) { server.get<Giants>(); }

}  // namespace qel
