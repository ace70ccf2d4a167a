/*
 * Keeps a red pocket in two places: the chat message shows the shares and who has opened them, and
 * an entry in the server's secret holds the gold that is left and the closing time. post() writes
 * both, and takeShare() changes both together, for players and neighbours alike. Players come in
 * through send() and open(). poll() goes through the entries, where checkPocket() lets a neighbour
 * take a share or calls close(), which drops the entry, marks the message and mails the remaining
 * gold to a real sender.
 */
#include "server/features/chat/RedPockets.h"

#include <algorithm>
#include <cstdlib>
#include <utility>
#include <vector>

#include "common/OneOf.h"
#include "common/Tree.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "protocol/chat.h"
#include "protocol/develop.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "server/core/Goods.h"
#include "server/core/Mail.h"
#include "server/core/Server.h"
#include "server/features/club/Clubs.h"
#include "server/neighbours/Neighbours.h"
#include "server/neighbours/SmallTalk.h"

namespace qel {

using namespace protocol::chat;

namespace {

// The server's secret with the red pockets that can be opened: {messageId: {sender, type and id of the room, gold: what
// is left, closes (ms)}}
constexpr const char* kOpenPockets = "chat.pockets";
// The player's secret with the red pockets that the player has opened: {messageId: 1}
constexpr const char* kOpenedPockets = "chat.opened";
// How many of the red pockets that a player has opened are remembered, so that he can't open one again.
constexpr std::size_t kMostRemembered = 100;
// In ms: how long only real players open a red pocket, and when it closes.
constexpr std::int64_t kTimeBeforeNeighbours = 60'000, kLifetime = 24 * 60 * 60'000;
constexpr const char* kNeighboursPocket = "IM_RedPocketWorld";

}  // namespace

std::int64_t RedPockets::post(const ChatHall::Room& room, std::string_view sender, std::string_view itemId, int shares,
                              std::int64_t gold) {
  auto& hall = _server.get<ChatHall>();
  const Value card = hall.sender(sender);
  // The message is posted first, because its id becomes the key of the entry below. The gold is
  // written to the entry and not to the message.
  const std::int64_t id = hall.post(
      room, Value::map({{"type", static_cast<int>(MessageType::kRedPocket)},
                        {"sender", sender},
                        {"params", Value::map({{"itemId", itemId},
                                               {"total", shares},
                                               {"opened", Value::list()},
                                               {"bestIndex", 0},
                                               {"senderInfo", Value::map({{"nickname", card["nickname"]},
                                                                          {"headImg", card["headImg"]},
                                                                          {"headFrame", card["headFrame"]},
                                                                          {"clubName", card["clubName"]}})}})}}));
  _server.secret(kOpenPockets)
      .set(std::to_string(id), Value::map({{"sender", sender},
                                           {"type", room.type},
                                           {"room", room.id},
                                           {"gold", gold},
                                           {"closes", _server.world().serverMillis() + kLifetime}}));
  return id;
}

// The item is spent after the last check, so that a refused red pocket costs nothing, and before
// post(), so that none appears unpaid. The gold comes from the item's config row, not from the
// player's own gold.
int RedPockets::send(PlayerData& player, std::string_view itemId) {
  const Value& pocket = player.world().config().row<"Item">(itemId)["RedPocketConfig"];
  if (!pocket.isMap()) return protocol::develop::kBadRequest;
  if (const int code = refuseLocked(player, "Unlock_PayRedPocket")) return code;
  const int type = pocket["targetChannel"].view() == "CLUB" ? ChatRoomType::kUnion : ChatRoomType::kWorld;
  auto& hall = _server.get<ChatHall>();
  const ChatHall::Room room{type, hall.roomOf(type, player)};
  // Without a room for this channel, the player is turned away while he still has the item.
  if (room.id.empty()) return kNotYourRoom;
  if (const int code = hall.refusePost(player)) return code;
  if (const int code = spend(player, {{std::string(itemId), 1}})) return code;
  post(room, player.roleId(), itemId, pocket["shares"].asInt(1), pocket["gold"].integer());
  return 0;
}

// The message and the entry must agree: the number of opened shares comes from the message, the
// gold from the entry. Both are therefore written before the method returns.
Value RedPockets::takeShare(const ChatHall::Room& room, std::int64_t id, std::string_view roleId) {
  auto& hall = _server.get<ChatHall>();
  Value message = hall.find(room, id);
  Value params = message["params"], opened = params["opened"];
  const auto left = params["total"].integer() - static_cast<std::int64_t>(opened.size());
  const std::string key = std::to_string(id);
  const Value pocket = std::as_const(_server).secret(kOpenPockets)[key];
  // The entry is missing once a red pocket was emptied or closed, so nothing can be taken from it
  // after that, even if the message still shows free shares.
  if (left <= 0 || !pocket.isMap()) return {};
  for (const Value& one : opened.items())
    if (one["rid"].view() == roleId) return {};

  // A player finds up to twice the average share, and the last one gets the rest.
  const std::int64_t gold = pocket["gold"].integer();
  const std::int64_t most = std::max<std::int64_t>(2 * gold / left, 1);
  // The upper bound leaves 1 gold for each share after this one. With 3 gold and 3 shares, `most`
  // is 2 but the bound is 3 - 2 = 1, so everybody finds 1. While the gold is at least the number
  // of shares, this stays true after each draw.
  const std::int64_t found =
      left == 1 ? gold
                : std::min(std::max<std::int64_t>(_server.world().random().random(1, static_cast<int>(most)), 1),
                           gold - (left - 1));
  const Value rewards = Value::list({rewardEntry(CurrencyIdKind::kGold, found)});
  opened.push(Value::map({{"rid", roleId},
                          {"nickname", _server.get<Neighbours>().resident(roleId).name},
                          {"rewards", rewards},
                          {"time", _server.world().serverMillis()}}));
  // The index counts from 1, as 0 in post() stands for a red pocket that nobody has opened. Only a
  // larger amount replaces the best, so the earlier of two equal finds stays: 30, 50, 50 gives 2.
  std::int64_t best = 0, bestIndex = 0, index = 0;
  for (const Value& one : opened.items()) {
    ++index;
    if (const std::int64_t amount = one["rewards"].at(0)["amount"].integer(); amount > best) {
      best = amount;
      bestIndex = index;
    }
  }
  params.set("opened", opened);
  params.set("bestIndex", bestIndex);
  message.set("params", params);
  hall.change(room, message);
  // The entry goes with the last share, so that poll() doesn't come back to an empty red pocket
  // and no mail is sent for it. Otherwise it keeps the rest: 100 gold less a find of 30 leaves 70
  // for the next draw.
  if (left == 1)
    _server.secret(kOpenPockets).erase(key);
  else
    _server.secret(kOpenPockets).edit(key).set("gold", gold - found);
  return rewards;
}

Value RedPockets::open(PlayerData& player, std::int64_t id) {
  auto& hall = _server.get<ChatHall>();
  ChatHall::Room room;
  // This search also fills in `room`, which takeShare() and the answer below need. A message of
  // another type ends the request with a null answer.
  if (hall.find(player, id, &room)["type"].integer() != static_cast<int>(MessageType::kRedPocket)) return {};
  Value& had = player.secret(kOpenedPockets);
  Value rewards;
  // The player's own list is asked before the message. Rewards stay null if he is in the list or
  // takeShare() refuses, and then he still gets the message, but no gold.
  if (!had.contains(std::to_string(id))) rewards = takeShare(room, id, player.roleId());
  if (!rewards.isNull()) {
    // Only a successful opening is noted, so refused attempts don't push older red pockets out of
    // the remembered ones.
    had.set(std::to_string(id), 1);
    tree::keepLast(had, kMostRemembered);
    ::qel::give(player, rewards);
  }
  // The message is looked up again, because takeShare() has replaced it with one that includes the
  // new share.
  return Value::map({{"message", hall.find(room, id)}});
}

void RedPockets::postLine(const ChatHall::Room& room, std::string_view neighbour, const std::string& key) {
  _server.get<ChatHall>().post(room, Value::map({{"type", static_cast<int>(MessageType::kPlayer)},
                                                 {"sender", neighbour},
                                                 {"content", _server.world().strings().get(key)}}));
}

// Unlike send(), this spends no item and checks nothing: the gold comes from the config alone. The
// neighbour's line is posted after the red pocket, so it follows it in the chat.
void RedPockets::sendAsNeighbour(std::string_view neighbour) {
  const Value& pocket = _server.world().config().row<"Item">(kNeighboursPocket)["RedPocketConfig"];
  const ChatHall::Room world{ChatRoomType::kWorld, "all"};
  post(world, neighbour, kNeighboursPocket, pocket["shares"].asInt(1), pocket["gold"].integer());
  postLine(world, neighbour, _server.get<SmallTalk>().wording("Envelope", neighbour, Value::map()));
}

void RedPockets::close(std::int64_t id) {
  const std::string key = std::to_string(id);
  // A copy, because the entry is erased next while its room, sender and gold are still needed.
  // With the entry gone first, a later poll() can't return the same gold again.
  const Value pocket = std::as_const(_server).secret(kOpenPockets)[key];
  _server.secret(kOpenPockets).erase(key);
  auto& hall = _server.get<ChatHall>();
  const ChatHall::Room room{pocket["type"].asInt(), pocket["room"].text()};
  // The hall may no longer have the message. Then there is nothing to mark, but the gold still
  // goes back.
  if (Value message = hall.find(room, id); message.isMap()) {
    message.edit("params").set("closed", true);
    hall.change(room, message);
  }
  const std::string owner = pocket["sender"].text();
  // The entry holds what is left, not what was sent: if 30 and 20 of 100 gold were found, the mail
  // brings 50. Nothing is mailed to a neighbour, whose red pocket cost him no item.
  if (!Neighbours::isNeighbour(owner))
    sendMail(_server, owner, "Mail_RedPocket", Value::map({{"num", pocket["gold"]}}),
             Value::list({rewardEntry(CurrencyIdKind::kGold, pocket["gold"].integer())}));
}

std::string RedPockets::drawNeighbour(const ChatHall::Room& room) const {
  GeneralRandom& random = _server.world().random();
  if (room.type != ChatRoomType::kUnion) return _server.get<Neighbours>().roleId(random.random(Neighbours::kPerTown));
  std::vector<std::string> clubmates;
  if (const Club* club = _server.get<Clubs>().asKept(room.id))
    for (const auto& [rid, member] : club->members)
      if (Neighbours::isNeighbour(rid)) clubmates.push_back(rid);
  // Empty when the club isn't found or has no neighbour among its members; checkPocket() then
  // leaves the red pocket as it is until the next round.
  return clubmates.empty() ? std::string() : oneOf(random, clubmates);
}

std::int64_t RedPockets::countPeople(const ChatHall::Room& room) const {
  if (room.type != ChatRoomType::kUnion) return std::ssize(_server.online());
  // Members who stay away aren't counted, so that no shares are held back for them.
  const auto comes = [this](const std::string& rid) { return !_server.get<Neighbours>().staysAway(rid); };
  return std::ranges::count_if(_server.get<Clubs>().people(room.id), comes);
}

// One call gives away at most one share, so neighbours open a red pocket one after another, with a
// round of poll() between them, and not all at once.
void RedPockets::checkPocket(std::int64_t id, const Value& pocket) {
  // Here `opened` is the time when the red pocket was posted. The entry stores just the closing
  // time, so changing kLifetime also moves this time for red pockets that are already in the chat.
  const std::int64_t now = _server.world().serverMillis(), opened = pocket["closes"].integer() - kLifetime;
  // A red pocket is closed after a day, and also when it comes from much later than now, because the clock was wrong.
  if (std::abs(now - opened) >= kLifetime) return close(id);
  const ChatHall::Room room{pocket["type"].asInt(), pocket["room"].text()};
  if (now < opened + kTimeBeforeNeighbours) return;
  // Neighbours leave at least half of the shares, and one for each real player.
  const Value& params = _server.get<ChatHall>().find(room, id)["params"];
  const std::int64_t total = params["total"].integer();
  const auto left = total - static_cast<std::int64_t>(params["opened"].size());
  // With 10 shares and 3 people, the limit is max(5, 3) = 5, and neighbours stop when 5 shares are
  // left. With 7 people they stop at 7.
  if (left <= std::max(total / 2, countPeople(room))) return;
  const std::string guest = drawNeighbour(room);
  // He would thank himself.
  if (guest == pocket["sender"].view()) return;
  // Decided before takeShare(), which replaces the message.
  const bool isFirst = std::ranges::none_of(
      params["opened"].items(), [](const Value& one) { return Neighbours::isNeighbour(one["rid"].view()); });
  // A neighbour who has already had a share may be drawn again. takeShare() then returns null, and
  // this round passes without a find.
  if (guest.empty() || takeShare(room, id, guest).isNull()) return;
  // One neighbour's thanks are enough for a red pocket, however many open it, and in a club there
  // are none.
  if (isFirst && room.type != ChatRoomType::kUnion)
    _server.get<Neighbours>().addNews({.roleId = guest, .occasion = "Thanks"});
}

void RedPockets::poll() {
  if (!_interval.due(_server.world().serverMillis())) return;
  // A copy, because checkPocket() changes the red pockets.
  const Value open = std::as_const(_server).secret(kOpenPockets);
  // The keys are the message ids as text, as post() wrote them, and are turned back into numbers
  // here.
  for (const auto& [key, pocket] : open.members())
    _server.attempt([&, id = Value(key).integer()] { checkPocket(id, pocket); });
}

}  // namespace qel
