/*
 * Keeps one copy of each message by id and hands pointers to it to the channels that show it.
 * Records from the history and live ones both pass through syncMessage(), which updates a known
 * message or stores a new one and then distributes it. Live messages reach filter channels at
 * once, while old ones reach them only when refreshAllChannels() rebuilds the filters, so a batch
 * of old messages must end with that call. Channels are created when a message first needs them.
 */
#include "qel/gameplay/chat/model/Chat.h"

#include <algorithm>

#include "common/Tree.h"
#include "config/ConfigReader.h"
#include "legs/GameConfigs.h"
#include "legs/World.h"
#include "qel/gameplay/develop/model/PlayerSync.h"

namespace qel {

Chat::Chat(World& world) {
  _emojiPackage.synchronize(world.config().getDataTable("Emoji"));
  // No invitation of the player's is waiting yet, so he may begin fights.
  world.get<GameConfigs>().set("forbiddenBattle", false);
  world.get<GameConfigs>().set("forbiddenMiniGame", false);
  // The handlers below capture this reference and the Chat itself, so both must outlive the
  // connections.
  auto& player = world.get<PlayerSync>();
  // Takes all known data each time, because a change contains only one row of rewards, and a new day removes them.
  const auto syncDates = [this, &player](const Value&) { _dateBattle.sync(player.part("dateBattle")); };
  _connections.push_back(player.onChange("dateBattle", syncDates));
  _connections.push_back(player.onDelete("dateBattle", syncDates));
  // Unlike the duels above, the share data is updated from the change alone.
  _connections.push_back(player.onChange("playerShareInfo", [this](const Value& data) { _chatShare.sync(data); }));
}

void Chat::syncActiveMembers(const Value& members) {
  for (const auto& [roleId, sender] : members.members()) _activeMembers.set(roleId, sender);
}

// Senders are taken first, so they are stored even when the answer has no rooms; in that case read
// marks, locks and red pockets stay as they were.
void Chat::syncHistory(const Value& history) {
  syncActiveMembers(history["members"]);
  if (!history.has("rooms")) return;
  // Room types arrive as text keys and are turned into numbers for syncMessage().
  for (const auto& [type, rooms] : history["rooms"].members())
    for (const auto& [id, room] : rooms.members())
      for (const Value& record : room["messages"].items())
        if (const Message* message = syncMessage(record, true, Value(type).asInt()))
          // Known messages are added, too, because their channel may have been emptied since.
          messageToChannel(*message, true);
  // Old messages went into the flow channels as well, so these are emptied again and show only
  // what arrives live from now on.
  for (auto& [id, channel] : _channels)
    if (channel.getType() == ChannelType::kFlow) channel.clear();
  refreshAllChannels();
  syncReadData(history["read"]);
  // Both values are replaced as a whole, but only when the answer has them, so a partial answer
  // doesn't wipe what is known.
  if (history.has("lockState")) _lockState = history["lockState"];
  if (history.has("openRedPackets")) _receivedRedPockets = history["openRedPackets"];
}

const Message* Chat::syncMessage(const Value& record, bool isOld, int roomType) {
  const std::int64_t id = record["id"].integer();
  // A known message keeps its place in the channels and is updated where it lies, so each channel
  // that points to it sees the change.
  if (const auto known = _messageMap.find(id); known != _messageMap.end()) {
    known->second.sync(record, roomType);
    // An invitation that is over isn't new any more.
    if (known->second.getBattleStatus() != DateBattleStatus::kWaits) _dateBattle.setNew(id, false);
    return &known->second;
  }
  // Id and type are checked before the map is touched, because operator[] would leave an empty
  // message behind for a rejected record.
  const std::int64_t type = record["type"].integer();
  if (id == 0 || type < static_cast<int>(MessageType::kSystem) || type > static_cast<int>(MessageType::kHero))
    return nullptr;
  // Channels keep the address of this entry. A std::map never moves its entries, so the pointers
  // hold as long as the message isn't erased from the map.
  Message& message = _messageMap[id];
  // Must come before the distribution, which asks the message for its channel ids and sorts by its
  // id.
  message.sync(record, roomType);
  messageToChannel(message, isOld);
  return &message;
}

void Chat::messageToChannel(const Message& message, bool isOld) {
  for (const std::string& id : message.getChannelIds()) {
    ChatChannel* channel = getChannel(id);
    if (!channel) channel = createChannel(id);
    if (channel) channel->addMessage(message, isOld);
    if (isOld) continue;
    // Each filter channel that exists is offered the message with the id of its source and decides
    // by its own rules. A message with two sources that are on is still inserted once, because
    // insert() skips duplicates.
    for (const auto& [filter, rules] : filterRulesMap())
      if (ChatChannel* listening = getChannel(filter)) listening->addMessage(id, message);
  }
}

ChatChannel* Chat::createChannel(const std::string& id) {
  static constexpr std::string_view kKinds[] = {ChannelType::kBase,     ChannelType::kChat,   ChannelType::kPrivate,
                                                ChannelType::kChatRoom, ChannelType::kFilter, ChannelType::kFlow};
  // An id without "-" is its own kind, since find() then gives npos and substr() takes the whole
  // text.
  const std::string_view kind = std::string_view(id).substr(0, id.find('-'));
  if (std::find(std::begin(kKinds), std::end(kKinds), kind) == std::end(kKinds)) return nullptr;
  // try_emplace() leaves an existing entry alone, so the old channel has to go first. Pointers to
  // it become invalid, and its list of messages is lost.
  _channels.erase(id);
  ChatChannel& channel = _channels.try_emplace(id, id, *this).first->second;
  // Fills a new filter channel with what its sources already hold; for other kinds it has no
  // visible effect.
  channel.refresh();
  if (kind == ChannelType::kPrivate) _privateChannels[id] = &channel;
  return &channel;
}

ChatChannel* Chat::getChannel(std::string_view id) const {
  const auto found = _channels.find(id);
  return found == _channels.end() ? nullptr : &found->second;
}

void Chat::deletePrivateChannelById(std::string_view id) {
  // Only private channels are in the first map, so other ids delete nothing. createChannel()
  // enters private channels in both maps, which is why the result of find() needs no check.
  if (_privateChannels.erase(std::string(id))) _channels.erase(_channels.find(id));
}

// Filters are rebuilt even when not dirty, because a change in a source leaves no mark on them.
void Chat::refreshAllChannels() {
  for (auto& [id, channel] : _channels)
    if (channel.isDirty() || channel.getType() == ChannelType::kFilter) channel.refresh();
}

// The refresh is needed because filters hold their own pointers to the removed messages and would
// go on showing them.
void Chat::emptyChannel(std::string_view id) {
  ChatChannel* channel = getChannel(id);
  if (!channel) return;
  channel->clear();
  refreshAllChannels();
}

void Chat::removeMessagesOf(std::string_view roleId) {
  for (auto& [id, channel] : _channels) channel.removeMessagesOf(roleId);
}

const Message* Chat::getMessageById(std::int64_t id) const {
  const auto found = _messageMap.find(id);
  return found == _messageMap.end() ? nullptr : &found->second;
}

std::vector<ChatChannel*> Chat::getSortChannel(const std::map<std::string, ChatChannel*>& channels) {
  std::vector<ChatChannel*> sorted;
  // Leaving out empty channels also makes back() valid in the comparison below. Channels with
  // equal times stay in order of id.
  for (const auto& [id, channel] : channels)
    if (!channel->getMessages().empty()) sorted.push_back(channel);
  std::ranges::stable_sort(sorted, [](const ChatChannel* a, const ChatChannel* b) {
    return a->getMessages().back()->getTime() > b->getMessages().back()->getTime();
  });
  return sorted;
}

void Chat::syncReadData(const Value& read) {
  for (const auto& [type, rooms] : read.members())
    for (const auto& [room, id] : rooms.members()) _read[Value(type).asInt()][std::string(room)] = id.integer();
}

std::int64_t Chat::getReadMessageId(int roomType, const std::string& roomId) const {
  const auto rooms = _read.find(roomType);
  if (rooms == _read.end()) return 0;
  const auto read = rooms->second.find(roomId);
  return read == rooms->second.end() ? 0 : read->second;
}

// An entry for the room itself wins, even when there is one for all rooms too.
const Value& Chat::getLockStateByRoomType(int roomType) const {
  const Value& own = _lockState[std::to_string(roomType)];
  return own.isNull() ? _lockState[std::to_string(ChatRoomType::kAll)] : own;
}

}  // namespace qel
