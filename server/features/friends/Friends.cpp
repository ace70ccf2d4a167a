#include "server/features/friends/Friends.h"

#include <algorithm>
#include <utility>

#include "common/Utf8.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "legs/StringChecker.h"
#include "legs/TimeUtil.h"
#include "protocol/friends.h"
#include "qel/gameplay/condition/model/DeedKind.h"
#include "server/core/Goods.h"
#include "server/core/Mail.h"
#include "server/core/Server.h"
#include "server/neighbours/Meetings.h"
#include "server/neighbours/Neighbours.h"
#include "server/neighbours/People.h"

namespace qel {

using namespace protocol::friends;

namespace {

/// The player's secret {friends: {rid: {close, remark, got}}, gave: {rid: 1}, applies: {rid: {message, time (s)}},
/// asked: {rid: time}, ignored: {rid: 1}, refused: {rid: times}, wasAskedBy: {neighbour: 1}}. `got` counts the gifts of
/// that friend which the player has not taken yet. `gave` has all who got a gift today, even if they are no friends any
/// more. `asked` has the time (ms) when the player asked somebody; for a neighbour, the time when the neighbour
/// answers.
constexpr const char* kFriends = "friends";

constexpr std::size_t kMostFriends = 60, kMostApplies = 50, kMostIgnored = 100, kAsksADay = 30;
constexpr int kGiftsADay = 10, kProposals = 8, kMostFound = 20;
// A proposed player within so many levels is recommended for his level: a duel with him is still a good one.
constexpr std::int64_t kSimilarLevels = 5;
constexpr std::size_t kLongestRemark = 12;
// Stands in `asked` in place of the time of a request that was taken back. It still counts among the day's requests.
constexpr int kTakenBack = 0;

/// One of the maps in the player's secret, such as "friends" or "asked".
const Value& branch(const PlayerData& player, const char* name) { return player.secret(kFriends)[name]; }
/// The same map as branch(), to be changed.
Value& edit(PlayerData& player, const char* name) {
  Value& all = player.secret(kFriends);
  if (all.isNull()) all = Value::map();
  Value& found = all.edit(name);
  if (found.isNull()) found = Value::map();
  return found;
}
/// Whether the map `name` has the role id `other`. Role ids come from clients, so they are used as a map's key and
/// never in a path.
bool isListed(const PlayerData& player, const char* name, std::string_view other) {
  return branch(player, name).contains(other);
}

/// How many gifts of a friend the player has not taken yet.
std::int64_t giftsOf(const Value& bond) {
  return bond["got"].present() ? std::max<std::int64_t>(bond["got"].integer(), 1) : 0;
}

}  // namespace

Friends::Friends(Server& server) : _server(server) {}

bool Friends::areFriends(const PlayerData& player, std::string_view other) const {
  return isListed(player, "friends", other);
}
std::vector<std::string> Friends::of(const PlayerData& player) const {
  std::vector<std::string> friends;
  for (const auto& [rid, bond] : branch(player, "friends").members()) friends.emplace_back(rid);
  std::ranges::stable_partition(friends, [](const std::string& rid) { return !Neighbours::isNeighbour(rid); });
  return friends;
}
bool Friends::hasAsked(const PlayerData& player, std::string_view other) const {
  return isListed(player, "asked", other);
}
bool Friends::ignores(const PlayerData& player, std::string_view other) const {
  return isListed(player, "ignored", other);
}
bool Friends::isIgnoredBy(const PlayerData& player, std::string_view other) const {
  return !Neighbours::isNeighbour(other) && _server.readSecret(other, kFriends)["ignored"].contains(player.roleId());
}
bool Friends::doesEitherIgnore(const PlayerData& player, std::string_view other) const {
  return ignores(player, other) || isIgnoredBy(player, other);
}
void Friends::countDuel(PlayerData& player, std::string_view other) const {
  if (areFriends(player, other)) player.did({DeedKind::kDuel, 1, {other}});
}
std::int64_t Friends::closeness(const PlayerData& player, std::string_view other) const {
  return branch(player, "friends")[other]["close"].integer();
}

Value Friends::card(std::string_view roleId) const {
  const auto& town = _server.get<Neighbours>();
  const Resident one = town.resident(roleId);
  if (one.name.empty()) return {};
  return Value::map({{"rid", one.roleId},
                     {"nickname", one.name},
                     {"level", one.level},
                     {"combat", one.combat},
                     {"topHeroesCombat", one.combat},
                     {"headImg", one.head},
                     {"headFrame", one.headFrame},
                     {"vipLevel", one.isNeighbour ? Value(0) : _server.read(roleId, "player.vipLevel")},
                     {"clubName", one.club},
                     {"slogan", one.slogan},
                     {"groupId", one.camp},
                     {"online", town.online(roleId)},
                     {"lastOfflineTime", town.lastSeen(roleId) / 1000},
                     {"paper", one.isNeighbour}});
}

void Friends::pushCounts(PlayerData& player) {
  player.set("player.friendInfo.applyCount", branch(player, "applies").size());
  player.set("player.friendInfo.friendCount", branch(player, "friends").size());
  player.push(kPushFriends, {});
}

FriendLists Friends::list(PlayerData& player) {
  letNeighboursAccept(player);
  FriendLists lists{Value::list(), Value::list(), Value::list()};
  for (const auto& [rid, time] : branch(player, "asked").members()) lists.asked += time.integer() != kTakenBack;
  // Friends who stay away come last, because gifts for all go to the first ones.
  Value away = Value::list();
  for (const auto& [rid, bond] : branch(player, "friends").members()) {
    Value one = card(rid);
    if (one.isNull()) continue;
    one.set("canSend", !isListed(player, "gave", rid));
    one.set("canReceive", bond["got"].present());
    one.set("close", bond["close"]);
    one.set("remark", bond["remark"]);
    (_server.get<Neighbours>().staysAway(rid) ? away : lists.friends).push(one);
  }
  for (const Value& one : away.items()) lists.friends.push(one);
  for (const auto& [rid, application] : branch(player, "applies").members()) {
    Value one = card(rid);
    if (one.isNull()) continue;
    one.set("message", application["message"]);
    one.set("applyTime", application["time"]);
    lists.applies.push(one);
  }
  return lists;
}

Value Friends::find(PlayerData& player, std::string_view name) const {
  const auto& town = _server.get<Neighbours>();
  std::vector<std::string> found;
  Value players = Value::list();
  if (name.empty()) {
    const auto isNew = [&](const std::string& id) {
      return !areFriends(player, id) && !ignores(player, id) && !hasAsked(player, id);
    };
    for (const std::string& id :
         town.findOthers(player, "Friend_Entrance", kProposals, Neighbours::Among::Everybody, isNew)) {
      Value one = card(id);
      const std::int64_t apart = std::abs(one["level"].integer() - player.at("player.level").integer());
      if (apart <= kSimilarLevels) {
        one.set("recommendType", "Level");
        one.set("recommendFactor", apart);
      }
      players.push(one);
    }
    return players;
  }
  const std::string wanted = inSmallLetters(name);
  for (const std::string& id : _server.get<People>().findByName(wanted))
    if (id != player.roleId()) found.push_back(id);
  for (const std::string& id : town.findByName(wanted)) found.push_back(id);
  for (const std::string& id : found) {
    if (players.size() == kMostFound) break;
    Value one = card(id);
    if (areFriends(player, id)) one.set("recommendType", "Friend");
    players.push(one);
  }
  return players;
}

int Friends::apply(PlayerData& player, std::string_view other, std::string_view words) {
  const std::string message = cleanText(words);
  const std::size_t longest =
      static_cast<std::size_t>(player.world().config().constant("Friend_Apply_MaxWords").integer());
  if (other == player.roleId() || utf8Length(message) > longest || card(other).isNull()) return GS_BAD_REQUEST;
  if (StringChecker(player.world()).checkString(message).result != StringCheckResult::Clean) return kBadWords;
  if (areFriends(player, other)) return kAlreadyFriends;
  if (branch(player, "friends").size() >= kMostFriends) return kFriendsFull;
  if (ignores(player, other)) return kIsIgnored;
  if (isListed(player, "applies", other)) return answer(player, other, true);
  // Accounts that have hardly played can't ask, since they would fill everybody's list.
  if (const int code = refuseLocked(player, "Chat_System")) return code;
  const bool again = hasAsked(player, other);
  if (!again && branch(player, "asked").size() >= kAsksADay) return kTooManyApplies;
  const std::int64_t now = _server.world().serverMillis();

  if (const Neighbour* neighbour = _server.get<Neighbours>().neighbour(other)) {
    // Asking a neighbour again doesn't delay the answer.
    if (again) return 0;
    // Brave neighbours answer within minutes, the others after most of a day.
    const double minutes = neighbour->brave() > 0.3 ? 1 + 4 * neighbour->randomFor("answers", now)
                                                    : 60 * (16 + 6 * neighbour->randomFor("answers", now));
    edit(player, "asked").set(other, now + static_cast<std::int64_t>(minutes * 60'000));
    return 0;
  }
  PlayerData* person = _server.player(other);
  if (!person) return GS_BAD_REQUEST;
  if (ignores(*person, player.roleId())) return kIsIgnored;
  // The same player can be asked only once a day.
  if (again) return player.because(kTooManyApplies, "Friend_AskedToday");
  if (branch(*person, "applies").size() >= kMostApplies && !makeRoom(*person, player)) return kOthersFull;
  edit(player, "asked").set(other, now);
  edit(*person, "applies").set(player.roleId(), Value::map({{"message", message}, {"time", now / 1000}}));
  pushCounts(*person);
  return 0;
}

/// Drops the oldest of the requests that come from players of the lowest level, so nobody can fill the list with new
/// accounts.
bool Friends::makeRoom(PlayerData& player, const PlayerData& forWhom) {
  std::pair<std::int64_t, std::string> lowest{forWhom.at("player.level").integer() + 1, ""};
  for (const auto& [rid, application] : branch(player, "applies").members())
    if (const std::int64_t level = card(rid)["level"].integer(); level < lowest.first)
      lowest = {level, std::string(rid)};
  return !lowest.second.empty() && edit(player, "applies").erase(lowest.second);
}

void Friends::befriend(PlayerData& player, std::string_view other) {
  edit(player, "friends").set(other, Value::map({{"close", 0}}));
  edit(player, "applies").erase(other);
  edit(player, "asked").erase(other);
  pushCounts(player);
}

int Friends::answer(PlayerData& player, std::string_view other, bool yes) {
  if (!isListed(player, "applies", other)) return GS_BAD_REQUEST;
  if (!yes) {
    edit(player, "applies").erase(other);
    if (Neighbours::isNeighbour(other))
      edit(player, "refused").set(other, branch(player, "refused")[other].integer() + 1);
    pushCounts(player);
    return 0;
  }
  if (branch(player, "friends").size() >= kMostFriends) return kFriendsFull;
  PlayerData* person = Neighbours::isNeighbour(other) ? nullptr : _server.player(other);
  if (person && branch(*person, "friends").size() >= kMostFriends) return kOthersFull;
  befriend(player, other);
  if (person) befriend(*person, player.roleId());
  return 0;
}

int Friends::unfriend(PlayerData& player, std::string_view other) {
  if (!areFriends(player, other)) return GS_BAD_REQUEST;
  edit(player, "friends").erase(other);
  pushCounts(player);
  if (PlayerData* person = Neighbours::isNeighbour(other) ? nullptr : _server.player(other)) {
    edit(*person, "friends").erase(player.roleId());
    pushCounts(*person);
  }
  return 0;
}

int Friends::ignore(PlayerData& player, std::string_view other, bool on) {
  if (other == player.roleId() || card(other).isNull()) return GS_BAD_REQUEST;
  if (!on) {
    edit(player, "ignored").erase(other);
    return 0;
  }
  if (branch(player, "ignored").size() >= kMostIgnored) return kFriendsFull;
  if (areFriends(player, other)) unfriend(player, other);
  edit(player, "ignored").set(other, 1);
  // Blocking somebody also ends the friend requests between the two.
  edit(player, "applies").erase(other);
  if (Neighbours::isNeighbour(other)) {
    edit(player, "asked").erase(other);
  } else {
    if (hasAsked(player, other)) edit(player, "asked").set(other, kTakenBack);
    if (PlayerData* person = _server.player(other); person && edit(*person, "applies").erase(player.roleId()))
      pushCounts(*person);
  }
  pushCounts(player);
  return 0;
}

int Friends::remark(PlayerData& player, std::string_view other, std::string_view remark) {
  if (!areFriends(player, other) || utf8Length(remark) > kLongestRemark) return GS_BAD_REQUEST;
  edit(player, "friends").edit(other).set("remark", cleanText(remark));
  return 0;
}

int Friends::give(PlayerData& player, const std::vector<std::string>& others) {
  int given = 0;
  for (const std::string& other : others) {
    const Value bond = branch(player, "friends")[other];
    if (!bond.isMap() || isListed(player, "gave", other)) continue;
    if (player.at("player.friendInfo.given").integer() >= kGiftsADay) return given ? 0 : kGiftLimit;
    PlayerData* person = Neighbours::isNeighbour(other) ? nullptr : _server.player(other);
    if (person && !areFriends(*person, player.roleId())) continue;
    edit(player, "gave").set(other, 1);
    edit(player, "friends").edit(other).set("close", bond["close"].integer() + 1);
    player.add("player.friendInfo.given", 1);
    ++given;
    // Neighbours give a gift back on the next day, see newDay().
    if (!person) continue;
    Value& theirs = edit(*person, "friends").edit(player.roleId());
    theirs.set("got", giftsOf(theirs) + 1);
    theirs.set("close", theirs["close"].integer() + 1);
    pushCounts(*person);
  }
  return given ? 0 : GS_BAD_REQUEST;
}

int Friends::take(PlayerData& player, const std::vector<std::string>& others, std::int64_t most) {
  most = std::min(most, kGiftsADay - player.at("player.friendInfo.taken").integer());
  std::int64_t taken = 0;
  for (const std::string& other : others) {
    const std::int64_t waiting = giftsOf(branch(player, "friends")[other]);
    const std::int64_t some = std::min(waiting, most - taken);
    if (some <= 0) continue;
    Value& bond = edit(player, "friends").edit(other);
    if (some == waiting)
      bond.erase("got");
    else
      bond.set("got", waiting - some);
    taken += some;
  }
  if (taken > 0) player.add("player.friendInfo.taken", static_cast<double>(taken));
  return static_cast<int>(taken);
}

BlockedPlayers Friends::ignored(const PlayerData& player, std::int64_t start, std::int64_t count) const {
  constexpr std::int64_t kMostAtOnce = 50;
  Value players = Value::list();
  int place = 0;
  for (const auto& [rid, one] : branch(player, "ignored").members())
    if (++place >= start && place < start + std::min(count, kMostAtOnce)) players.push(card(rid));
  return {players, place};
}

std::vector<std::string> Friends::strangers(const PlayerData& player, int first, std::size_t count) const {
  const auto& town = _server.get<Neighbours>();
  std::vector<std::string> found;
  for (int number = std::max(first, 1); number <= Neighbours::kPerTown && found.size() < count; ++number)
    if (std::string rid = town.roleId(number);
        !areFriends(player, rid) && !ignores(player, rid) && !isListed(player, "applies", rid))
      found.push_back(std::move(rid));
  return found;
}

void Friends::addFriends(PlayerData& player, int count) {
  const std::size_t room = kMostFriends - std::min(branch(player, "friends").size(), kMostFriends);
  for (const std::string& rid : strangers(player, 1, std::min<std::size_t>(room, static_cast<std::size_t>(count))))
    befriend(player, rid);
}

void Friends::addApplies(PlayerData& player, int first, int count) {
  const std::size_t room = kMostApplies - std::min(branch(player, "applies").size(), kMostApplies);
  const std::int64_t now = _server.world().serverMillis() / 1000;
  for (const std::string& rid : strangers(player, first, std::min<std::size_t>(room, static_cast<std::size_t>(count))))
    edit(player, "applies").set(rid, Value::map({{"message", ""}, {"time", now}}));
  pushCounts(player);
}

void Friends::unfriendAll(PlayerData& player) {
  // A copy, because unfriend() changes the map.
  const Value friends = branch(player, "friends");
  for (const auto& [rid, bond] : friends.members()) unfriend(player, rid);
}

void Friends::addGifts(PlayerData& player, int count) {
  const Value friends = branch(player, "friends");
  for (const auto& [rid, bond] : friends.members())
    if (count-- > 0) edit(player, "friends").edit(rid).set("got", giftsOf(bond) + 1);
  pushCounts(player);
}

void Friends::letNeighboursAccept(PlayerData& player) {
  const std::int64_t now = _server.world().serverMillis();
  std::vector<std::string> accepted;
  // Neighbours answer within a day. An answer due later was noted while the clock was wrong, and is given now.
  const std::int64_t longest = now + TimeUtil::kDaySeconds * 1000LL;
  for (const auto& [rid, time] : branch(player, "asked").members())
    if (Neighbours::isNeighbour(rid) && (time.integer() <= now || time.integer() > longest)) accepted.emplace_back(rid);
  for (const std::string& rid : accepted)
    if (branch(player, "friends").size() < kMostFriends)
      befriend(player, rid);
    else
      // The list of friends is full. The player may ask the neighbour again later.
      edit(player, "asked").erase(rid);
}

void Friends::newDay(PlayerData& player) {
  player.set("player.friendInfo.given", 0);
  player.set("player.friendInfo.taken", 0);
  std::vector<std::string> givingBack, askedPeople;
  for (const auto& [rid, mark] : branch(player, "gave").members())
    if (Neighbours::isNeighbour(rid) && areFriends(player, rid)) givingBack.emplace_back(rid);
  for (const std::string& rid : givingBack) {
    Value& bond = edit(player, "friends").edit(rid);
    if (giftsOf(bond) == 0) bond.set("got", 1);
  }
  if (!branch(player, "gave").empty()) edit(player, "gave") = Value::map();
  for (const auto& [rid, time] : branch(player, "asked").members())
    if (!Neighbours::isNeighbour(rid)) askedPeople.emplace_back(rid);
  for (const std::string& rid : askedPeople) edit(player, "asked").erase(rid);

  // Every third day a neighbour asks to become a friend, as long as few requests wait. Each neighbour asks only once.
  constexpr std::size_t kMostWaiting = 3;
  const auto day = static_cast<std::int64_t>(_server.get<Neighbours>().age());
  if (day == 0 || day % 3 != 0 || branch(player, "applies").size() >= kMostWaiting) return;
  const auto request = _server.get<Meetings>().whoAsks(player, [&](std::string_view id) {
    return !areFriends(player, id) && !ignores(player, id) && !isListed(player, "asked", id) &&
           !isListed(player, "wasAskedBy", id);
  });
  if (!request) return;
  edit(player, "wasAskedBy").set(request->roleId, 1);
  edit(player, "applies")
      .set(request->roleId, Value::map({{"message", request->words}, {"time", _server.world().serverMillis() / 1000}}));
  pushCounts(player);
}

}  // namespace qel
