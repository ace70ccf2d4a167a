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

/// All that was said where the player could hear it: messages, channels, who wrote them, what was read. It sends
/// nothing; ChatSystem feeds it.
class Chat {
 public:
  explicit Chat(World& world);

  /// Merges; nobody is forgotten.
  void syncActiveMembers(const Value& members);
  /// The answer to kHistory. Without rooms only its members count.
  void syncHistory(const Value& history);
  /// A known id changes that message in place and goes nowhere. Null for a kind that this client doesn't know.
  const Message* syncMessage(const Value& record, bool isOld, int roomType);
  /// In place of the channel that was there. Null for an id of no known kind.
  ChatChannel* createChannel(const std::string& id);
  ChatChannel* getChannel(std::string_view id) const;
  void deletePrivateChannelById(std::string_view id);
  void refreshAllChannels();
  /// What was said in a room that the player has left is none of his business any more.
  void emptyChannel(std::string_view id);
  /// Whatever somebody has said goes from all channels.
  void silence(std::string_view roleId);

  /// Null for who has said nothing here.
  const Value& getSender(std::string_view roleId) const { return _activeMembers[roleId]; }
  const Message* getMessageById(std::int64_t id) const;

  const std::map<std::string, ChatChannel*>& getPrivateChannelMap() const { return _privateChannels; }
  /// Those that hold messages, the latest first.
  static std::vector<ChatChannel*> getSortChannel(const std::map<std::string, ChatChannel*>& channels);

  void syncReadData(const Value& read);
  // 0 for none
  std::int64_t getReadMessageId(int roomType, const std::string& roomId) const;
  void syncReadMessageId(int roomType, const std::string& roomId, std::int64_t id) { _read[roomType][roomId] = id; }

  void syncLockState(const Value& states) { _lockState = states; }
  void syncLockStateByRoomType(const Value& state, int roomType) { _lockState.set(std::to_string(roomType), state); }
  /// The room's own, else that of all rooms.
  const Value& getLockStateByRoomType(int roomType) const;

  const Value& getReceivedRedPockets() const { return _receivedRedPockets; }
  const ChatEmojiPackage& getEmojiPackage() const { return _emojiPackage; }
  const DateBattle& getDateBattle() const { return _dateBattle; }
  /// An invitation that the player should know of, until it is over or its tab is looked at.
  void flagDateBattle(std::int64_t message) { _dateBattle.flag(message, true); }
  void clearHomeDateBattleMap() { _dateBattle.clearHomeDateBattleMap(); }
  const ChatShare& getChatShare() const { return _chatShare; }

 private:
  void messageToChannel(const Message& message, bool isOld);

  Value _activeMembers = Value::map(), _lockState = Value::map(), _receivedRedPockets = Value::list();
  std::map<std::int64_t, Message> _messageMap;
  mutable std::map<std::string, ChatChannel, std::less<>> _channels;
  std::map<std::string, ChatChannel*> _privateChannels;
  std::map<int, std::map<std::string, std::int64_t>> _read;
  ChatEmojiPackage _emojiPackage;
  DateBattle _dateBattle;
  ChatShare _chatShare;
  std::vector<Connection> _connections;
};

}  // namespace qel
