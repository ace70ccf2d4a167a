/*
 * Runs duels between two players, or a player and a neighbour, in rooms that move on through
 * requests and through poll(). A guest comes in by accept(), by meet() or, for neighbours, by
 * poll(); then ready(), start() and a confirmation from both lead to fight(), which hands a plan
 * to LiveFights. The callback in that plan stores the result and returns the room to waiting, so
 * the same two can fight again. Rooms that end are only marked as over, and poll() alone erases
 * them, so a Room pointer stays valid throughout a request.
 */
#include "server/features/ladder/DuelRooms.h"

#include <algorithm>
#include <utility>

#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "protocol/live.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "server/features/club/Clubs.h"
#include "server/features/friends/Friends.h"
#include "server/features/ladder/LadderHost.h"
#include "server/features/ladder/LiveFights.h"
#include "server/neighbours/Neighbours.h"

namespace qel {

using namespace protocol::duel;
namespace live = protocol::live;

namespace {

// Milliseconds of silence after which a player is gone, and in which both must confirm a fight.
constexpr std::int64_t kSilent = 30000;
constexpr std::int64_t kConfirmTime = 10000;
// Milliseconds for which results are kept, for players who lost the connection at the end of a duel.
constexpr std::int64_t kRemembered = 3'600'000;
// Duels after which a neighbour leaves.
constexpr int kNeighbourStays = 3;
// The row of "RTPKGrade" that tells how well the computer plays.
constexpr const char* kNeighbourStrategy = "4";

}  // namespace

// The requests are registered through the handle() of this class, which notes a sign of life
// before the work begins. Any duel request therefore keeps a player in the room, not just the
// heartbeat.
DuelRooms::DuelRooms(Server& server) : _server(server) {
  handle(kCreateRoom, [this](PlayerData& player, const Nothing&) { return create(player); });
  handle(kInviteFriend, [this](PlayerData& player, const Guest& asked) { return invite(player, asked.guestId); });
  handle(kInvitingList, [this](PlayerData& player, const GuestPage& asked) { return list(player, asked); });
  handle(kAcceptInvitation, [this](PlayerData& player, const Host& asked) { return accept(player, asked.hostId); });
  handle(kRefuseInvitation,
         [this](PlayerData& player, const Refusal& asked) { return refuse(player, asked.hostId, asked.screen == 1); });
  handle(kBattleReady, [this](PlayerData& player, const Nothing&) { return ready(player, true); });
  handle(kCancelReady, [this](PlayerData& player, const Nothing&) { return ready(player, false); });
  handle(kKickOut, [this](PlayerData& player, const Nothing&) { return kickOut(player); });
  handle(kLeaveRoom, [this](PlayerData& player, const Nothing&) {
    leave(player.roleId());
    return Nothing();
  });
  handle(kBattleStart, [this](PlayerData& player, const Nothing&) { return start(player); });
  handle(kAckEnterBattle, [this](PlayerData& player, const Nothing&) { return acknowledge(player); });
  handle(kFinishBattle, [this](PlayerData& player, const Nothing&) { return finish(player); });
  handle(kRefreshRoom, [this](PlayerData& player, const Nothing&) { return refresh(player); });
  handle(kHeartBeat, [this](PlayerData& player, const Nothing&) { return Inside{find(player.roleId()) != nullptr}; });
  server.onPoll([this] { poll(); });
}

std::int64_t DuelRooms::now() const { return steadyMillis(_server); }
std::int64_t DuelRooms::today() const { return _server.world().get<TimeUtil>().today(); }
int DuelRooms::randomBetween(int from, int to) const { return _server.world().random().random(from, to); }

void DuelRooms::noteSignOfLife(std::string_view rid) {
  // Only the clock of the player's own side is set, so one who stays active can't hide the silence
  // of the other.
  if (Room* room = find(rid)) (room->host == rid ? room->hostHeard : room->guestHeard) = now();
}

// Must not be called with an empty id, which would match a room that still waits for its guest.
// Rooms that are over are skipped, although they remain in _rooms until the next poll.
DuelRooms::Room* DuelRooms::find(std::string_view rid) const {
  for (const auto& room : _rooms)
    if (!room->over && (room->host == rid || room->guest == rid)) return room.get();
  return nullptr;
}

bool DuelRooms::isBusy(std::string_view rid) const { return find(rid) || fightsElsewhere(rid); }

/// Whether somebody could come to a duel. True also for a host who waits alone in a room, perhaps for the very player
/// who asks.
bool DuelRooms::couldCome(std::string_view rid) const {
  const Room* room = find(rid);
  return (!room || room->guest.empty()) && !fightsElsewhere(rid);
}

/// Nobody can play two fights at once, whichever begins first.
bool DuelRooms::fightsElsewhere(std::string_view rid) const {
  // LiveFights also runs the duels of this class, so a player in the middle of a duel counts as
  // fighting here too.
  return _server.get<LiveFights>().fightOf(rid) || _server.get<LadderHost>().isBusy(rid);
}

Value DuelRooms::describe(const Room& room, State op) const {
  Value people = Value::list();
  // The pointers are compared with the address of room.host to tell the two sides apart. A side
  // that is empty gets no card, so the list may hold one person or two.
  for (const std::string* rid : {&room.host, &room.guest}) {
    if (rid->empty()) continue;
    const Resident who = _server.get<Neighbours>().resident(*rid);
    people.push(Value::map({{"id", *rid},
                            {"host", rid == &room.host},
                            {"nickname", who.name},
                            {"headImg", who.head},
                            {"headFrame", who.headFrame},
                            {"level", who.level},
                            {"combat", who.combat},
                            {"ready", rid == &room.guest && room.ready}}));
  }
  return Value::map({{"roomId", room.id},
                     {"op", static_cast<int>(op)},
                     // Only the first duel after meet() counts as the one from the chat, which brings rewards.
                     {"type", room.fought ? live::kDateBattle : live::kFriendPvp},
                     {"fighting", room.fighting},
                     {"playerInfo", people}});
}

void DuelRooms::pushState(const Room& room, State op) const {
  const Value told = describe(room, op);
  for (const std::string& rid : {room.host, room.guest})
    if (!rid.empty() && !Neighbours::isNeighbour(rid)) pushNews(_server.player(rid), kRoomBroadcast, told);
}

// --- coming and going

DuelRooms::Room& DuelRooms::open(const std::string& host) {
  // Leaving first closes a room the player already hosts, or takes him out of one where he is a
  // guest, so that find() doesn't meet him in two rooms.
  leave(host);
  auto room = std::make_unique<Room>();
  // The counter keeps ids apart when two rooms are opened in the same millisecond. The id later
  // serves as the ticket of the fight.
  room->id = "duel_" + std::to_string(_server.world().serverMillis()) + "_" + std::to_string(++_numbers);
  room->host = host;
  room->hostHeard = now();
  _rooms.push_back(std::move(room));
  return *_rooms.back();
}

Answer DuelRooms::create(PlayerData& player) {
  if (fightsElsewhere(player.roleId())) return Answer::refuse(kTheyAreBusy);
  return describe(open(player.roleId()), State::kEnter);
}

void DuelRooms::meet(const std::string& host, const std::string& guest, WhenFought fought) {
  leave(guest);
  Room& room = open(host);
  // Both fields must be set before enter(), because enter() pushes the room to the players and
  // describe() picks the type by `fought`.
  room.isFromChat = true;
  room.fought = std::move(fought);
  enter(room, guest);
}

/// Tells whoever has called meet() that there will be no duel.
void DuelRooms::tellNoDuel(Room& room) {
  // The callback is moved out of the room before it runs, so it can't be called a second time,
  // even if it leads back into this class. Rooms without a callback are left alone.
  if (const WhenFought fought = std::exchange(room.fought, {})) fought(nullptr, {});
}

/// Players may invite only friends and members of their own club, so that nobody else is disturbed.
bool DuelRooms::mayInvite(const PlayerData& player, const std::string& guest) const {
  if (guest == player.roleId()) return false;
  const auto club = _server.get<Clubs>().of(player);
  return _server.get<Friends>().areFriends(player, guest) || (club && club->members.contains(guest));
}

Answer DuelRooms::invite(PlayerData& player, const std::string& guest) {
  const Room* room = find(player.roleId());
  if (!room || room->host != player.roleId() || !room->guest.empty()) return Answer::refuse(kRoomGone);
  const auto& town = _server.get<Neighbours>();
  const bool neighbour = Neighbours::isNeighbour(guest);
  PlayerData* other = neighbour ? nullptr : _server.player(guest);
  // All these reasons give the same answer, so the host doesn't learn which one applied. A real
  // guest must also be available as PlayerData, since the push needs it.
  if (!mayInvite(player, guest) || !town.online(guest) || !couldCome(guest) || (!neighbour && !other))
    return Answer::refuse(kTheyAreBusy);
  const auto isSame = [&](const Invitation& one) { return one.host == player.roleId() && one.guest == guest; };
  if (std::ranges::any_of(_invitations, isSame))
    // An invitation that is still open isn't sent again.
    return Value::map();
  // The constant is in seconds and the clock in milliseconds: a value of 20 would keep the
  // invitation open for 20000. The second time, one to five seconds ahead, matters only when the
  // guest is a neighbour.
  const std::int64_t lasts = _server.world().config().constant("FriendPvp_InviteTime").integer() * 1000;
  _invitations.push_back({player.roleId(), guest, now() + lasts, now() + randomBetween(1000, 5000)});
  // A neighbour gets no push; poll() answers for him once his time has come.
  if (!other) return Value::map();
  // The key has the guest first, as in refuse(). A host who was refused for the day, or is
  // ignored, gets the same empty answer as for a delivered invitation, so he isn't told about it.
  const auto quiet = _refusedHosts.find(guest + " " + player.roleId());
  if ((quiet != _refusedHosts.end() && quiet->second == today()) ||
      _server.get<Friends>().ignores(*other, player.roleId()))
    return Value::map();
  const Resident host = town.resident(player.roleId());
  pushNews(other, kReceiveInvitation,
           Value::map({{"id", player.roleId()},
                       {"nickname", host.name},
                       {"headImg", host.head},
                       {"headFrame", host.headFrame},
                       {"level", host.level},
                       {"combat", host.combat}}));
  return Value::map();
}

Answer DuelRooms::list(PlayerData& player, const GuestPage& asked) {
  const bool club = asked.type == "club";
  std::vector<Value> cards;
  if (club) {
    if (const auto own = _server.get<Clubs>().of(player))
      for (const auto& [rid, member] : own->members)
        if (rid != player.roleId()) cards.push_back(_server.get<Friends>().card(rid));
  } else {
    const Value friends = _server.get<Friends>().list(player).friends;
    cards.assign(friends.items().begin(), friends.items().end());
  }
  int online = 0;
  for (Value& card : cards) {
    const bool here = card["online"].boolean();
    online += here;
    card.set("online", here ? 1 : 0);
    // Only somebody who is online and can't come gets 0. Those who are offline get 1 and are told
    // apart by "online".
    card.set("playerState", here && !couldCome(card["rid"].text()) ? 0 : 1);
  }
  // The product is 1 only for people who are online and free, and these come first. An offline
  // card (0 and 1) and a busy one (1 and 0) both give 0 and keep their order, as the sort is
  // stable.
  std::ranges::stable_sort(cards, [](const Value& a, const Value& b) {
    return a["online"].integer() * a["playerState"].integer() > b["online"].integer() * b["playerState"].integer();
  });
  Value page = Value::list();
  // Both ends count from 1 and are included. With 25 cards, a page from 21 to 40 is cut to 25 and
  // yields the indexes 20 to 24. "total" and "online" still describe the whole list.
  const int last = std::min(asked.end.value_or(20), static_cast<int>(cards.size()));
  for (int i = std::max(1, asked.start.value_or(1)); i <= last; ++i) page.push(cards[static_cast<std::size_t>(i - 1)]);
  return Value::map({{club ? "club" : "friend", page}, {"total", cards.size()}, {"online", online}});
}

void DuelRooms::enter(Room& room, const std::string& guest) {
  room.guest = guest;
  room.ready = false;
  // The guest's silence is measured from now, so an old time left by an earlier guest can't throw
  // the new one out.
  room.guestHeard = now();
  room.duels = 0;
  room.acts = now() + randomBetween(2000, 6000);
  pushState(room, State::kGuestEnter);
}

Answer DuelRooms::accept(PlayerData& player, const std::string& host) {
  // The invitation stays open until the other fight is over.
  if (fightsElsewhere(player.roleId())) return Answer::refuse(kTheyAreBusy);
  // The time is checked here as well, because an expired invitation stays in the list until the
  // next poll.
  const auto asked = std::ranges::find_if(_invitations, [&](const Invitation& one) {
    return one.host == host && one.guest == player.roleId() && one.until >= now();
  });
  Room* room = find(host);
  const bool open = asked != _invitations.end() && room && room->host == host;
  // The invitation is used up even if the room turns out to be gone or taken, so a second try
  // needs a new one.
  if (asked != _invitations.end()) _invitations.erase(asked);
  if (!open) return Answer::refuse(kRoomGone);
  // Another guest was faster.
  if (!room->guest.empty()) return Answer::refuse(kTheyAreBusy);
  // This comes only after all checks, so a refused request doesn't cost the player his own room.
  // The pointer to the host's room survives, because leave() erases no rooms.
  leave(player.roleId());
  enter(*room, player.roleId());
  return Value::map();
}

Answer DuelRooms::refuse(PlayerData& player, const std::string& host, bool today) {
  const auto erased = std::erase_if(
      _invitations, [&](const Invitation& one) { return one.host == host && one.guest == player.roleId(); });
  if (erased == 0) return Answer::refuse(kRoomGone);
  if (today) {
    const std::int64_t day = this->today();
    // An entry works only on the game day it was made, so those of other days can go whenever a
    // new one is added.
    std::erase_if(_refusedHosts, [day](const auto& one) { return one.second != day; });
    _refusedHosts[player.roleId() + " " + host] = day;
  }
  if (find(host)) pushNews(_server.player(host), kReceiveRefuse, Value::map({{"id", player.roleId()}}));
  return Value::map();
}

Answer DuelRooms::kickOut(PlayerData& player) {
  Room* room = find(player.roleId());
  if (!room || room->host != player.roleId() || room->guest.empty() || room->fighting) return Answer::refuse(kRoomGone);
  // Must come before removeGuest(), which clears the guest's id; the state pushed from there
  // reaches only the host.
  if (!Neighbours::isNeighbour(room->guest)) pushNews(_server.player(room->guest), kKickedOut, Value::map());
  removeGuest(*room, State::kHostKickOut);
  return Value::map();
}

void DuelRooms::removeGuest(Room& room, State op) {
  room.guest.clear();
  room.ready = false;
  // A fight that was started but not yet confirmed by both ends with the guest's departure, so a
  // late confirmation from the host does nothing.
  room.started.reset();
  pushState(room, op);
  tellNoDuel(room);
}

void DuelRooms::close(Room& room) {
  pushState(room, State::kHostLeave);
  // The room is marked and not erased, because callers such as advance() still hold a reference to
  // it.
  room.over = true;
  tellNoDuel(room);
}

/// Takes a player out of his room. During a fight he gives that up instead, and can leave the room afterwards.
void DuelRooms::leave(std::string_view rid) {
  Room* room = find(rid);
  if (!room) return;
  if (room->fighting) return void(_server.get<LiveFights>().leave(rid));
  // A guest who goes leaves the room open for another one, while the departure of the host closes
  // it.
  if (room->host != rid) return removeGuest(*room, State::kGuestLeave);
  // The host needs no push about leaving.
  room->host.clear();
  close(*room);
}

Answer DuelRooms::refresh(PlayerData& player) {
  const Room* room = find(player.roleId());
  return room ? Answer(describe(*room, State::kEnter)) : Answer(Value::map({{"op", -1}}));
}

/// Answers with the result of the last duel, even when the room is gone.
Answer DuelRooms::finish(PlayerData& player) {
  const auto last = _results.find(player.roleId());
  if (last == _results.end()) return Answer::refuse(kRoomGone);
  Answer room = refresh(player);
  room.data.set("result", last->second.told);
  return room;
}

// --- the fight

Answer DuelRooms::ready(PlayerData& player, bool ready) {
  Room* room = find(player.roleId());
  if (!room || room->guest != player.roleId() || room->fighting) return Answer::refuse(kRoomGone);
  room->ready = ready;
  pushState(*room, ready ? State::kGuestReady : State::kGuestCancelReady);
  return Value::map();
}

Answer DuelRooms::start(PlayerData& player) {
  Room* room = find(player.roleId());
  if (!room || room->host != player.roleId()) return Answer::refuse(kRoomGone);
  // The host has tapped twice.
  if (room->started || room->fighting) return Value::map();
  if (room->guest.empty() || !room->ready) return Answer::refuse(kNotReady);
  room->started = now();
  // Confirmations of an earlier attempt may still be here, since callOff() doesn't clear them.
  // They would otherwise count for this fight.
  room->acknowledged.clear();
  // A neighbour sends no requests, so he is entered as confirmed and only the host's answer is
  // awaited.
  if (Neighbours::isNeighbour(room->guest)) room->acknowledged.insert(room->guest);
  pushState(*room, State::kBattle);
  return Value::map();
}

Answer DuelRooms::acknowledge(PlayerData& player) {
  Room* room = find(player.roleId());
  if (!room) return Answer::refuse(kRoomGone);
  // The guest has left meanwhile, or the time is over.
  if (!room->started) return Value::map();
  // This is a set, so a player who confirms twice still counts once, and a size of 2 means that
  // both sides have answered.
  room->acknowledged.insert(player.roleId());
  if (room->acknowledged.size() == 2) fight(*room);
  return Value::map();
}

void DuelRooms::fight(Room& room) {
  room.started.reset();
  // Either player may have begun another fight since the guest came in. The duel of this room
  // isn't in LiveFights yet, so it can't block itself.
  if (fightsElsewhere(room.host) || fightsElsewhere(room.guest)) return callOff(room);
  room.fighting = true;
  World& world = _server.world();
  const auto& town = _server.get<Neighbours>();
  LivePlan plan;
  plan.ticket = room.id;
  plan.battleType = room.isFromChat ? live::kDateBattle : live::kFriendPvp;
  plan.seasonRule = world.config().constant(room.isFromChat ? "DateBattle_RTPKRule" : "RTPK_FriendFightRule").text();
  plan.playerA = town.team(room.host, TeamType::kMain);
  plan.playerB = town.team(room.guest, TeamType::kMain);
  plan.strategyA = plan.strategyB = world.config().row<"RTPKGrade">(kNeighbourStrategy)["Hand"];
  plan.ownTeams = true;
  // The callback keeps the id and looks the room up again, because the room may be over or erased
  // by the time the fight ends. In that case nothing is recorded.
  plan.ended = [this, id = room.id](const LiveFight& fight, const Value& match) {
    for (const auto& room : _rooms) {
      if (room->id != id || room->over) continue;
      room->fighting = room->ready = false;
      // Silence isn't checked during a fight, so both clocks start afresh. Otherwise a fight
      // longer than kSilent could close the room at the next poll.
      room->hostHeard = room->guestHeard = now();
      room->acts = now() + randomBetween(4000, 9000);
      ++room->duels;
      if (room->fought) room->fought(&fight, match);
      // Removed only now: if the callback throws, the duel doesn't count, and the callback still waits for one that
      // does.
      room->fought = {};
      std::erase_if(_results, [this](const auto& one) { return now() - one.second.ended > kRemembered; });
      Value result = resultOfLive(fight, match);
      result.set("name", _server.get<Neighbours>().resident(result["winner"].view()).name);
      // Stored with the result, because the room may be empty when the player asks for it.
      result.set("playerInfo", describe(*room, State::kBattle)["playerInfo"]);
      for (const std::string& rid : {room->host, room->guest})
        if (!Neighbours::isNeighbour(rid)) _results[rid] = {now(), result};
      // Goes through the pair in both directions, so that each real player has the duel counted
      // with the other. Neighbours have no PlayerData and are skipped.
      for (const auto& [rid, other] : {std::pair(room->host, room->guest), {room->guest, room->host}})
        if (PlayerData* player = Neighbours::isNeighbour(rid) ? nullptr : _server.player(rid))
          _server.get<Friends>().countDuel(*player, other);
    }
  };
  _server.get<LiveFights>().begin(std::move(plan));
}

void DuelRooms::poll() {
  // The time is taken once for both passes. With a fresh time in the second pass, an invitation
  // could fall due in between and be erased without having been answered.
  const auto answers = [now = now()](const Invitation& one) {
    return Neighbours::isNeighbour(one.guest) && now >= one.answers;
  };
  for (const Invitation& one : _invitations) {
    if (!answers(one)) continue;
    Room* room = find(one.host);
    // Things may have changed since the invitation: if the host has gone, the place is taken or
    // the neighbour is busy, the invitation simply lapses.
    if (room && room->host == one.host && room->guest.empty() && !isBusy(one.guest))
      _server.attempt([&] { enter(*room, one.guest); });
  }
  std::erase_if(_invitations, [&](const Invitation& one) { return answers(one) || now() > one.until; });
  // Counts by index, because advance() can run a callback given to meet(), and a room added
  // meanwhile would invalidate iterators.
  for (std::size_t i = 0; i < _rooms.size(); ++i)
    if (!_rooms[i]->over && !_server.attempt([&] { advance(*_rooms[i]); })) {
      // A room whose step failed is given up, or it could fail again at each poll. The callback
      // gets its own attempt(), so that an error there doesn't stop the other rooms.
      _rooms[i]->over = true;
      _server.attempt([&] { tellNoDuel(*_rooms[i]); });
    }
  std::erase_if(_rooms, [](const auto& room) { return room->over; });
}

void DuelRooms::advance(Room& room) {
  if (room.fighting) {
    const auto& fights = _server.get<LiveFights>();
    // The callback from fight() would have cleared `fighting` if the duel had ended with a result,
    // so the flag without a fight for either player means that none will come.
    if (fights.fightOf(room.host) || fights.fightOf(room.guest)) return;
    // The fight broke down without a result.
    room.fighting = false;
    return callOff(room);
  }
  // A host last heard at 100000 still keeps the room at 130000 and loses it at the first poll
  // after that.
  if (now() - room.hostHeard > kSilent) return close(room);
  if (room.guest.empty()) return;
  if (Neighbours::isNeighbour(room.guest)) {
    if (room.ready || now() < room.acts) return;
    // After the third duel `duels` is 3, so once the pause set at its end is over, the neighbour
    // leaves instead of getting ready again.
    if (room.duels >= kNeighbourStays) return removeGuest(room, State::kGuestLeave);
    room.ready = true;
    return pushState(room, State::kGuestReady);
  }
  if (now() - room.guestHeard > kSilent) return removeGuest(room, State::kGuestLeave);
  // A fight started at 50000 and not confirmed by both is called off at the first poll from 60000
  // on.
  if (room.started && now() - *room.started >= kConfirmTime) callOff(room);
}

/// Calls the fight off, because a player can't come or has not confirmed in time. The room stays.
void DuelRooms::callOff(Room& room) {
  // The callback of meet() stays in place, so the two can try again and their duel still counts as
  // the agreed one. A neighbour whose time to act has passed gets ready again at a later poll.
  room.started.reset();
  room.ready = false;
  pushState(room, State::kPVPFaild);
}

}  // namespace qel
