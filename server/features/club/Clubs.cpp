#include "server/features/club/Clubs.h"

#include <algorithm>
#include <tuple>

#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "legs/TimeUtil.h"
#include "protocol/chat.h"
#include "qel/gameplay/club/model/ClubArena.h"
#include "qel/gameplay/club/model/ClubTechnology.h"
#include "qel/gameplay/club/model/PlayerClub.h"
#include "server/core/Mail.h"
#include "server/core/Server.h"
#include "server/features/chat/ChatHall.h"
#include "server/features/club/ClubDays.h"
#include "server/features/club/ClubFacts.h"
#include "server/features/club/TownClubs.h"
#include "server/neighbours/Neighbours.h"

namespace qel {

using namespace protocol::club;
using protocol::chat::ChatRoomType;
using protocol::chat::MessageType;

namespace {

constexpr const char* kIndex = TownClubs::kIndex;
// The player's secret with the id of the club that he has left last.
constexpr const char* kLeft = "club.left";
constexpr std::size_t kLogLines = 50;
constexpr std::int64_t kHour = 3600, kWeek = 7 * TimeUtil::kDaySeconds;

bool isNeighbour(std::string_view roleId) { return Neighbours::isNeighbour(roleId); }

/// A number of days from "Club_Away". "Quiet", for example, is how long a player can stay away and still count as
/// active.
int daysOf(Server& server, const char* what) { return server.world().config().constant("Club_Away")[what].asInt(); }
int neighboursRule(Server& server, const char* what) {
  return server.world().config().constant("Club_Neighbours")[what].asInt();
}

}  // namespace

Clubs::Clubs(Server& server) : _server(server), _town(server.get<TownClubs>()), _kept(server, "club") {
  server.get<Neighbours>().nameClubsBy([this](std::string_view roleId) { return nameOf(clubOf(roleId)); });
  server.get<ChatHall>().open(ChatRoomType::kUnion, [this](const PlayerData& player) { return clubOf(player); });
  server.onNewDay([this](PlayerData& player) { beginDay(player); });
}

std::int64_t Clubs::today() const { return clubToday(_server); }

std::int64_t Clubs::todayBegan() const {
  const auto& time = _server.world().get<TimeUtil>();
  return time.dayBegins(time.now());
}

// --- who is in which club

std::string Clubs::clubOf(const PlayerData& player) const { return player.at("player.clubId").text(); }

std::string Clubs::clubAt(const PlayerData& player, std::int64_t time) const {
  const Value& about = player.at("player.playerClub");
  if (!clubOf(player).empty() && about["lastJoinTime"].integer() < time) return clubOf(player);
  return about["lastQuitTime"].integer() >= time ? player.secret(kLeft).text() : std::string();
}

std::string Clubs::clubOf(std::string_view roleId) const {
  if (!isNeighbour(roleId)) return _server.read(roleId, "player.clubId").text();
  if (const Value* moved = _town.movedTo(roleId)) return moved->text();
  const auto& town = _server.get<Neighbours>();
  const Neighbour* neighbour = town.neighbour(roleId);
  return neighbour && town.roleId(neighbour->number()) == roleId ? _town.idOf(town.clubOf(*neighbour)) : std::string();
}

/// Takes the name from the club's card. Every list of players needs names of clubs, and reading whole clubs would take
/// too long.
std::string Clubs::nameOf(std::string_view clubId) const {
  if (const Value* card = cards().find(clubId)) return (*card)["name"].text();
  const int number = _town.numberOf(clubId);
  return number ? _town.nameOf(number) : std::string();
}

std::string Clubs::iconOf(std::string_view clubId) const {
  const auto card = cardOf(clubId);
  return card ? card->icon : std::string();
}

std::string Clubs::leaderOf(std::string_view clubId) const {
  const auto card = cardOf(clubId);
  return card ? card->leader : std::string();
}

std::vector<std::string> Clubs::people(std::string_view clubId) const {
  std::vector<std::string> people;
  if (const Club* club = _kept.find(clubId))
    for (const auto& [rid, member] : club->members)
      if (!isNeighbour(rid)) people.push_back(rid);
  return people;
}

std::vector<std::pair<std::int64_t, std::string>> Clubs::byLevel() const {
  std::vector<std::pair<std::int64_t, std::string>> clubs;
  for (const auto& [id, card] : cards().members()) clubs.emplace_back(card["clubLevel"].integer(), id);
  for (int number = 1; number <= _town.count(); ++number)
    if (const std::string id = _town.idOf(number); !cards().contains(id)) clubs.emplace_back(cardOf(id)->clubLevel, id);
  std::ranges::stable_sort(clubs, [](const auto& a, const auto& b) { return a.first > b.first; });
  return clubs;
}

const Value& Clubs::cards() const { return std::as_const(_server).secret(kIndex)["cards"]; }

std::optional<ClubCard> Clubs::cardOf(std::string_view clubId) const {
  if (const Value* card = cards().find(clubId)) return readFields<ClubCard>(*card);
  const int number = _town.numberOf(clubId);
  if (!number) return {};
  ClubCard& known = _town.card(number);
  if (known.name.empty()) known = describeShortly(_server, _town.club(number));
  return known;
}

void Clubs::keepCard(const std::string& clubId, const ClubCard& card) {
  const Value now = writeFields(card);
  if (cards()[clubId] == now) return;
  _server.secret(kIndex).edit("cards").set(clubId, now);
}

// --- the records

std::optional<Club> Clubs::read(std::string_view clubId) {
  const Club* stored = _kept.find(clubId);
  if (!stored) {
    const int number = _town.numberOf(clubId);
    return number ? std::optional(_town.club(number)) : std::nullopt;
  }
  Club club = *stored;
  if (club.day != today()) beginClubDay(club);
  chooseWhoLeads(club);
  return club;
}

void Clubs::beginClubDay(Club& club) {
  for (const std::string& point : passDays(_server, club)) {
    const ClubTechnologyList points = technologyOf(_server, club);
    const ClubTechPoint& grown = *points.getPointById(point);
    note(club, "Club_News_Tech", Value::map({{"tech", grown.getName()}, {"level", grown.getLevel()}}));
  }
  const std::int64_t now = _server.world().get<TimeUtil>().now();
  // Times later than now come from a day when the clock was wrong. Nothing may wait until then.
  if (club.recruitTime > now) club.recruitTime = 0;
  for (std::int64_t* time : {&club.boss.since, &club.boss.lastBlowSince, &club.boss.roundSince})
    *time = std::min(*time, now);
  for (auto& [rid, member] : club.members) member.joined = std::min(member.joined, now);
  for (auto& [rid, asked] : club.leadCandidates) asked = std::min(asked, now);
  for (LogLine& line : club.log) line.time = std::min(line.time, now);
  std::erase_if(club.applicants, [&](const auto& one) { return now - one.second >= kWeek; });
  replaceAbsentLeader(club);
  addDailyNeighbours(club);
  for (const auto& begin : _days) begin(club);
  keep(club);
  ClubCard card = *cardOf(club.id);
  card.combats = bestOf(_server, club);
  keepCard(club.id, card);
}

void Clubs::keep(const Club& club) {
  _kept.edit(club.id) = club;
  const ClubCard before = cardOf(club.id).value_or(ClubCard());
  ClubCard card = describeShortly(_server, club);
  card.seen = before.seen;
  card.combats = before.combats;
  keepCard(club.id, card);
}

Club Clubs::createEmpty(std::string_view name, std::string_view icon) {
  Value& last = _server.secret(kIndex).edit("last");
  last = last.integer() + 1;
  Club club;
  club.id = last.text() + "_" + std::to_string(_server.id());
  club.name = name;
  club.icon = icon;
  club.day = today();
  club.manifesto = _server.world().strings().get("Club_Notice_Default");
  return club;
}

Club Clubs::create(PlayerData& player, std::string_view name, std::string_view icon) {
  Club club = createEmpty(name, icon);
  join(player, club);
  addDailyNeighbours(club);
  keep(club);
  return club;
}

void Clubs::close(const Club& club) {
  const Value about = Value::map({{"clubName", club.name}});
  for (const auto& [rid, since] : club.applicants)
    if (PlayerData* person = _server.player(rid)) {
      person->secret(kApplications).erase(club.id);
      sendMail(_server, rid, "Mail_Club_Closed", about);
    }
  _kept.erase(club.id);
  _server.secret(kIndex).edit("cards").erase(club.id);
  _server.get<ChatHall>().close(ChatRoomType::kUnion,
                                [this](std::string_view id) { return !cards().contains(id) && !_town.numberOf(id); });
}

// --- what days bring

void Clubs::beginDay(PlayerData& player) {
  auto club = of(player);
  if (!club) {
    // The club was closed, or has lost this member, while the player was away. That is no error.
    if (!clubOf(player).empty()) player.set("player.clubId", "");
    return;
  }
  // A time later than now comes from a day when the clock was wrong, and would hide the club's news.
  const std::int64_t now = _server.world().get<TimeUtil>().now();
  if (player.at("player.playerClub.lastJoinTime").integer() > now) player.set("player.playerClub.lastJoinTime", now);
  if (ClubCard card = *cardOf(club->id); card.seen != today()) {
    card.seen = today();
    keepCard(club->id, card);
  }
  if (replaceAbsentLeader(*club)) keep(*club);
}

/// Replaces a leader who stays away, by an active real player if there is one, else by a neighbour, because somebody
/// has to answer applicants.
bool Clubs::replaceAbsentLeader(Club& club) {
  const auto& town = _server.get<Neighbours>();
  const std::string leader = club.leader();
  if (isNeighbour(leader) || (!leader.empty() && town.daysMissed(leader) < daysOf(_server, "LosesKey"))) return false;
  const std::string next = nextLeaderOf(club, leader);
  if (next.empty()) return false;
  // A real player who stays away, too, would be no better leader.
  if (!leader.empty() && !isNeighbour(next) && town.daysAway(next) >= daysOf(_server, "Quiet")) return false;
  if (!leader.empty())
    sendMail(_server, leader, "Mail_Club_Lent",
             Value::map({{"clubName", club.name}, {"name", town.resident(next).name}}));
  makeLeader(next, club);
  return true;
}

// --- joining and leaving

int Clubs::join(PlayerData& player, Club& club) {
  if (!clubOf(player).empty()) return kHasClub;
  if (isFull(_server, club)) return kClubFull;
  if (static_cast<int>(club.members.size()) >= memberLimit(_server, club)) makeRoom(club);
  const std::int64_t now = _server.world().get<TimeUtil>().now();
  // The first member leads, because nobody else could make somebody the leader.
  const bool leads = club.leader().empty();
  club.members[player.roleId()] = {.position = leads ? ClubPosition::kProprieter : ClubPosition::kMember,
                                   .joined = now};
  if (leads) storeForLeader(player, club);
  club.applicants.erase(player.roleId());
  player.set("player.clubId", club.id);
  player.set("player.playerClub.lastJoinTime", now);
  player.add("player.playerClub.joinedClubCount", 1);
  for (const auto& begin : _joined) begin(player, club);
  const Value asked = std::exchange(player.secret(kApplications), {});
  player.secret(kInvitations) = {};
  if (club.members.size() > 1 && mayBeNews(player)) greet(club, player);
  push(club, kPushPlayerChange, {.joined = {{player.roleId()}}}, player.roleId());
  keep(club);
  ClubCard card = *cardOf(club.id);
  card.seen = today();
  keepCard(club.id, card);
  // The player's applications to other clubs are void now.
  for (const auto& [id, since] : asked.members())
    if (auto other = id == club.id ? std::nullopt : read(id); other && other->applicants.erase(player.roleId()))
      keep(*other);
  return 0;
}

void Clubs::makeRoom(Club& club) {
  const auto& town = _server.get<Neighbours>();
  std::string least;
  for (const auto& [rid, member] : club.members)
    if (isNeighbour(rid) && member.position != ClubPosition::kProprieter &&
        (least.empty() || town.neighbour(rid)->daysOfZeal() < town.neighbour(least)->daysOfZeal()))
      least = rid;
  // The only neighbour in the club is its leader, so another member becomes the leader first.
  if (least.empty()) {
    least = club.leader();
    makeLeader(nextLeaderOf(club, least), club);
  }
  club.members.erase(least);
  _town.move(least, "");
}

void Clubs::greet(Club& club, const PlayerData& player) {
  note(club, "Club_News_Join", Value::map({{"name", player.at("player.nickname")}}));
  const Value& greetings = _server.world().config().constant("Club_WelcomeMsg");
  const std::string key = greetings.at(static_cast<std::size_t>(std::max(club.welcomeIndex, 1)) - 1).text();
  const std::string words = club.welcomeIndex > 0 ? _server.world().strings().get(key) : club.welcome;
  if (words.empty()) return;
  _server.get<ChatHall>().post(
      {ChatRoomType::kUnion, club.id},
      Value::map({{"type", static_cast<int>(MessageType::kPlayer)}, {"sender", club.leader()}, {"content", words}}));
}

/// Whether joining or leaving of this player is written into the log. False once he has done so too often in this hour,
/// so that the log has room for other events.
bool Clubs::mayBeNews(PlayerData& player) const {
  // Times in an hour
  constexpr std::int64_t kMost = 6;
  const std::int64_t hour = _server.world().get<TimeUtil>().now() / kHour;
  const Value before = std::as_const(player).secret("club.moves");
  const std::int64_t moves = before["hour"].integer() == hour ? before["moves"].integer() + 1 : 1;
  player.secret("club.moves") = Value::map({{"hour", hour}, {"moves", moves}});
  return moves <= kMost;
}

int Clubs::accept(PlayerData& applicant, Club& club) {
  if (const int code = join(applicant, club)) return code;
  sendMail(_server, applicant.roleId(), "Mail_Club_Yes", Value::map({{"clubName", club.name}}));
  applicant.push(kPushClubChange, Value::map({{"club", describe(club, applicant.roleId())}}));
  return 0;
}

bool Clubs::hasApplied(const PlayerData& applicant, const Club& club) const {
  return clubOf(applicant).empty() && applicant.secret(kApplications).contains(club.id);
}

void Clubs::forgetOldApplications(PlayerData& player) const {
  const std::int64_t now = _server.world().get<TimeUtil>().now();
  const Value asked = std::as_const(player).secret(kApplications);
  for (const auto& [id, since] : asked.members())
    if (now - since.integer() >= kWeek) player.secret(kApplications).erase(id);
}

bool Clubs::isInvited(const PlayerData& player, std::string_view clubId) const {
  const Value* since = player.secret(kInvitations).find(clubId);
  return since && _server.world().get<TimeUtil>().now() - since->integer() < kWeek;
}

void Clubs::declineForToday(PlayerData& player, std::string_view clubId) const {
  const auto& time = _server.world().get<TimeUtil>();
  // An invitation ends after a week, so its date is changed to make it end with this game day.
  if (isInvited(player, clubId))
    player.secret(kInvitations).set(clubId, time.dayBegins(time.now() + TimeUtil::kDaySeconds) - kWeek);
}

void Clubs::leave(PlayerData& player, Club& club) {
  const std::string rid = player.roleId();
  for (const auto& pay : _leaving) pay(player, club);
  const bool led = club.positionOf(rid) == ClubPosition::kProprieter;
  player.set("player.clubId", "");
  player.set("player.playerClub.lastQuitTime", _server.world().get<TimeUtil>().now());
  player.secret(kLeft) = club.id;
  const std::string next = led ? nextLeaderOf(club, rid) : std::string();
  club.members.erase(rid);
  club.leadCandidates.erase(rid);
  if (club.members.empty()) return close(club);
  if (led) makeLeader(next, club, rid);
  if (mayBeNews(player)) note(club, "Club_News_Left", Value::map({{"name", player.at("player.nickname")}}));
  push(club, kPushPlayerChange, {.left = {{rid}}});
  keep(club);
  if (!isNeighbour(club.leader())) return;
  // Neighbours who lead accept everybody, also players who have applied before.
  for (const auto& [one, since] : std::map(club.applicants))
    if (PlayerData* applicant = isNeighbour(one) ? nullptr : _server.player(one);
        applicant && hasApplied(*applicant, club))
      accept(*applicant, club);
}

void Clubs::removeNeighbour(std::string_view neighbour, Club& club) {
  club.members.erase(std::string(neighbour));
  _town.move(neighbour, "");
  keep(club);
}

void Clubs::disband(Club& club) {
  if (!_town.numberOf(club.id)) {
    const auto members = club.members;
    for (const auto& [rid, member] : members)
      if (isNeighbour(rid)) {
        club.members.erase(rid);
        _town.move(rid, "");
      }
  }
  const std::vector<std::string> people = this->people(club.id);
  for (const std::string& rid : people)
    if (PlayerData* person = _server.player(rid)) {
      leave(*person, club);
      person->push(kPushClubChange, Value::map());
    }
  // With real players in it, the club was already closed when the last one left.
  if (people.empty() && club.members.empty()) close(club);
}

std::string Clubs::nextLeaderOf(const Club& club, std::string_view leaving) const {
  const auto& town = _server.get<Neighbours>();
  std::string next;
  // Active real players come first, then neighbours, then real players who stay away.
  std::tuple<bool, bool, bool, int> best;
  for (const auto& [rid, member] : club.members) {
    if (rid == leaving) continue;
    const bool helper = member.position == ClubPosition::kElite;
    const std::tuple merits(!isNeighbour(rid) && town.daysAway(rid) < daysOf(_server, "Quiet"), isNeighbour(rid),
                            helper, member.gifts + member.giftsBefore);
    if (next.empty() || merits > best) {
      next = rid;
      best = merits;
    }
  }
  return next;
}

void Clubs::makeLeader(const std::string& rid, Club& club, std::string_view left) {
  if (rid.empty() || !club.members.contains(rid)) return;
  const std::string before = club.leader();
  Positions told{{{rid, static_cast<int>(ClubPosition::kProprieter)}}};
  if (!before.empty()) {
    // If the new leader was an elite member, this makes room for the old one among them. So it comes first.
    club.members[rid].position = ClubPosition::kMember;
    const bool room = club.count(ClubPosition::kElite) < technologyOf(_server, club).getEliteLimit();
    club.members[before].position = room ? ClubPosition::kElite : ClubPosition::kMember;
    told.positions[before] = static_cast<int>(club.members[before].position);
  }
  club.members[rid].position = ClubPosition::kProprieter;
  club.leadCandidates.clear();
  // Neighbours who lead accept everybody, whatever conditions the old leader has set.
  if (isNeighbour(rid)) club.conditions = {};
  const auto& town = _server.get<Neighbours>();
  note(club, "Club_News_Lead", Value::map({{"name", town.resident(rid).name}}));
  if (PlayerData* person = isNeighbour(rid) ? nullptr : _server.player(rid)) {
    storeForLeader(*person, club);
    const std::string_view giver = before.empty() ? left : before;
    sendMail(_server, rid, "Mail_Club_Lead",
             Value::map({{"clubName", club.name}, {"name", giver.empty() ? club.name : town.resident(giver).name}}));
  }
  push(club, kPushPositionChange, told);
}

void Clubs::storeForLeader(PlayerData& leader, const Club& club) const {
  leader.set("player.playerClub.sendClubMailCount.value", club.mails);
  leader.set("player.playerClub.welcomeIndex", club.welcomeIndex);
  leader.set("player.playerClub.selfEditWelMsg", club.welcome);
}

int Clubs::askToLead(PlayerData& player, Club& club) {
  const ClubMember& member = club.members[player.roleId()];
  const std::int64_t now = _server.world().get<TimeUtil>().now();
  const auto mayLead = [&](const ClubMember& one) { return mayLeadClubFrom(_server.world(), one.joined) <= now; };
  if (!isNeighbour(club.leader())) return kNotAllowed;
  if (!mayLead(member)) return kTooNewToLead;
  club.leadCandidates.emplace(player.roleId(), now);
  const bool alone = std::ranges::none_of(club.members, [&](const auto& other) {
    return !isNeighbour(other.first) && other.first != player.roleId() && mayLead(other.second);
  });
  // When no other member may ask to lead, the player becomes the leader at once.
  if (alone) makeLeader(player.roleId(), club);
  keep(club);
  return 0;
}

/// An hour after the first member has asked to lead, the one who has been a member for longest becomes the leader.
void Clubs::chooseWhoLeads(Club& club) {
  std::string longest;
  std::int64_t first = 0;
  for (const auto& [rid, asked] : club.leadCandidates) {
    if (longest.empty() || club.members[rid].joined < club.members[longest].joined) longest = rid;
    first = first ? std::min(first, asked) : asked;
  }
  if (longest.empty() || _server.world().get<TimeUtil>().now() - first < kHour) return;
  if (isNeighbour(club.leader()))
    makeLeader(longest, club);
  else
    club.leadCandidates.clear();
  keep(club);
}

// --- neighbours who change clubs

bool Clubs::isFree(std::string_view neighbour) const {
  const std::string home = clubOf(neighbour);
  if (home.empty()) return true;
  const auto card = cardOf(home);
  if (!card || card->people > 0 || card->leader == neighbour) return false;
  const int number = _town.numberOf(home);
  // Real players have founded this club and left it, so all its neighbours may move.
  if (!number) return true;
  const Club* kept = _kept.find(home);
  return number > neighboursRule(_server, "Lively") &&
         static_cast<int>((kept ? *kept : _town.club(number)).members.size()) > neighboursRule(_server, "Core");
}

void Clubs::addNeighbour(std::string_view neighbour, Club& club) {
  const std::string home = clubOf(neighbour);
  if (_kept.find(home))
    if (auto left = read(home)) {
      const bool led = left->leader() == neighbour;
      const std::string next = led ? nextLeaderOf(*left, neighbour) : std::string();
      left->members.erase(std::string(neighbour));
      if (led) makeLeader(next, *left, neighbour);
      keep(*left);
    }
  _town.move(neighbour, club.id);
  club.members[std::string(neighbour)] = {.joined = _server.world().get<TimeUtil>().now()};
}

/// Adds neighbours to a club that real players have founded, a few each day, the most active ones first. Those who have
/// changed clubs before come last, so that nobody who was removed is back the next morning.
void Clubs::addDailyNeighbours(Club& club) {
  const int all = static_cast<int>(club.members.size()), neighbours = all - countPeople(club);
  if (_town.numberOf(club.id) || neighbours == all) return;
  const auto& town = _server.get<Neighbours>();
  auto coming = std::min({neighboursRule(_server, "ADay"), neighboursRule(_server, "Most") - neighbours,
                          memberLimit(_server, club) - all});
  for (const bool moved : {false, true})
    for (int i = 0; i < town.clubs(); ++i) {
      // The lively clubs come last, because only neighbours who have left them may move.
      const int number = (neighboursRule(_server, "Lively") + i) % town.clubs() + 1;
      for (const std::string& one : town.clubMembers(number)) {
        if (coming <= 0) return;
        if (club.members.contains(one) || (clubOf(one) != _town.idOf(number)) != moved || !isFree(one)) continue;
        addNeighbour(one, club);
        --coming;
      }
    }
}

// --- what others learn

Value Clubs::describe(const Club& club, std::string_view forWhom) const {
  const ClubTechnologyList points = technologyOf(_server, club);
  const Resident leader = _server.get<Neighbours>().resident(club.leader());
  const std::string rid(forWhom);
  ClubInfo info;
  info.clubId = club.id;
  info.name = club.name;
  info.icon = club.icon;
  info.manifesto = club.manifesto;
  info.level = points.getClubLevel();
  info.position = club.positionOf(rid);
  info.proprieterRid = leader.roleId;
  info.proprieterName = leader.name;
  info.proprieterHero = leader.model;
  info.auditCondition = club.conditions;
  info.playerCount = static_cast<int>(club.members.size());
  info.neighbourCount = info.playerCount - countPeople(club);
  const auto& town = _server.get<Neighbours>();
  for (const auto& [member, about] : club.members) info.online += town.online(member);
  info.fighters = countFighters(_server, club);
  if (info.fighters < membersForClubArena(_server.world())) info.derbyFrom = derbyFrom(_server, club, forWhom);
  info.memberLimit = points.getMemberLimit();
  info.eliteLimit = points.getEliteLimit();
  info.recruitTime = club.recruitTime;
  // A point at its highest level needs no donations any more.
  if (const ClubTechPoint* asked = points.getPointById(club.recommend); asked && !asked->isTop())
    info.recommend = club.recommend;
  info.expToday = club.expToday;
  info.expLimit = points.getDailyExpLimit();
  info.asked = club.applicants.contains(rid);
  if (info.position == ClubPosition::kNone) {
    const PlayerData* guest = _server.player(rid);
    info.invited = guest && isInvited(*guest, club.id);
    info.usualLevel = usualLevel(_server, club);
    return writeFields(info);
  }
  Value described = writeFields(info);
  described.set("techs", points.progress());
  described.set("applyCount", club.applicants.size());
  return described;
}

void Clubs::note(Club& club, std::string_view key, Value params) {
  club.log.push_back({_server.world().get<TimeUtil>().now(), std::string(key), params});
  if (club.log.size() > kLogLines) club.log.erase(club.log.begin());
  _server.get<ChatHall>().postNews(ChatRoomType::kUnion, club.id, key, std::move(params));
}

protocol::club::ClubNow Clubs::now(const Club& club, const PlayerData& player) const {
  return {describe(club, player.roleId())};
}

std::vector<PlayerData*> Clubs::peopleOnline(const Club& club, std::string_view except) const {
  std::vector<PlayerData*> here;
  for (const auto& [rid, member] : club.members)
    if (rid != except && _server.isHere(rid)) here.push_back(_server.player(rid));
  return here;
}

}  // namespace qel
