#pragma once

#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace qel {

class Chat;
class Message;

/// The ChatRoomType and the room id to which messages in a channel are sent. Only private rooms need an id.
std::pair<int, std::string> roomOf(std::string_view channelId);

/// The messages of one tab, strip or conversation, the oldest first. The part of the id before the first "-" is the
/// channel's type. A filter channel has no messages of its own, but gathers those of its sources that are on.
class ChatChannel {
 public:
  ChatChannel(std::string id, const Chat& owner);

  const std::string& getId() const { return _id; }
  std::string_view getType() const;
  const std::vector<const Message*>& getMessages() const { return _messages; }

  /// `isOld` is true for messages from the history, which don't count as new.
  void addMessage(const Message& message, bool isOld);
  /// For filter channels: takes a new message of `source`, if that source is on.
  void addMessage(std::string_view source, const Message& message);
  /// Whether messages from the history were added since the last refresh().
  bool isDirty() const { return _dirty; }
  /// Makes a filter channel gather its messages anew.
  void refresh();
  void clear();
  /// Removes a player's messages.
  void removeMessagesOf(std::string_view sender);

  /// How many messages have come since a screen has shown them.
  int getNewMessageCnt() const { return _newMessages; }
  void setNewMessageCnt(int count) { _newMessages = count; }
  int getCapacity() const;
  std::pair<int, std::string> getRoomTypeAndId() const { return roomOf(_id); }

  using Rules = std::map<std::string, bool>;
  /// Turns a source of a filter channel on or off.
  void modifyFilterRule(const std::string& source, bool on);
  const Rules& getFilterRules() const { return _rules; }

 private:
  void insert(const Message& message, bool isNew);

  std::string _id;
  const Chat& _owner;
  // Only for filter channels: the ids of the sources, and whether each is on.
  Rules _rules;
  std::vector<const Message*> _messages;
  int _newMessages = 0;
  bool _dirty = false;
};

/// Which sources each filter channel has, and whether they are on at first.
const std::map<std::string, ChatChannel::Rules>& filterRulesMap();

}  // namespace qel
