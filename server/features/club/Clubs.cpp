#include "server/features/club/Clubs.h"

#include <charconv>
#include <cmath>
#include <numeric>
#include <tuple>
#include <utility>

#include "common/Number.h"
#include "common/Tree.h"
#include "common/Utf8.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "legs/TimeUtil.h"
#include "protocol/chat.h"
#include "protocol/club.h"
#include "qel/gameplay/club/model/ClubTechnology.h"
#include "server/core/Mail.h"
#include "server/core/Server.h"
#include "server/features/chat/ChatHall.h"
#include "server/neighbours/Neighbours.h"

namespace qel {

using namespace protocol::club;
using protocol::chat::ChatRoomType;
using protocol::chat::MessageType;

namespace {

/// {last: number of the newest club, cards: {club: Card}, moved: {neighbour: club}}
constexpr const char* kIndex = "clubs";
constexpr const char* kLeft = "club.left";  // of a player: his last club
constexpr std::size_t kLogLines = 50;
constexpr int kLively = 8;      // clubs of the town that nobody is taken from
constexpr int kMostPaper = 20;  // neighbours who come to a founder by themselves
constexpr int kPaperADay = 4;
constexpr std::size_t kCore = 5;  // neighbours who stay in a club of the town
constexpr int kLeaderAway = 14;   // days until he loses the key
constexpr int kDaysAway = 7;      // of somebody who doesn't come by himself any more
constexpr int kSeenLately = 3;    // days
constexpr int kDaysForKey = 7;    // in the club
constexpr std::int64_t kQuestionStands = 7 * TimeUtil::kDaySeconds;
constexpr std::int64_t kHour = 3600;

bool isPaper(std::string_view roleId) { return Neighbours::isNeighbour(roleId); }

}  // namespace

Clubs::Clubs(Server& server) : _server(server), _kept(server, "club") {
  server.get<Neighbours>().nameClubsBy([this](std::string_view roleId) { return nameOf(clubOf(roleId)); });
  server.get<ChatHall>().open(ChatRoomType::kUnion, [this](const PlayerData& player) { return clubOf(player); });
  server.onNewDay([this](PlayerData& player) { beginDay(player); });
}

std::int64_t Clubs::today() const {
  const auto& time = _server.world().get<TimeUtil>();
  return time.dayNumber(time.now());
}

std::int64_t Clubs::todaySince() const {
  const auto& time = _server.world().get<TimeUtil>();
  return time.dayBegins(time.now());
}

// --- the town's own clubs

std::string Clubs::townId(int number) const { return _server.get<Neighbours>().roleId(number); }

int Clubs::townNumber(std::string_view clubId) const {
  if (!isPaper(clubId)) return 0;
  int number = 0;
  std::from_chars(clubId.data() + 1, clubId.data() + clubId.size(), number);
  return number >= 1 && number <= _server.get<Neighbours>().clubs() && townId(number) == clubId ? number : 0;
}

Clubs::TownClub& Clubs::townClub(int number) const {
  const auto& town = _server.get<Neighbours>();
  if (today() < _townDay) _town.clear();  // a clock was turned back
  if (_town.empty()) {
    const Strings& strings = _server.world().strings();
    const Value& icons = _server.world().config().constant("Club_Icon");
    for (int n = 1; n <= town.clubs(); ++n) {
      Club club;
      club.id = townId(n), club.name = strings.get("Club_NameIdea_" + std::to_string(n));
      club.icon = icons.at(static_cast<std::size_t>(n - 1) % std::max<std::size_t>(icons.size(), 1))["id"].text();
      club.manifesto = strings.get("Club_Notice_Default");
      const std::vector<std::string> residents = town.clubMembers(n);
      for (const std::string& member : residents) club.members[member];
      club.day = today() - static_cast<std::int64_t>(floorFixed(town.age())) - 1;
      TownClub& one = _town.emplace_back();
      one.grown = std::move(club), one.residents = residents;
    }
    _townDay = -1;
  }
  const Value& moved = std::as_const(_server).secret(kIndex)["moved"];
  const bool isNewDay = std::exchange(_townDay, today()) != today();
  if (isNewDay || !(_townMoved == moved)) {
    _townMoved = moved;
    for (TownClub& one : _town) {
      if (isNewDay) passDays(one.grown);
      seat(one);
    }
  }
  return _town[static_cast<std::size_t>(number - 1)];
}

/// Whoever has moved is gone; of the others the most faithful lead.
void Clubs::seat(TownClub& one) const {
  one.club = one.grown, one.card = {};
  int place = 0;
  const auto helpers = static_cast<int>(_server.world().config().constant("Club_ElitNumber").integer());
  for (const std::string& member : one.residents) {
    if (_townMoved.contains(member)) {
      one.club.members.erase(member);
      continue;
    }
    one.club.members[member].position = place == 0         ? ClubPosition::kProprieter
                                        : place <= helpers ? ClubPosition::kElite
                                                           : ClubPosition::kMember;
    ++place;
  }
}

// --- who is where

std::string Clubs::clubOf(const PlayerData& player) const { return player.at("player.clubId").text(); }

std::string Clubs::clubAt(const PlayerData& player, std::int64_t time) const {
  const Value& about = player.at("player.playerClub");
  if (!clubOf(player).empty() && about["lastJoinTime"].integer() < time) return clubOf(player);
  return about["lastQuitTime"].integer() >= time ? player.secret(kLeft).text() : std::string();
}

std::string Clubs::clubOf(std::string_view roleId) const {
  if (!isPaper(roleId)) return _server.read(roleId, "player.clubId").text();
  if (const Value* moved = std::as_const(_server).secret(kIndex)["moved"].find(roleId)) return moved->text();
  const auto& town = _server.get<Neighbours>();
  const Neighbour* neighbour = town.neighbour(roleId);
  return neighbour && town.roleId(neighbour->number()) == roleId ? townId(town.clubOf(*neighbour)) : std::string();
}

/// Every list of people asks for it, so no club is worked out for its name.
std::string Clubs::nameOf(std::string_view clubId) const {
  if (const Value* card = std::as_const(_server).secret(kIndex)["cards"].find(clubId)) return (*card)["name"].text();
  const int number = townNumber(clubId);
  return number ? _server.world().strings().get("Club_NameIdea_" + std::to_string(number)) : std::string();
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
      if (!isPaper(rid)) people.push_back(rid);
  return people;
}

std::optional<Clubs::Card> Clubs::cardOf(std::string_view clubId) const {
  if (const Value* card = std::as_const(_server).secret(kIndex)["cards"].find(clubId)) return readFields<Card>(*card);
  const int number = townNumber(clubId);
  if (!number) return {};
  TownClub& known = townClub(number);
  if (known.card.name.empty()) describeOn(known.card, known.club);
  return known.card;
}

void Clubs::describeOn(Card& card, const Club& club) const {
  const ClubTechnologyList points = technologyOf(club);
  card.name = club.name, card.icon = club.icon, card.leader = club.leader();
  card.limit = points.getMemberLimit(), card.clubLevel = points.getClubLevel();
  card.level = _server.get<Neighbours>().level(card.leader);
  card.people = static_cast<int>(
      std::count_if(club.members.begin(), club.members.end(), [](const auto& one) { return !isPaper(one.first); }));
  card.open = club.door.type == ClubAuditType::kFreeOpen;
}

void Clubs::keepCard(const std::string& clubId, const Card& card) {
  const Value now = writeFields(card);
  if (std::as_const(_server).secret(kIndex)["cards"][clubId] == now) return;
  Value& cards = _server.secret(kIndex).edit("cards");
  cards.set(clubId, now);
}

void Clubs::move(std::string_view neighbour, std::string_view clubId) {
  _server.secret(kIndex).edit("moved").set(neighbour, clubId);
}

bool Clubs::isNameTaken(std::string_view name) const {
  const std::string wanted = inSmallLetters(name);
  for (const auto& [id, card] : std::as_const(_server).secret(kIndex)["cards"].members())
    if (inSmallLetters(card["name"].view()) == wanted) return true;
  for (int number = 1; number <= _server.get<Neighbours>().clubs(); ++number)
    if (inSmallLetters(nameOf(townId(number))) == wanted) return true;
  return false;
}

// --- the records

std::optional<Club> Clubs::read(std::string_view clubId) {
  const Club* stored = _kept.find(clubId);
  if (!stored) {
    const int number = townNumber(clubId);
    return number ? std::optional(townClub(number).club) : std::nullopt;
  }
  Club club = *stored;
  if (club.day != today()) {
    for (const std::string& point : passDays(club)) {
      const ClubTechnologyList points = technologyOf(club);
      const ClubTechPoint& grown = *points.getPointById(point);
      note(club, "Club_News_Tech", Value::map({{"tech", grown.getName()}, {"level", grown.getLevel()}}));
    }
    const std::int64_t now = _server.world().get<TimeUtil>().now();
    std::erase_if(club.asking, [&](const auto& one) { return now - one.second >= kQuestionStands; });
    passKeyOn(club);
    fillUp(club);
    for (const auto& begin : _days) begin(club);
    keep(club);
    Card card = *cardOf(club.id);
    card.combats = bestOf(club);
    keepCard(club.id, card);
  }
  settleKey(club);
  return club;
}

void Clubs::keep(const Club& club) {
  _kept.edit(club.id) = club;
  Card card = cardOf(club.id).value_or(Card());
  describeOn(card, club);
  keepCard(club.id, card);
}

Club Clubs::begin(std::string_view name, std::string_view icon) {
  Value& last = _server.secret(kIndex).edit("last");
  last = last.integer() + 1;
  Club club;
  club.id = last.text() + "_" + std::to_string(_server.id());
  club.name = name, club.icon = icon, club.day = today();
  club.manifesto = _server.world().strings().get("Club_Notice_Default");
  return club;
}

Club Clubs::found(PlayerData& player, std::string_view name, std::string_view icon) {
  Club club = begin(name, icon);
  join(player, club);
  fillUp(club);
  keep(club);
  return club;
}

void Clubs::close(const Club& club) {
  const Value about = Value::map({{"clubName", club.name}});
  for (const auto& [rid, since] : club.asking)
    if (PlayerData* person = _server.player(rid)) {
      person->secret(kAsked).erase(club.id);
      sendMail(*person, "Mail_Club_Closed", about);
    }
  _kept.erase(club.id);
  _server.secret(kIndex).edit("cards").erase(club.id);
}

// --- what days bring

namespace {

/// What the members did together waits for those who were away.
void closeWeek(Club& club, std::int64_t week) {
  constexpr std::size_t kRemembered = 10;
  auto& sums = club.weeksBefore[std::to_string(week)];
  for (const auto& [deed, members] : std::exchange(club.week, {}))
    for (const auto& [rid, times] : members) sums[deed] += times;
  if (club.weeksBefore.size() > kRemembered) club.weeksBefore.erase(club.weeksBefore.begin());
}

}  // namespace

std::vector<std::string> Clubs::passDays(Club& club) const {
  const std::int64_t today = this->today();
  ClubTechnologyList points = technologyOf(club);
  std::map<std::string, int> before;
  for (const auto& branch : points.getList())
    for (const auto& point : branch->getTechPoints()) before[point->getId()] = point->getLevel();

  std::int64_t week = clubWeekOf(club.day);
  for (std::int64_t day = club.day + 1; day <= today; ++day) {
    if (const std::int64_t before = std::exchange(week, clubWeekOf(day)); before != week) {
      for (auto& [rid, member] : club.members) member.giftsBefore = std::exchange(member.gifts, 0);
      closeWeek(club, before);
    }
    club.expToday = takePaperGifts(club, points, day);
    // Zeal only falls: where nobody gives any more, nothing happens until the weeks that are remembered.
    constexpr std::int64_t kRemembered = 14;
    if (club.expToday == 0) day = std::max(day, today - kRemembered);
  }
  club.day = today, club.mails = 0;
  club.givers.clear();
  club.techs = points.progress();

  std::vector<std::string> grown;
  for (const auto& [id, level] : before)
    if (points.getPointById(id)->getLevel() > level) grown.push_back(id);
  return grown;
}

/// Neighbours give for what the leader asks, else for the house and the cheapest other point in turn; and never more
/// than half of what the hat holds, so that people's gifts count.
std::int64_t Clubs::takePaperGifts(Club& club, ClubTechnologyList& points, std::int64_t day) const {
  const auto& town = _server.get<Neighbours>();
  const double age = std::max(town.age() - static_cast<double>(today() - day), 0.0);
  double gifts = 0;
  for (auto& [rid, member] : club.members) {
    const Neighbour* neighbour = town.neighbour(rid);
    if (!neighbour) continue;
    const double given = (neighbour->rich() ? 3 : 2) * neighbour->keen(age);
    const auto whole = static_cast<int>(given + neighbour->lot("gives", day));
    member.gifts += whole;
    if (whole > 0) club.week[ClubDeed::kDonate][rid] += whole;
    gifts += given;
  }
  ClubTechPoint* house = points.getPointById(kClubhousePoint);
  ClubTechPoint* point = points.getPointById(club.recommend);
  if (!point || point->isTop()) {
    point = house;
    if (day % 2 || house->isTop())
      if (ClubTechPoint* cheapest = points.getCheapestPoint()) point = cheapest;
  }
  const std::int64_t worth = point->getCoinExp();
  const std::int64_t most = points.getDailyExpLimit() / 2;
  const std::int64_t exp = std::min(static_cast<std::int64_t>(gifts * static_cast<double>(worth)), most);
  point->addExp(exp);
  return exp;
}

void Clubs::beginDay(PlayerData& player) {
  auto club = of(player);
  if (!club) {
    // It closed, or forgot him, while he was away: then he is in none, and that is no error.
    if (!clubOf(player).empty()) player.set("player.clubId", "");
    return;
  }
  if (Card card = *cardOf(club->id); card.seen != today()) card.seen = today(), keepCard(club->id, card);
  if (passKeyOn(*club)) keep(*club);
}

/// From a leader who stays away to people who come, else to neighbours: somebody has to answer at the door.
bool Clubs::passKeyOn(Club& club) {
  const auto& town = _server.get<Neighbours>();
  const std::string leader = club.leader();
  if (isPaper(leader) || (!leader.empty() && town.daysAway(leader) < kLeaderAway)) return false;
  const std::string heir = heirOf(club, leader);
  if (heir.empty()) return false;
  // He may come no more than the leader does.
  if (!leader.empty() && !isPaper(heir) && town.daysAway(heir) >= kDaysAway) return false;
  lead(heir, club);
  return true;
}

// --- coming and going

int Clubs::join(PlayerData& player, Club& club) {
  if (!clubOf(player).empty()) return kHasClub;
  if (isFull(club)) return kClubFull;
  const auto& town = _server.get<Neighbours>();
  if (static_cast<int>(club.members.size()) >= memberLimit(club)) {
    std::string least;
    for (const auto& [rid, member] : club.members)
      if (isPaper(rid) && member.position != ClubPosition::kProprieter &&
          (least.empty() || town.neighbour(rid)->stay() < town.neighbour(least)->stay()))
        least = rid;
    if (least.empty()) {  // the last neighbour leads
      least = club.leader();
      lead(heirOf(club, least), club);
    }
    club.members.erase(least);
    move(least, "");
  }
  const std::int64_t now = _server.world().get<TimeUtil>().now();
  const bool leads = club.leader().empty();  // nobody else could ever hand him the key
  club.members[player.roleId()] = {.position = leads ? ClubPosition::kProprieter : ClubPosition::kMember,
                                   .joined = now};
  if (leads) tellLeader(player, club);
  club.asking.erase(player.roleId());
  player.set("player.clubId", club.id);
  player.set("player.playerClub.lastJoinTime", now);
  player.add("player.playerClub.joinedClubCount", 1);
  for (const auto& begin : _joined) begin(player, club);
  player.secret(kAsked) = {};
  player.secret(kInvited) = {};
  if (club.members.size() > 1 && isNews(player)) {
    note(club, "Club_News_Join", Value::map({{"name", player.at("player.nickname")}}));
    const Value& greetings = _server.world().config().constant("Club_WelcomeMsg");
    const std::string key = greetings.at(static_cast<std::size_t>(std::max(club.welcomeIndex, 1)) - 1).text();
    const std::string words = club.welcomeIndex > 0 ? _server.world().strings().get(key) : club.welcome;
    if (!words.empty())
      _server.get<ChatHall>().post(
          {ChatRoomType::kUnion, club.id},
          Value::map(
              {{"type", static_cast<int>(MessageType::kPlayer)}, {"sender", club.leader()}, {"content", words}}));
  }
  push(club, kPushPlayerChange, Value::map({{"joined", Value::list({player.roleId()})}}), player.roleId());
  keep(club);
  Card card = *cardOf(club.id);
  card.seen = today();
  keepCard(club.id, card);
  return 0;
}

/// Whoever runs in and out all the time is no news any more, or nobody else would be heard.
bool Clubs::isNews(PlayerData& player) const {
  constexpr std::int64_t kMost = 6;  // an hour
  const std::int64_t hour = _server.world().get<TimeUtil>().now() / kHour;
  const Value before = std::as_const(player).secret("club.moves");
  const std::int64_t moves = before["hour"].integer() == hour ? before["moves"].integer() + 1 : 1;
  player.secret("club.moves") = Value::map({{"hour", hour}, {"moves", moves}});
  return moves <= kMost;
}

int Clubs::letIn(PlayerData& applicant, Club& club) {
  if (const int code = join(applicant, club)) return code;
  sendMail(applicant, "Mail_Club_Yes", Value::map({{"clubName", club.name}}));
  applicant.push(kPushClubChange, Value::map({{"club", describe(club, applicant.roleId())}}));
  return 0;
}

bool Clubs::isAsking(const PlayerData& applicant, const Club& club) const {
  return clubOf(applicant).empty() && applicant.secret(kAsked).contains(club.id);
}

void Clubs::forgetOldQuestions(PlayerData& player) const {
  const std::int64_t now = _server.world().get<TimeUtil>().now();
  const Value asked = std::as_const(player).secret(kAsked);
  for (const auto& [id, since] : asked.members())
    if (now - since.integer() >= kQuestionStands) player.secret(kAsked).erase(id);
}

bool Clubs::isInvited(const PlayerData& player, std::string_view clubId) const {
  const Value* since = player.secret(kInvited).find(clubId);
  return since && _server.world().get<TimeUtil>().now() - since->integer() < 7 * TimeUtil::kDaySeconds;
}

void Clubs::leave(PlayerData& player, Club& club) {
  const std::string rid = player.roleId();
  for (const auto& settle : _leaving) settle(player, club);
  const bool led = club.positionOf(rid) == ClubPosition::kProprieter;
  player.set("player.clubId", "");
  player.set("player.playerClub.lastQuitTime", _server.world().get<TimeUtil>().now());
  player.secret(kLeft) = club.id;
  const std::string heir = led ? heirOf(club, rid) : std::string();
  club.members.erase(rid);
  club.askingKey.erase(rid);
  if (club.members.empty()) return close(club);
  if (led) lead(heir, club);
  if (isNews(player)) note(club, "Club_News_Left", Value::map({{"name", player.at("player.nickname")}}));
  push(club, kPushPlayerChange, Value::map({{"left", Value::list({rid})}}));
  keep(club);
  if (!isPaper(club.leader())) return;
  // Neighbours who lead let everybody in, also those who have asked before.
  for (const auto& [one, since] : std::map(club.asking))
    if (PlayerData* applicant = isPaper(one) ? nullptr : _server.player(one); applicant && isAsking(*applicant, club))
      letIn(*applicant, club);
}

void Clubs::sendHome(std::string_view neighbour, Club& club) {
  club.members.erase(std::string(neighbour));
  move(neighbour, "");
  keep(club);
}

void Clubs::disband(Club& club) {
  if (!townNumber(club.id)) {
    const auto members = club.members;
    for (const auto& [rid, member] : members)
      if (isPaper(rid)) club.members.erase(rid), move(rid, "");
  }
  for (const std::string& rid : people(club.id))
    if (PlayerData* person = _server.player(rid)) leave(*person, club), person->push(kPushClubChange, Value::map());
  if (club.members.empty()) close(club);
}

std::string Clubs::heirOf(const Club& club, std::string_view leaving) const {
  const auto& town = _server.get<Neighbours>();
  std::string heir;
  std::tuple<bool, bool, bool, int> best;  // neighbours before people who come no more
  for (const auto& [rid, member] : club.members) {
    if (rid == leaving) continue;
    const bool helper = member.position == ClubPosition::kElite;
    const std::tuple merits(!isPaper(rid) && town.daysAway(rid) < kDaysAway, isPaper(rid), helper,
                            member.gifts + member.giftsBefore);
    if (heir.empty() || merits > best) heir = rid, best = merits;
  }
  return heir;
}

void Clubs::lead(const std::string& rid, Club& club) {
  if (rid.empty() || !club.members.contains(rid)) return;
  const std::string before = club.leader();
  Value positions = Value::map({{rid, static_cast<int>(ClubPosition::kProprieter)}});
  if (!before.empty()) {
    // The new leader's place among the helpers is free by now.
    club.members[rid].position = ClubPosition::kMember;
    const bool room = club.count(ClubPosition::kElite) < technologyOf(club).getEliteLimit();
    club.members[before].position = room ? ClubPosition::kElite : ClubPosition::kMember;
    positions.set(before, static_cast<int>(club.members[before].position));
  }
  club.members[rid].position = ClubPosition::kProprieter;
  club.askingKey.clear();
  if (isPaper(rid)) club.door = {};  // whoever closed it has gone
  const auto& town = _server.get<Neighbours>();
  note(club, "Club_News_Lead", Value::map({{"name", town.resident(rid).name}}));
  if (PlayerData* person = isPaper(rid) ? nullptr : _server.player(rid)) {
    tellLeader(*person, club);
    sendMail(*person, "Mail_Club_Lead",
             Value::map({{"clubName", club.name}, {"name", before.empty() ? club.name : town.resident(before).name}}));
  }
  push(club, kPushPositionChange, Value::map({{"positions", positions}}));
}

void Clubs::tellLeader(PlayerData& leader, const Club& club) const {
  leader.set("player.playerClub.sendClubMailCount.value", club.mails);
  leader.set("player.playerClub.welcomeIndex", club.welcomeIndex);
  leader.set("player.playerClub.selfEditWelMsg", club.welcome);
}

int Clubs::askForKey(PlayerData& player, Club& club) {
  const ClubMember& member = club.members[player.roleId()];
  const std::int64_t now = _server.world().get<TimeUtil>().now();
  if (!isPaper(club.leader()) || now - member.joined < kDaysForKey * TimeUtil::kDaySeconds) return kNotAllowed;
  club.askingKey.emplace(player.roleId(), now);
  const bool alone = std::none_of(club.members.begin(), club.members.end(), [&](const auto& other) {
    return !isPaper(other.first) && other.first != player.roleId() &&
           now - other.second.joined >= kDaysForKey * TimeUtil::kDaySeconds;
  });
  if (alone) lead(player.roleId(), club);  // nobody else could ask
  keep(club);
  return 0;
}

/// Who asks within the same hour is judged together: the longest member leads.
void Clubs::settleKey(Club& club) {
  std::string longest;
  std::int64_t first = 0;
  for (const auto& [rid, asked] : club.askingKey) {
    if (longest.empty() || club.members[rid].joined < club.members[longest].joined) longest = rid;
    first = first ? std::min(first, asked) : asked;
  }
  if (longest.empty() || _server.world().get<TimeUtil>().now() - first < kHour) return;
  if (isPaper(club.leader()))
    lead(longest, club);
  else
    club.askingKey.clear();
  keep(club);
}

// --- neighbours who change clubs

bool Clubs::isFree(std::string_view neighbour) const {
  const std::string home = clubOf(neighbour);
  if (home.empty()) return true;
  const auto card = cardOf(home);
  if (!card || card->people > 0 || card->leader == neighbour) return false;
  const int number = townNumber(home);
  if (!number) return true;  // its people have left
  const Club* kept = _kept.find(home);
  return number > kLively && (kept ? *kept : townClub(number).club).members.size() > kCore;
}

void Clubs::invite(std::string_view neighbour, Club& club) {
  const std::string home = clubOf(neighbour);
  if (_kept.find(home))
    if (auto left = read(home)) {
      const bool led = left->leader() == neighbour;
      const std::string heir = led ? heirOf(*left, neighbour) : std::string();
      left->members.erase(std::string(neighbour));
      if (led) lead(heir, *left);
      keep(*left);
    }
  move(neighbour, club.id);
  club.members[std::string(neighbour)] = {.joined = _server.world().get<TimeUtil>().now()};
}

/// Whoever has founded a club does not sit there alone: the liveliest who are free come, some each day. Those who have
/// moved before come last, so that nobody who was sent home is back the next morning.
void Clubs::fillUp(Club& club) {
  const auto paper =
      std::count_if(club.members.begin(), club.members.end(), [](const auto& one) { return isPaper(one.first); });
  if (townNumber(club.id) || paper == std::ssize(club.members)) return;
  const auto& town = _server.get<Neighbours>();
  auto coming = std::min(
      {kPaperADay, kMostPaper - static_cast<int>(paper), memberLimit(club) - static_cast<int>(club.members.size())});
  for (const bool moved : {false, true})
    for (int i = 0; i < town.clubs(); ++i) {
      const int number = (kLively + i) % town.clubs() + 1;  // the lively clubs have only those who have left them
      for (const std::string& one : town.clubMembers(number)) {
        if (coming <= 0) return;
        if (club.members.contains(one) || (clubOf(one) != townId(number)) != moved || !isFree(one)) continue;
        invite(one, club);
        --coming;
      }
    }
}

// --- finding one

std::vector<std::string> Clubs::withChairs() const {
  std::vector<std::tuple<std::int64_t, int, std::string>> found;  // where people come: those with the most first
  const Value cards = std::as_const(_server).secret(kIndex)["cards"];
  for (const auto& [id, card] : cards.members())
    if (const Card one = readFields<Card>(card); one.people > 0 && one.people < one.limit)
      found.emplace_back(today() - one.seen <= kSeenLately ? 0 : today() - one.seen, -one.people, id);
  for (int number = 1; number <= _server.get<Neighbours>().clubs(); ++number)
    if (const std::string id = townId(number); !cards.contains(id) || cards[id]["people"].integer() == 0)
      found.emplace_back(0, 0, id);
  std::stable_sort(found.begin(), found.end(), [](const auto& a, const auto& b) {
    return std::tie(std::get<0>(a), std::get<1>(a)) < std::tie(std::get<0>(b), std::get<1>(b));
  });
  std::vector<std::string> ids;
  for (auto& [away, people, id] : found) ids.push_back(std::move(id));
  return ids;
}

std::vector<std::string> Clubs::named(std::string_view part) const {
  const std::string wanted = inSmallLetters(part);
  std::vector<std::string> found;
  const Value cards = std::as_const(_server).secret(kIndex)["cards"];
  for (const auto& [id, card] : cards.members())
    if (inSmallLetters(card["name"].view()).find(wanted) != std::string::npos) found.emplace_back(id);
  for (int number = 1; number <= _server.get<Neighbours>().clubs(); ++number)
    if (const std::string id = townId(number);
        !cards.contains(id) && inSmallLetters(nameOf(id)).find(wanted) != std::string::npos)
      found.push_back(id);
  return found;
}

std::vector<std::pair<std::int64_t, std::string>> Clubs::byLevel() const {
  std::vector<std::pair<std::int64_t, std::string>> clubs;
  const Value cards = std::as_const(_server).secret(kIndex)["cards"];
  for (const auto& [id, card] : cards.members()) clubs.emplace_back(card["clubLevel"].integer(), id);
  for (int number = 1; number <= _server.get<Neighbours>().clubs(); ++number)
    if (const std::string id = townId(number); !cards.contains(id)) clubs.emplace_back(cardOf(id)->clubLevel, id);
  std::stable_sort(clubs.begin(), clubs.end(), [](const auto& a, const auto& b) { return a.first > b.first; });
  return clubs;
}

std::vector<double> Clubs::bestOf(const Club& club) const {
  constexpr std::size_t kBest = 10;
  const auto& town = _server.get<Neighbours>();
  std::vector<double> combats;
  for (const auto& [rid, member] : club.members)
    if (town.canUse(rid, "ClubArena")) combats.push_back(town.combat(rid));
  std::sort(combats.rbegin(), combats.rend());
  if (combats.size() > kBest) combats.resize(kBest);
  return combats;
}

std::vector<std::pair<double, std::string>> Clubs::strengths(std::size_t members) const {
  std::vector<std::pair<double, std::string>> clubs;
  const auto add = [&](const std::vector<double>& combats, std::string_view id) {
    if (combats.size() >= members) clubs.emplace_back(std::accumulate(combats.begin(), combats.end(), 0.0), id);
  };
  const Value cards = std::as_const(_server).secret(kIndex)["cards"];
  for (const auto& [id, card] : cards.members()) {
    const std::vector<double> combats = readFields<Card>(card).combats;
    // Founded, or joined for the first time, since the morning: then its list is not written yet.
    const Club* club = combats.size() < members ? _kept.find(id) : nullptr;
    add(club ? bestOf(*club) : combats, id);
  }
  for (int number = 1; number <= _server.get<Neighbours>().clubs(); ++number)
    if (const std::string id = townId(number); !cards.contains(id)) add(bestOf(townClub(number).club), id);
  return clubs;
}

std::string Clubs::bestFor(const PlayerData& player) {
  const std::int64_t level = player.at("player.level").integer();
  const double combat = _server.get<Neighbours>().combat(player.roleId());
  std::vector<std::pair<std::int64_t, std::string>> lively, town;
  const Value cards = std::as_const(_server).secret(kIndex)["cards"];
  for (const auto& [id, stored] : cards.members()) {
    const Card card = readFields<Card>(stored);
    if (card.open && card.people > 0 && card.people < card.limit && today() - card.seen <= kSeenLately)
      lively.emplace_back(std::abs(card.level - level), id);
  }
  for (int number = 1; number <= kLively; ++number) {
    const Card card = *cardOf(townId(number));
    if (card.open && card.people < card.limit) town.emplace_back(std::abs(card.level - level), townId(number));
  }
  for (auto* group : {&lively, &town}) {
    std::stable_sort(group->begin(), group->end());
    for (const auto& [apart, id] : *group)
      if (const auto club = read(id); club && club->door.isMetBy(static_cast<int>(level), combat) && !isFull(*club))
        return id;
  }
  return {};
}

// --- what others learn

ClubTechnologyList Clubs::technologyOf(const Club& club) const {
  ClubTechnologyList points(_server.world());
  points.synchronize(club.techs);
  return points;
}

int Clubs::memberLimit(const Club& club) const { return technologyOf(club).getMemberLimit(); }

bool Clubs::isFull(const Club& club) const {
  const auto people =
      std::count_if(club.members.begin(), club.members.end(), [](const auto& one) { return !isPaper(one.first); });
  return people >= memberLimit(club);
}

Value Clubs::describe(const Club& club, std::string_view forWhom) const {
  const ClubTechnologyList points = technologyOf(club);
  const Resident leader = _server.get<Neighbours>().resident(club.leader());
  const std::string rid(forWhom);
  const auto paper =
      std::count_if(club.members.begin(), club.members.end(), [](const auto& one) { return isPaper(one.first); });
  ClubInfo info;
  info.clubId = club.id, info.name = club.name, info.icon = club.icon, info.manifesto = club.manifesto;
  info.level = points.getClubLevel(), info.position = club.positionOf(rid);
  info.proprieterRid = leader.roleId, info.proprieterName = leader.name, info.proprieterHero = leader.model;
  info.auditCondition = club.door, info.playerCount = static_cast<int>(club.members.size());
  info.paperCount = static_cast<int>(paper);
  info.memberLimit = points.getMemberLimit(), info.eliteLimit = points.getEliteLimit();
  info.recruitTime = club.recruitTime, info.recommend = club.recommend;
  info.expToday = club.expToday, info.expLimit = points.getDailyExpLimit();
  info.asked = club.asking.contains(rid);
  if (const PlayerData* guest = info.position == ClubPosition::kNone ? _server.player(rid) : nullptr)
    info.invited = isInvited(*guest, club.id);
  Value described = writeFields(info);
  if (info.position == ClubPosition::kNone) return described;
  described.set("techs", points.progress());
  described.set("applyCount", club.asking.size());
  return described;
}

void Clubs::note(Club& club, std::string_view key, Value params) {
  club.log.push_back({_server.world().get<TimeUtil>().now(), std::string(key), params});
  if (club.log.size() > kLogLines) club.log.erase(club.log.begin());
  _server.get<ChatHall>().news(ChatRoomType::kUnion, club.id, key, std::move(params));
}

void Clubs::push(const Club& club, int op, const Value& data, std::string_view except) const {
  for (PlayerData* player : _server.online())
    if (clubOf(*player) == club.id && player->roleId() != except) player->push(op, data);
}

void Clubs::pushHelpers(const Club& club, int op, const Value& data) const {
  for (PlayerData* player : _server.online()) {
    const ClubPosition position = club.positionOf(player->roleId());
    if (position == ClubPosition::kProprieter || position == ClubPosition::kElite) player->push(op, data);
  }
}

}  // namespace qel
