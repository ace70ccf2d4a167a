#include "server/features/club/ClubBossRace.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "legs/TimeUtil.h"
#include "protocol/chat.h"
#include "protocol/club.h"
#include "qel/gameplay/club/model/ClubBossRules.h"
#include "server/core/Server.h"
#include "server/features/chat/ChatHall.h"
#include "server/features/club/Clubs.h"
#include "server/neighbours/Neighbours.h"

namespace qel {
namespace {

using protocol::chat::ChatRoomType;
using protocol::club::kFullBossHealth;

/// The server's secret with the progress of all clubs that have real players: {club: {point, since, pct, level,
/// top: [{rid, damage}]}}.
constexpr const char* kProgress = "clubGiants";
/// The server's secret with the bosses that were defeated in this month: {month, points: {point: {club: server
/// seconds}}}.
constexpr const char* kDefeats = "clubPassed";
// How many players are shown for each club: those who have dealt most damage.
constexpr std::size_t kTop = 3;

/// The number of months since year 0.
int monthOf(const DateTime& date) { return date.year * 12 + date.month; }

int livelyClubs(Server& server) { return server.world().config().constant("Club_Neighbours")["Lively"].asInt(1); }

}  // namespace

double ClubBossRace::daysFor(double lot) const {
  const Value& days = _server.world().config().constant("ClubBoss_RaceDays");
  return days.at(0).number() + (days.at(1).number() - days.at(0).number()) * lot;
}

void ClubBossRace::findRival(Club& club) {
  // The levels of the two clubs' leaders must differ by less than this.
  constexpr std::int64_t kAlike = 12;
  const int level = _server.get<Neighbours>().level(club.leader());
  ClubBossRecord& boss = club.boss;
  boss.rival.clear();
  boss.rivalBest.clear();
  std::int64_t least = kAlike;
  const Value others = std::as_const(_server).secret(kProgress);
  const auto& clubs = _server.get<Clubs>();
  const auto& time = _server.world().get<TimeUtil>();
  for (const auto& [id, one] : others.members())
    if (clubs.nameOf(id).empty())
      // The club was closed.
      leaveRace(std::string(id));
    else if (const std::int64_t apart = std::abs(one["level"].integer() - level);
             id != club.id && one["point"].view() == boss.point && apart < least &&
             time.isSameDay(one["since"].integer(), boss.since)) {
      boss.rival = id;
      least = apart;
    }
  // When no club with real players fits, the lively clubs of the town take turns as rivals.
  const auto& town = _server.get<Neighbours>();
  const int racing = livelyClubs(_server);
  for (int i = 0; i < racing && boss.rival.empty(); ++i) {
    const int number = static_cast<int>((boss.since / TimeUtil::kDaySeconds + i) % racing) + 1;
    const std::string id = town.roleId(number);
    if (id == club.id || others.contains(id)) continue;
    boss.rival = id;
    for (const std::string& one : town.clubMembers(number))
      if (boss.rivalBest.size() < kTop && clubs.clubOf(one) == id) boss.rivalBest.push_back(one);
  }
}

int ClubBossRace::rivalHpPct(const ClubBossRecord& boss) const {
  const Value& other = std::as_const(_server).secret(kProgress)[boss.rival];
  if (!other.isNull()) return other["point"].view() == boss.point ? other["pct"].asInt() : 0;
  const auto passed = static_cast<double>(_server.world().get<TimeUtil>().now() - boss.since);
  return std::max(static_cast<int>(kFullBossHealth * (1 - passed / static_cast<double>(townClubNeeds(boss)))), 0);
}

std::int64_t ClubBossRace::townClubNeeds(const ClubBossRecord& boss) const {
  return static_cast<std::int64_t>(daysFor(static_cast<double>(boss.since % 1000) / 1000) * TimeUtil::kDaySeconds);
}

std::vector<std::pair<double, std::string>> ClubBossRace::rivalHitters(const ClubBossRecord& boss) const {
  std::vector<std::pair<double, std::string>> best;
  for (const Value& one : std::as_const(_server).secret(kProgress)[boss.rival]["top"].items())
    best.emplace_back(one["damage"].number(), one["rid"].text());
  // The damage grows in steps, because a part of a fight would look too small beside whole ones.
  constexpr int kSteps = 10;
  const double taken =
      boss.hpMax * (kSteps - std::ceil(rivalHpPct(boss) * kSteps / static_cast<double>(kFullBossHealth))) / kSteps;
  for (const std::string& rid : boss.rivalBest)
    best.emplace_back(floorFixed(taken * (1.0 / static_cast<double>(5 + best.size()))), rid);
  return best;
}

void ClubBossRace::storeProgress(const Club& club, const std::vector<std::pair<double, std::string>>& hitters) {
  const ClubBossRecord& boss = club.boss;
  Value top = Value::list();
  for (const auto& [damage, rid] : hitters)
    if (top.size() < kTop) top.push(Value::map({{"rid", rid}, {"damage", damage}}));
  _server.secret(kProgress).set(club.id, Value::map({{"point", boss.point},
                                                     {"since", boss.since},
                                                     {"pct", boss.hpPct()},
                                                     {"level", _server.get<Neighbours>().level(club.leader())},
                                                     {"top", top}}));
}

void ClubBossRace::leaveRace(const std::string& clubId) { _server.secret(kProgress).erase(clubId); }

void ClubBossRace::endRace(Club& club) {
  const auto& time = _server.world().get<TimeUtil>();
  const std::string& point = club.boss.point;
  if (const std::string rival = _server.get<Clubs>().nameOf(club.boss.rival); !rival.empty()) {
    const bool won = rivalHpPct(club.boss) > 0;
    const std::string bossName =
        _server.world().strings().get(ClubBossRules(_server.world()).getPoint(point)["EnemyName"].view());
    const Value facts = Value::map({{"giant", bossName}, {"club", club.name}, {"rival", rival}});
    _server.get<Clubs>().note(club, won ? "Club_News_RaceWon" : "Club_News_RaceLost", facts);
    if (won) _server.get<ChatHall>().postNews(ChatRoomType::kWorld, "all", "Club_News_Race", facts);
  }
  Value& felled = _server.secret(kDefeats);
  const int month = monthOf(time.remoteDate(time.now()));
  if (felled["month"].integer() != month) felled = Value::map({{"month", month}, {"points", Value::map()}});
  Value& clubs = felled.edit("points").edit(point);
  if (!clubs.contains(club.id)) clubs.set(club.id, time.now());
  // For a rival of the town, the time when it will have defeated the boss is stored now, so that whoDefeated agrees
  // with the race. The same rival may race against several clubs, so each has its own time, and all others the first.
  const std::string& rival = club.boss.rival;
  if (rival.empty() || std::as_const(_server).secret(kProgress).contains(rival)) return;
  ClubBossRecord::Defeat& defeat = club.boss.defeated[point];
  defeat.rival = rival;
  defeat.rivalTime = club.boss.since + townClubNeeds(club.boss);
  if (!clubs.contains(rival)) clubs.set(rival, defeat.rivalTime);
}

std::vector<std::pair<std::int64_t, std::string>> ClubBossRace::whoDefeated(const std::string& point,
                                                                            const ClubBossRecord& own) const {
  std::vector<std::pair<std::int64_t, std::string>> felled;
  const auto& time = _server.world().get<TimeUtil>();
  const DateTime today = time.remoteDate(time.now());
  const Value& known = std::as_const(_server).secret(kDefeats);
  if (known["month"].integer() == monthOf(today))
    for (const auto& [id, when] : known["points"][point].members())
      if (!_server.get<Clubs>().nameOf(id).empty()) felled.emplace_back(when.integer(), id);
  // Clubs of the town begin their first boss with the month, and each needs another number of days.
  DateTime first = today;
  first.day = 1;
  first.hour = 5;
  first.min = first.sec = 0;
  const auto& town = _server.get<Neighbours>();
  const std::vector<std::string> points = ClubBossRules(_server.world()).getClubBossPoint();
  const auto place = std::ranges::find(points, point) - points.begin() + 1;
  const Value& withPeople = std::as_const(_server).secret(kProgress);
  for (int number = 1; number <= livelyClubs(_server); ++number) {
    const Neighbour& leader = *town.neighbour(town.clubMembers(number).front());
    const double days = daysFor(leader.randomFor("giant", today.month)) * static_cast<double>(place);
    const auto needed = static_cast<std::int64_t>(days * static_cast<double>(TimeUtil::kDaySeconds));
    const std::string id = town.roleId(number);
    const bool counted = known["month"].integer() == monthOf(today) && known["points"][point].contains(id);
    // For clubs with real players only what they have done counts.
    if (!counted && !withPeople.contains(id)) felled.emplace_back(time.remoteTime(first) + needed, id);
  }
  // A rival of the town stands here as it does in the race that the asking club sees, or has seen in this month.
  std::pair<std::int64_t, std::string> rival;
  if (point == own.point && !withPeople.contains(own.rival))
    rival = {own.since + townClubNeeds(own), own.rival};
  else if (const auto past = own.defeated.find(point);
           past != own.defeated.end() && past->second.rivalTime >= time.remoteTime(first))
    rival = {past->second.rivalTime, past->second.rival};
  if (!_server.get<Clubs>().nameOf(rival.second).empty()) {
    std::erase_if(felled, [&rival](const auto& one) { return one.second == rival.second; });
    felled.push_back(rival);
  }
  std::erase_if(felled, [&](const auto& one) {
    return one.first > time.now() || monthOf(time.remoteDate(one.first)) != monthOf(today);
  });
  std::ranges::sort(felled);
  return felled;
}

void ClubBossRace::forgetDefeats() { _server.secret(kDefeats) = {}; }

}  // namespace qel
