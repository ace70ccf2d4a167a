#include "server/features/chat/ChatHall.h"

#include <algorithm>
#include <utility>

#include "common/Tree.h"
#include "common/Utf8.h"
#include "config/ConfigReader.h"
#include "legs/GameConfigs.h"
#include "legs/StringChecker.h"
#include "protocol/chat.h"
#include "protocol/develop.h"
#include "server/core/Goods.h"
#include "server/core/Mail.h"
#include "server/core/Server.h"
#include "server/features/friends/Friends.h"
#include "server/neighbours/Neighbours.h"

namespace qel {

using namespace protocol::chat;

namespace {

/// The player's secret {with: {rid: [private messages]}, read: {roomType: {roomId: id of the last one read}}}.
constexpr const char* kPlayerSecret = "chat";
// How many messages a room keeps, how many a private conversation keeps, and how many conversations with strangers a
// player keeps.
constexpr std::size_t kMostMessages = 60, kMostPrivate = 40, kMostStrangers = 30;
// For how many rooms the last message that a player has read is kept: enough for all friends and kMostStrangers.
constexpr std::size_t kMostRead = 100;
// In ms: the shortest pause between two messages of a player, and the time in which kMostPostsAMinute are allowed.
constexpr std::int64_t kPauseBetweenPosts = 700, kPaceTime = 60'000;
// In ms: the pause between two pushes to players with the chat open, and to those without.
constexpr std::int64_t kPauseWhileOpen = 250, kPauseWhileClosed = 1000;
// In ms: the pause after a push to at least kCrowd players without the chat open.
constexpr std::int64_t kPauseForACrowd = 3000;
constexpr std::size_t kCrowd = 1000;
// The most messages in a push to players without the chat open. The others are left out.
constexpr std::size_t kMostWhileClosed = 5;
constexpr std::size_t kMostPostsAMinute = 12;
// In ms: a message that is older is the first to go from a full room.
constexpr std::int64_t kBusyTime = 3'600'000;

/// The server's secret that holds the messages of a room.
std::string key(const ChatHall::Room& room) { return "chat." + std::to_string(room.type) + "." + room.id; }
/// Whether a secret holds a room: after "chat." it has the room's type, a number. The chat's other secrets have a word.
bool isRoom(std::string_view secret) { return secret.starts_with("chat.") && secret.find_first_of("0123456789") == 5; }

const char* channelOf(int roomType) {
  switch (roomType) {
    case ChatRoomType::kUnion:
      return ChannelId::kUnion;
    case ChatRoomType::kTeam:
      return ChannelId::kTeam;
    case ChatRoomType::kTeamBattle:
      return ChannelId::kTeamBattle;
    case ChatRoomType::kDateBattle:
      return ChannelId::kDateBattle;
    case ChatRoomType::kCamp:
      return ChannelId::kCamp;
    case ChatRoomType::kSystem:
      return ChannelId::kSystem;
    default:
      return ChannelId::kWorld;
  }
}

/// Whether a message is a red pocket with shares left.
bool canBeOpened(const Value& message) {
  const Value& params = message["params"];
  return message["type"].integer() == static_cast<int>(MessageType::kRedPocket) && !params["closed"].present() &&
         params["opened"].size() < static_cast<std::size_t>(params["total"].integer());
}

/// Adds a message, and drops the oldest of more than `most`. Red pockets with shares left are counted separately, so
/// they stay longer.
void keep(Value& messages, Value message, std::size_t most) {
  messages.push(std::move(message));
  std::size_t talk = 0, open = 0;
  for (std::size_t i = messages.size(); i-- > 0;)
    if (++(canBeOpened(messages.at(i)) ? open : talk) > most) messages.eraseAt(i);
}

/// Removes a message from a full room: the first that is older than kBusyTime, or that comes from the player who has
/// written most. So a few players can't push out what all others write.
void dropFromFullRoom(Value& messages, std::int64_t now) {
  std::map<std::string, int> linesOf;
  int most = 0, talk = 0;
  for (const Value& message : std::as_const(messages).items())
    if (!canBeOpened(message)) ++talk, most = std::max(most, ++linesOf[message["sender"].text()]);
  if (talk < static_cast<int>(kMostMessages)) return;
  for (std::size_t i = 0; i < messages.size(); ++i) {
    const Value& message = std::as_const(messages).at(i);
    if (canBeOpened(message)) continue;
    if (now - message["time"].integer() > kBusyTime || linesOf[message["sender"].text()] == most)
      return messages.eraseAt(i);
  }
}

}  // namespace

ChatHall::ChatHall(Server& server) : _server(server) {
  server.canBeginAnew(isRoom);
  const auto everybody = [](const PlayerData&) { return std::string("all"); };
  open(ChatRoomType::kWorld, everybody);
  open(ChatRoomType::kSystem, everybody);
  open(ChatRoomType::kDateBattle, everybody);
  server.onLogin([this](PlayerData& player) { setOpen(player, false); });
  open(ChatRoomType::kCamp, [](const PlayerData& player) { return player.at("player.groupId").text(); });
}

void ChatHall::open(int roomType, std::function<std::string(const PlayerData&)> roomOf) {
  _roomOf[roomType] = std::move(roomOf);
}

std::string ChatHall::roomOf(int roomType, const PlayerData& player) const {
  const auto found = _roomOf.find(roomType);
  return found == _roomOf.end() ? std::string() : found->second(player);
}

void ChatHall::close(int roomType, const std::function<bool(std::string_view)>& isDisbanded) {
  const std::string rooms = key({roomType, ""});
  for (const std::string& room : _server.secretKeys(rooms))
    if (isDisbanded(std::string_view(room).substr(rooms.size()))) _server.secret(room) = {};
}

Value ChatHall::sender(std::string_view roleId) const {
  Value card = _server.get<Friends>().card(roleId);
  if (card.isNull()) return card;
  card.set("id", roleId);
  card.set("offlineTime", card["lastOfflineTime"]);
  return card;
}

Value ChatHall::record(int roomType, const std::string& roomId, Value message) const {
  Value channels = Value::list();
  if (roomType == ChatRoomType::kPrivate) {
    channels.push(std::string(ChannelType::kPrivate) + "-" + roomId);
  } else {
    channels.push(channelOf(roomType));
    if (roomType == ChatRoomType::kWorld || roomType == ChatRoomType::kUnion || roomType == ChatRoomType::kSystem)
      channels.push(ChannelId::kFlow);
  }
  message.set("channelIds", channels);
  return message;
}

std::int64_t ChatHall::nextNumber() {
  Value& last = _server.secret("chat.last");
  last = last.integer() + 1;
  return last.integer();
}

std::int64_t ChatHall::stamp(Value& message) {
  const std::int64_t id = nextNumber();
  message.set("id", id);
  message.set("time", _server.world().serverMillis());
  return id;
}

Value ChatHall::pushEntry(const Room& room, const Value& message) const {
  return Value::map({{"roomType", room.type},
                     {"roomId", room.id},
                     {"message", record(room.type, room.id, message)},
                     {"sender", sender(message["sender"].view())}});
}

void ChatHall::setOpen(const PlayerData& player, bool isOpen) {
  if (isOpen)
    _open.insert(player.roleId());
  else
    _open.erase(player.roleId());
}

void ChatHall::poll() {
  const std::int64_t now = _server.world().serverMillis();
  const auto waits = [now](const Unsent& unsent) {
    return now < unsent.notBefore && unsent.notBefore - now <= kPauseForACrowd;
  };
  std::erase_if(_unsent, [&](const auto& target) { return target.second.messages.empty() && !waits(target.second); });
  for (auto& [target, unsent] : _unsent) {
    if (unsent.messages.empty() || waits(unsent)) continue;
    const std::size_t heard = sendLines(unsent.room, std::exchange(unsent.messages, {}), target.second);
    unsent.notBefore = now + (target.second ? kPauseWhileOpen : heard < kCrowd ? kPauseWhileClosed : kPauseForACrowd);
  }
}

std::size_t ChatHall::sendLines(const Room& room, const std::set<std::int64_t>& messages, bool toOpenChats) {
  // The messages are read only now, so those of requests that were refused since are not among them.
  std::vector<const Value*> lines;
  for (const Value& message : std::as_const(_server).secret(key(room)).items())
    if (messages.contains(message["id"].integer())) lines.push_back(&message);
  const std::size_t all = lines.size();
  if (!toOpenChats && all > kMostWhileClosed) {
    // Of what players have typed only the last message is sent. Red pockets, duels and the like are all sent.
    const auto isTalk = [](const Value* message) {
      return (*message)["type"] == Value(static_cast<int>(MessageType::kPlayer));
    };
    const auto last = std::find_if(lines.rbegin(), lines.rend(), isTalk);
    const Value* talk = last == lines.rend() ? nullptr : *last;
    std::erase_if(lines, [&](const Value* message) { return isTalk(message) && message != talk; });
    if (lines.size() > kMostWhileClosed) lines.erase(lines.begin(), lines.end() - kMostWhileClosed);
  }
  if (lines.empty()) return 0;

  const auto& friends = _server.get<Friends>();
  const auto push = [&](const std::vector<const Value*>& heard) {
    Value said = Value::list();
    for (const Value* message : heard) said.push(pushEntry(room, *message));
    return NewMessages{said, lines.size() < all};
  };
  std::vector<PlayerData*> whom;
  for (PlayerData* player : _server.online()) {
    if (_open.contains(player->roleId()) != toOpenChats || roomOf(room.type, *player) != room.id) continue;
    std::vector<const Value*> heard = lines;
    std::erase_if(heard, [&](const Value* message) { return friends.ignores(*player, (*message)["sender"].view()); });
    if (heard.size() == lines.size())
      whom.push_back(player);
    else if (!heard.empty())
      _server.tell({player}, kPushMessage, push(heard));
  }
  if (!whom.empty()) _server.tell(whom, kPushMessage, push(lines));
  return whom.size();
}

void ChatHall::announce(const Room& room, std::int64_t id) {
  for (const bool isOpen : {false, true}) {
    Unsent& unsent = _unsent[{key(room), isOpen}];
    unsent.room = room;
    unsent.messages.insert(id);
  }
}

std::int64_t ChatHall::post(const Room& room, Value message) {
  const std::int64_t id = stamp(message);
  announce(room, id);
  Value& messages = _server.secret(key(room));
  dropFromFullRoom(messages, message["time"].integer());
  keep(messages, std::move(message), kMostMessages);
  return id;
}

std::int64_t ChatHall::postNews(int roomType, std::string_view roomId, std::string_view textKey, Value params,
                                std::string_view sender) {
  Value message = Value::map({{"type", static_cast<int>(MessageType::kSystem)},
                              {"params", Value::map({{"key", textKey}, {"params", std::move(params)}})}});
  if (!sender.empty()) message.set("sender", sender);
  return post({roomType, std::string(roomId)}, std::move(message));
}

/// Forgets the oldest conversations with strangers. Those with friends stay, however many others write.
void ChatHall::forgetStrangers(const PlayerData& player, Value& partners) const {
  const auto& friends = _server.get<Friends>();
  std::vector<std::string> strangers;
  for (const auto& [partner, said] : partners.members())
    if (!friends.areFriends(player, partner)) strangers.emplace_back(partner);
  for (std::size_t i = 0; i + kMostStrangers < strangers.size(); ++i) partners.erase(strangers[i]);
}

std::int64_t ChatHall::postPrivate(PlayerData& from, PlayerData& to, Value message) {
  const std::int64_t id = stamp(message);
  for (const auto& [one, other] : {std::pair(&from, &to), std::pair(&to, &from)}) {
    Value& partners = one->secret(kPlayerSecret).edit("with");
    Value said = partners[other->roleId()];
    keep(said, message, kMostPrivate);
    // The latest conversation stands last, because the first ones are forgotten first.
    partners.erase(other->roleId());
    partners.set(other->roleId(), std::move(said));
    forgetStrangers(*one, partners);
    one->push(kPushMessage, {Value::list({pushEntry({ChatRoomType::kPrivate, other->roleId()}, message)}), {}});
  }
  return id;
}

bool ChatHall::isClosed() const { return _server.world().get<GameConfigs>().has("closeChat"); }

int ChatHall::refusePost(PlayerData& player, std::string_view words, std::string_view place) {
  if (const int code = refuseLocked(player, "Chat_System")) return code;
  if (isClosed()) return kChatClosed;
  const std::int64_t now = _server.world().serverMillis();
  const auto isOver = [now](std::int64_t time) { return time <= now - kPaceTime || time > now; };
  std::erase_if(_paces, [&](const auto& pace) { return isOver(pace.second.times.back()); });
  Pace& pace = _paces[player.roleId()];
  while (!pace.times.empty() && isOver(pace.times.front())) pace.times.pop_front();
  if (!pace.times.empty() && now - pace.times.back() < kPauseBetweenPosts) return kTooFast;
  if (pace.times.size() >= kMostPostsAMinute) return kTooFast;
  const std::string said = words.empty() ? std::string() : std::string(place) + " " + std::string(words);
  if (!said.empty() && said == pace.last) return kSaidBefore;
  pace.times.push_back(now);
  pace.last = said;
  return 0;
}

int ChatHall::say(PlayerData& player, int roomType, const std::string& roomId, std::string_view typed) {
  const auto longest = static_cast<std::size_t>(player.world().config().constant("Chat_Max_Words").integer());
  if (typed.size() > 8 * longest) return kTooLong;
  const std::string line = cleanText(typed);
  if (line.empty()) return GS_BAD_REQUEST;
  if (utf8Length(line) > longest) return kTooLong;
  const auto& friends = _server.get<Friends>();
  PlayerData* other = nullptr;
  const Room room{roomType, roomOf(roomType, player)};
  if (roomType == ChatRoomType::kPrivate) {
    if (Neighbours::isNeighbour(roomId)) {
      if (const int code = refusePost(player, line, roomId)) return code;
      // This mail tells the player that neighbours can't read messages.
      sendMail(player, "Mail_Paper", Value::map({{"name", _server.get<Neighbours>().resident(roomId).name}}));
      return 0;
    }
    other = _server.player(roomId);
    if (!other || other == &player) return GS_BAD_REQUEST;
    if (friends.doesEitherIgnore(player, roomId)) return kIsIgnored;
  } else if (room.id.empty() || roomType == ChatRoomType::kSystem) {
    return kNotYourRoom;
  }
  if (const int code = refusePost(player, line, other ? roomId : std::to_string(roomType))) return code;
  Value message = Value::map({{"type", static_cast<int>(MessageType::kPlayer)},
                              {"sender", player.roleId()},
                              {"content", _server.world().get<StringChecker>().checkString(line).text}});
  if (other) {
    postPrivate(player, *other, std::move(message));
    return 0;
  }
  post(room, std::move(message));
  for (const auto& heard : _heard) heard(player, room, line);
  return 0;
}

const Value& ChatHall::find(const Room& room, std::int64_t id) const {
  static const Value kNothing;
  for (const Value& message : std::as_const(_server).secret(key(room)).items())
    if (message["id"].integer() == id) return message;
  return kNothing;
}

const Value& ChatHall::find(const PlayerData& player, std::int64_t id, Room* found) const {
  static const Value kNothing;
  for (const auto& [type, roomOf] : _roomOf) {
    const Room room{type, roomOf(player)};
    const Value& message = room.id.empty() ? kNothing : find(room, id);
    if (message.isNull()) continue;
    if (found) *found = room;
    return message;
  }
  return kNothing;
}

bool ChatHall::couldRead(const PlayerData& player, std::string_view writer, std::string_view words) const {
  const auto contains = [&](const Value& messages) {
    return std::ranges::any_of(messages.items(), [&](const Value& message) {
      return message["sender"].view() == writer && message["content"].view() == words;
    });
  };
  if (contains(player.secret(kPlayerSecret)["with"][writer])) return true;
  return std::ranges::any_of(_roomOf, [&](const auto& kind) {
    const Room room{kind.first, kind.second(player)};
    return !room.id.empty() && contains(std::as_const(_server).secret(key(room)));
  });
}

void ChatHall::change(const Room& room, Value message) {
  // Players who were away learn of the change by this number, see history().
  message.set("changed", nextNumber());
  Value changed = Value::list();
  for (const Value& old : std::as_const(_server).secret(key(room)).items())
    changed.push(old["id"].integer() == message["id"].integer() ? message : old);
  _server.secret(key(room)) = std::move(changed);
  announce(room, message["id"].integer());
}

History ChatHall::history(const PlayerData& player, std::int64_t since) const {
  const auto& friends = _server.get<Friends>();
  Value rooms = Value::map(), members = Value::map();
  const auto add = [&](int type, const std::string& id, const Value& said) {
    Value messages = Value::list();
    for (const Value& message : said.items()) {
      const std::string from = message["sender"].text();
      const std::int64_t latest = std::max(message["id"].integer(), message["changed"].integer());
      if (latest <= since || friends.ignores(player, from)) continue;
      messages.push(record(type, id, message));
      if (!from.empty() && !members.contains(from)) members.set(from, sender(from));
    }
    if (messages.empty()) return;
    rooms.edit(std::to_string(type)).set(id, Value::map({{"messages", messages}}));
  };
  for (const auto& [partner, said] : player.secret(kPlayerSecret)["with"].members()) {
    // The player's own messages alone would bring an ignored player back into the list of private talks.
    if (friends.ignores(player, partner)) continue;
    add(ChatRoomType::kPrivate, std::string(partner), said);
    if (!members.contains(partner)) members.set(partner, sender(partner));
  }
  for (const auto& [type, roomOf] : _roomOf)
    if (const Room room{type, roomOf(player)}; !room.id.empty())
      add(type, room.id, std::as_const(_server).secret(key(room)));
  Value opened = Value::list();
  for (const auto& [id, one] : player.secret("chat.opened").members()) opened.push(Value(id).integer());
  const Value& read = player.secret(kPlayerSecret)["read"];
  return {members, rooms, read.isNull() ? Value::map() : read,
          isClosed() ? Value::map({{std::to_string(ChatRoomType::kAll), true}}) : Value::map(), opened};
}

int ChatHall::markRead(PlayerData& player, int roomType, const std::string& roomId, std::int64_t id) {
  const bool isPrivate = roomType == ChatRoomType::kPrivate;
  if (!isPrivate && (roomOf(roomType, player).empty() || !roomId.empty())) return kNotYourRoom;
  if (isPrivate && (roomId.empty() || roomId.size() > 40)) return GS_BAD_REQUEST;
  Value& rooms = player.secret(kPlayerSecret).edit("read").edit(std::to_string(roomType));
  // The room that was read last stands last, because keepLast() drops the first ones.
  rooms.erase(roomId);
  rooms.set(roomId, id);
  tree::keepLast(rooms, kMostRead);
  return 0;
}

}  // namespace qel
