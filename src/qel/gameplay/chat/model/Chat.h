#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "common/Owner.h"
#include "common/Value.h"
#include "qel/gameplay/chat/model/ChatChannel.h"
#include "qel/gameplay/chat/model/ChatEmojiPackage.h"
#include "qel/gameplay/chat/model/ChatShare.h"
#include "qel/gameplay/chat/model/DateBattle.h"
#include "qel/gameplay/chat/model/Message.h"

namespace qel {

class World;

/// All chat messages that have reached the player, with their channels and senders, and what he has read. ChatSystem
/// fills it and sends the requests.
class Chat {
 public:
  explicit Chat(World& world);

  /// Adds and updates senders; none is removed.
  void syncActiveMembers(const Value& members);
  /// Takes the answer to kHistory. Without "rooms" only its "members" are used.
  void syncHistory(const Value& history);
  /// Adds a message to its channels. If its id is known, only the known message is changed. Null for an unknown type.
  const Message* syncMessage(const Value& record, bool isOld, int roomType);
  /// Replaces the channel with this id. Null when the id begins with no known ChannelType.
  ChatChannel* createChannel(const std::string& id);
  ChatChannel* getChannel(std::string_view id) const;
  void deletePrivateChannelById(std::string_view id);
  void refreshAllChannels();
  /// Empties a channel, for example after the player has left its club.
  void emptyChannel(std::string_view id);
  /// Removes a player's messages from all channels.
  void removeMessagesOf(std::string_view roleId);

  /// What is known of a sender; null for a player who has written nothing.
  const Value& getSender(std::string_view roleId) const { return _activeMembers[roleId]; }
  const Message* getMessageById(std::int64_t id) const;

  const std::map<std::string, ChatChannel*>& getPrivateChannelMap() const { return _privateChannels; }
  /// The channels that hold messages, the one with the latest message first.
  static std::vector<ChatChannel*> getSortChannel(const std::map<std::string, ChatChannel*>& channels);

  void syncReadData(const Value& read);
  /// The last message that the player has read in a room; 0 for none.
  std::int64_t getReadMessageId(int roomType, const std::string& roomId) const;
  void syncReadMessageId(int roomType, const std::string& roomId, std::int64_t id) { _read[roomType][roomId] = id; }

  void syncLockState(const Value& states) { _lockState = states; }
  void syncLockStateByRoomType(const Value& state, int roomType) { _lockState.set(std::to_string(roomType), state); }
  /// Present when writing is locked in a room: the state of this room, else that of all rooms.
  const Value& getLockStateByRoomType(int roomType) const;

  const Value& getReceivedRedPockets() const { return _receivedRedPockets; }
  const ChatEmojiPackage& getEmojiPackage() const { return _emojiPackage; }
  const DateBattle& getDateBattle() const { return _dateBattle; }
  /// Marks an invitation to a duel as new, until it is over or the player opens its tab.
  void flagDateBattle(std::int64_t message) { _dateBattle.setNew(message, true); }
  void clearHomeDateBattleMap() { _dateBattle.clearHomeDateBattleMap(); }
  const ChatShare& getChatShare() const { return _chatShare; }

 private:
  void messageToChannel(const Message& message, bool isOld);

  Value _activeMembers = Value::map(), _lockState = Value::map(), _receivedRedPockets = Value::list();
  std::map<std::int64_t, Message> _messageMap;
  mutable std::map<std::string, ChatChannel, std::less<>> _channels;
  std::map<std::string, ChatChannel*> _privateChannels;
  // The last message that the player has read, by room type and room id.
  std::map<int, std::map<std::string, std::int64_t>> _read;
  ChatEmojiPackage _emojiPackage;
  DateBattle _dateBattle;
  ChatShare _chatShare;
  std::vector<Connection> _connections;
};

}  // namespace qel
