#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "common/Value.h"
#include "protocol/chat.h"

namespace qel {

using protocol::chat::ChannelId;
using protocol::chat::ChannelType;
using protocol::chat::ChatRoomType;
using protocol::chat::DateBattleStatus;
using protocol::chat::MessageType;

/// A chat message of any type. It stays the same object when it changes.
class Message {
 public:
  /// Takes what a record of protocol/chat.h holds, and keeps the rest.
  void sync(const Value& record, int roomType);

  std::int64_t getId() const { return _id; }
  MessageType getType() const { return _type; }
  int getRoomType() const { return _roomType; }
  const std::vector<std::string>& getChannelIds() const { return _channelIds; }
  const std::string& getSenderId() const { return _sender; }
  /// When the message was sent, in milliseconds.
  std::int64_t getTime() const { return _time; }
  const std::string& getContent() const { return _content; }
  const Value& getParams() const { return _params; }
  /// Of an invitation to a duel: a DateBattleStatus.
  int getBattleStatus() const { return _battleStatus; }

 private:
  std::int64_t _id = 0, _time = 0;
  MessageType _type = MessageType::kPlayer;
  int _roomType = 0, _battleStatus = 0;
  std::vector<std::string> _channelIds;
  std::string _sender, _content;
  Value _params;
};

}  // namespace qel
