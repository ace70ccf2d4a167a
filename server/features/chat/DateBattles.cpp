/*
 * Takes duels by invitation from the chat message to the reward. invite() charges the cost and
 * leaves a message in the hall and an entry in "chat.dates"; as long as that entry exists, the
 * invitation can be accepted. accept(), or poll() on behalf of a neighbour, leads to fight(),
 * which settles the duel at once; accept() may choose fightLive() instead, which moves the entry
 * to "chat.stakes" until the duel's room reports back. Both ways end in finish(), which keeps the
 * replay, updates the message and pays. The message's id is the key to all of these.
 */
#include "server/features/chat/DateBattles.h"

#include <algorithm>
#include <string>
#include <tuple>
#include <utility>
#include <vector>

#include "common/OneOf.h"
#include "config/ConfigReader.h"
#include "legs/GameConfigs.h"
#include "protocol/chat.h"
#include "protocol/develop.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "server/core/Goods.h"
#include "server/core/Server.h"
#include "server/core/Words.h"
#include "server/features/chat/ChatHall.h"
#include "server/features/friends/Friends.h"
#include "server/features/ladder/DuelRooms.h"
#include "server/features/ladder/LiveFights.h"
#include "server/neighbours/Duel.h"
#include "server/neighbours/Neighbours.h"

namespace qel {

using namespace protocol::chat;
namespace codes = protocol::develop;

namespace {

// All invitations share this room, so the id alone is enough to find or change the message of one.
const ChatHall::Room kInvitationRoom{ChatRoomType::kDateBattle, "all"};
// The server's secret with invitations that nobody has accepted yet: {messageId: {caller, since (ms), cost}}
constexpr const char* kWaiting = "chat.dates";
// The server's secret with the invitations to live duels that are not over yet: {messageId: {caller, since (ms), cost}}
constexpr const char* kStakes = "chat.stakes";
// In ms: for so long only real players accept an invitation, then a neighbour does.
constexpr std::int64_t kTimeForPlayers = 12'000;

// Checked when a player invites or accepts, but not in cancel(): who has an invitation out can
// take it back even after the feature was closed.
bool isOpen(PlayerData& player) {
  return SystemKeeper(player.world()).isUnlock("DateBattle") &&
         !player.world().get<GameConfigs>().has("closeDateBattle");
}

/// Gives back what an invitation has cost that led to no duel.
void returnCost(PlayerData& caller, const Value& invitation) {
  // `since` is in ms and is passed on in whole seconds: 90'500 becomes 90.
  if (invitation["cost"].isMap())
    payBack(caller, {readFields<Amount>(invitation["cost"])}, invitation["since"].integer() / 1000);
}

}  // namespace

// Only notes the stakes found at the start; the first poll() that is due returns them. Stakes that
// fightLive() adds later are not in this list, since the callback of their room settles them.
DateBattles::DateBattles(Server& server) : _server(server), _fights(server, "chat.fight.") {
  for (const auto& [key, stake] : std::as_const(server).secret(kStakes).members()) _unfinished.emplace_back(key);
}

// `maxTimes` keeps the day's full number while pay() lowers `times`; the difference tells which
// reward is next. The old marks in `rewards` must go along with it, because the rows start at 1
// again.
void DateBattles::newDay(PlayerData& player) {
  ConfigReader& config = player.world().config();
  const std::int64_t most = config.constant("DateBattle_Times").integer();
  player.set("player.dateBattle.times", most);
  player.set("player.dateBattle.maxTimes", most);
  player.set("player.dateBattle.cost", config.constant("DateBattle_Cost"));
  player.set("player.dateBattle.rewards", Value::map());
}

int DateBattles::invite(PlayerData& player, const Value& text) {
  if (!isOpen(player)) return codes::kLocked;
  const auto words = wordsForOthers(_server, text, player.world().config().constant("DateBattle_WordLimit").integer());
  if (!words) return kTooLong;
  // An invitation needs a duel left but doesn't use it up. pay() lowers `times` once a duel has
  // been fought.
  if (player.at("player.dateBattle.times").integer() <= 0) return codes::kNoTimesLeft;
  // One invitation at a time. endInvitation() sets the id back to 0, so each way an invitation can
  // end must pass through there, or the caller could never send another.
  if (player.at("player.dateBattle.messageId").integer() != 0) return kDateWaits;
  auto& hall = _server.get<ChatHall>();
  if (const int code = hall.refusePost(player)) return code;
  const Value cost = player.at("player.dateBattle.cost");
  // Spending is the last step that can refuse. After it the message is certain to be posted, so no
  // cost has to be given back here.
  if (const int code = spend(player, {readFields<Amount>(cost)})) return code;
  const std::int64_t id = hall.post(kInvitationRoom, Value::map({{"type", static_cast<int>(MessageType::kDateBattle)},
                                                                 {"sender", player.roleId()},
                                                                 {"content", *words},
                                                                 {"battleStatus", DateBattleStatus::kWaits},
                                                                 {"params", Value::map()}}));
  const std::int64_t now = _server.world().serverMillis();
  // The entry has its own copy of the cost. If newDay() sets another one while the invitation
  // waits, the caller still gets back what was paid.
  _server.secret(kWaiting).set(std::to_string(id),
                               Value::map({{"caller", player.roleId()}, {"since", now}, {"cost", cost}}));
  player.set("player.dateBattle.messageId", id);
  player.set("player.dateBattle.sendTime", now / 1000);
  return 0;
}

void DateBattles::endInvitation(std::int64_t id) {
  // The entry names the caller, so this is read before the entry is erased.
  const std::string caller = std::as_const(_server).secret(kWaiting)[std::to_string(id)]["caller"].text();
  _server.secret(kWaiting).erase(std::to_string(id));
  if (PlayerData* player = _server.player(caller); player && player->at("player.dateBattle.messageId").integer() == id)
    player->set("player.dateBattle.messageId", 0);
  // Only an invitation that still waits is shown as over. Callers that want kFights or kFought to
  // stay must set it before they call endInvitation(). For a live duel this runs a second time,
  // from finish(), and leaves the message as it is.
  changeStatus(id, DateBattleStatus::kWaits, DateBattleStatus::kOver);
}

// The check of `before` keeps a late call from overwriting a newer status.
void DateBattles::changeStatus(std::int64_t id, int before, int status) {
  Value message = _server.get<ChatHall>().find(kInvitationRoom, id);
  if (message["battleStatus"].integer() != before) return;
  message.set("battleStatus", status);
  _server.get<ChatHall>().change(kInvitationRoom, message);
}

int DateBattles::cancel(PlayerData& player, std::int64_t id) {
  // Without an invitation the player's `messageId` is 0, so an id of 0 would match it and has to
  // be refused first.
  if (id == 0 || player.at("player.dateBattle.messageId").integer() != id) return kGone;
  // A copy, because endInvitation() erases the entry and returnCost() needs its cost and time.
  const Value invitation = std::as_const(_server).secret(kWaiting)[std::to_string(id)];
  endInvitation(id);
  returnCost(player, invitation);
  return 0;
}

// Called for caller and guest alike, so accepted duels use up the same `times` as a player's own
// invitations.
void DateBattles::pay(PlayerData& player, bool won) {
  const std::int64_t left = player.at("player.dateBattle.times").integer();
  // A player who has fought all duels of the day gets no reward any more.
  if (left <= 0) return;
  // The duel counts even when the list of rewards below is too short to have one for it.
  player.set("player.dateBattle.times", left - 1);
  // Rows count from 1: with `maxTimes` 5, the first duel has 5 left and gets row 1, and one with 3
  // left gets row 5 - 3 + 1 = 3. Winners and losers take the same row from different lists.
  const std::int64_t row = player.at("player.dateBattle.maxTimes").integer() - left + 1;
  const Value& rewards = player.world().config().constant(won ? "DateBattle_Reward" : "DateBattle_Reward_Lose");
  if (row > static_cast<std::int64_t>(rewards.size())) return;
  give(player, rewards.at(static_cast<std::size_t>(row - 1)).view());
  // 1 marks a reward for a win, 2 one for a defeat.
  player.set("player.dateBattle.rewards." + std::to_string(row), won ? 1 : 2);
}

Value DateBattles::fight(std::int64_t id, std::string_view guest) {
  // Read first, since finish() removes the entry that names the caller.
  const std::string caller = std::as_const(_server).secret(kWaiting)[std::to_string(id)]["caller"].text();
  const Duel duel = fightDuel(_server, caller, guest, "DateBattle_Rules");
  finish(id, {caller, std::string(guest), duel.won}, writeFields(duel));
  // `duel.won` is from the caller's side, but the answer goes to the guest, so it is turned round.
  return Value::map({{"won", !duel.won}, {"records", recordsOf(_server, duel)}});
}

void DateBattles::fightLive(std::int64_t id, const std::string& caller, const std::string& guest) {
  const std::string key = std::to_string(id);
  const Value waiting = std::as_const(_server).secret(kWaiting)[key];
  // The stake is written before endInvitation() erases the waiting entry, so the cost is on record
  // the whole time. The status changes before it too, or the message would be shown as over.
  _server.secret(kStakes).set(key, waiting);
  changeStatus(id, DateBattleStatus::kWaits, DateBattleStatus::kFights);
  endInvitation(id);
  // The callback may run long after this method has returned, so it holds copies of the id and
  // both names.
  _server.get<DuelRooms>().meet(caller, guest, [=, this](const LiveFight* fight, const Value& match) {
    if (!fight) return returnStake(key);
    // From here on the duel counts as played. A stake left behind would be paid back at the next
    // start of the server.
    _server.secret(kStakes).erase(key);
    finish(id, {caller, guest, fight->battle().winners().front() == caller, true}, keepLive(*fight, match));
  });
}

void DateBattles::returnStake(const std::string& key) {
  // Copied and erased before the cost goes back, so that the same stake isn't returned twice.
  const Value stake = std::as_const(_server).secret(kStakes)[key];
  _server.secret(kStakes).erase(key);
  changeStatus(Value(key).integer(), DateBattleStatus::kFights, DateBattleStatus::kOver);
  PlayerData* caller = _server.player(stake["caller"].text());
  if (caller) returnCost(*caller, stake);
}

void DateBattles::finish(std::int64_t id, const Result& result, Value record) {
  const auto& [caller, guest, won, live] = result;
  _fights.keep(id, std::move(record));
  const auto nameOf = [&](std::string_view who) { return _server.get<Neighbours>().resident(who).name; };
  auto& hall = _server.get<ChatHall>();
  Value message = hall.find(kInvitationRoom, id);
  // The room may have dropped the message by now. Then only the news in the chat is left out; the
  // replay is kept and both players are still paid.
  if (message.isMap()) {
    message.set("battleStatus", DateBattleStatus::kFought);
    message.set("params", Value::map({{"reportId", id},
                                      {"guest", guest},
                                      {"names", Value::list({nameOf(caller), nameOf(guest)})},
                                      {"live", live},
                                      {"won", won}}));
    hall.change(kInvitationRoom, message);
  }
  // Must follow the change to kFought, since it would set a message that still waits to kOver.
  endInvitation(id);
  // The same result seen from both sides. Neighbours are skipped, as they have no rewards to get.
  for (const auto& [rid, other, hasWon] : {std::tuple(caller, guest, won), std::tuple(guest, caller, !won)}) {
    PlayerData* player = Neighbours::isNeighbour(rid) ? nullptr : _server.player(rid);
    if (!player) continue;
    pay(*player, hasWon);
    // DuelRooms counts live duels.
    if (!live) _server.get<Friends>().countDuel(*player, other);
  }
}

Value DateBattles::accept(PlayerData& player, std::int64_t id) {
  const Value waiting = std::as_const(_server).secret(kWaiting)[std::to_string(id)];
  PlayerData* caller = waiting.isMap() ? _server.player(waiting["caller"].text()) : nullptr;
  // Null covers an invitation that is gone as well as a caller who tries to accept his own.
  if (!caller || caller == &player || !isOpen(player)) return {};
  if (_server.get<Friends>().ignores(*caller, player.roleId())) return {};
  const auto& town = _server.get<Neighbours>();
  const double most = player.world().config().constant("DateBattle_MateRule")["BattleValueRange"].at(1).number();
  // The limit only works upwards: with a factor of 1.2 and a caller of 1000, a guest of 1201 is
  // refused, while a weaker one may always try.
  if (town.combat(player.roleId()) > most * town.combat(caller->roleId())) return static_cast<int>(kNoFairDuel);
  const auto& rooms = _server.get<DuelRooms>();
  // A live duel needs the caller online and both free. Otherwise the teams fight alone at once, so
  // a guest needn't wait for anybody.
  if (!caller->online() || rooms.isBusy(caller->roleId()) || rooms.isBusy(player.roleId()))
    return fight(id, player.roleId());
  fightLive(id, caller->roleId(), player.roleId());
  return Value::map({{"live", true}});
}

Value DateBattles::report(PlayerData&, std::int64_t id) const {
  const Value& fight = _fights.find(id);
  if (fight.isNull()) return {};
  // Both kinds of record are stored in the same place. A `match` marks one that fightLive() kept;
  // the others are a Duel that fight() wrote field by field.
  const Value records =
      fight.has("match") ? recordsOfLive(_server.world(), fight) : recordsOf(_server, readFields<Duel>(fight));
  return records.isNull() ? Value() : Value::map({{"records", records}});
}

// The id spreads the moment when a neighbour may come over 12 to 19 seconds: id 16 gives 12'000
// ms, id 23 gives 12'000 + 7 * 1000 = 19'000 ms.
void DateBattles::checkInvitation(std::int64_t id, const Value& invitation) {
  const std::int64_t waited = _server.world().serverMillis() - invitation["since"].integer();
  const std::int64_t most = _server.world().config().constant("DateBattle_WaitTime").integer() * 1000;
  PlayerData* caller = _server.player(invitation["caller"].text());
  // An invitation that is later than now was sent while the clock was wrong.
  if (!caller || waited >= most || waited < 0) {
    endInvitation(id);
    if (caller) returnCost(*caller, invitation);
  } else if (caller->online() && waited >= kTimeForPlayers + id % 8 * 1000) {
    // While the caller is offline no neighbour accepts, since the connection may soon be back.
    constexpr int kNearest = 8;
    const auto isWelcome = [&](const std::string& rid) { return !_server.get<Friends>().ignores(*caller, rid); };
    const std::vector<std::string> guests =
        _server.get<Neighbours>().findOthers(*caller, "DateBattle", kNearest, Neighbours::Among::Neighbours, isWelcome);
    // If nobody suits, the invitation stays as it is and the next poll tries again, until the
    // waiting time is over.
    if (!guests.empty()) fight(id, oneOf(_server.world().random(), guests));
  }
}

void DateBattles::poll() {
  if (!_interval.due(_server.world().serverMillis())) return;
  // A key leaves the list when attempt() returns true; any other is tried again at the next poll.
  std::erase_if(_unfinished, [this](const std::string& key) { return _server.attempt([&] { returnStake(key); }); });
  // A copy, because checkInvitation() removes invitations.
  const Value waiting = std::as_const(_server).secret(kWaiting);
  for (const auto& [key, invitation] : waiting.members())
    _server.attempt([&, id = Value(key).integer()] { checkInvitation(id, invitation); });
}

}  // namespace qel
