#pragma once

#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace qel {

class Chat;
class Message;

/// Where a message to a channel is sent, by the channel's id. Rooms that everybody has one of need no id themselves.
std::pair<int, std::string> roomOf(std::string_view channelId);

/// What one tab, strip or conversation shows, the oldest message first. The kind stands before the first "-" of its id;
/// a filter channel has no messages of its own and gathers those of the sources that are on.
class ChatChannel {
 public:
  ChatChannel(std::string id, const Chat& owner);

  const std::string& getId() const { return _id; }
  std::string_view getType() const;
  const std::vector<const Message*>& getMessages() const { return _messages; }

  /// `isOld` for what was said before the player came.
  void addMessage(const Message& message, bool isOld);
  /// A filter channel is offered what its sources get.
  void addMessage(std::string_view source, const Message& message);
  bool isDirty() const { return _dirty; }
  /// Puts old messages in order; a filter channel gathers anew.
  void refresh();
  void clear();
  void silence(std::string_view sender);

  /// How many came since a screen took them.
  int getNewMessageCnt() const { return _newMessages; }
  void setNewMessageCnt(int count) { _newMessages = count; }
  int getCapacity() const;
  std::pair<int, std::string> getRoomTypeAndId() const { return roomOf(_id); }

  using Rules = std::map<std::string, bool>;
  void modifyFilterRule(const std::string& source, bool on);
  const Rules& getFilterRules() const { return _rules; }

 private:
  void insert(const Message& message, bool isNew);

  std::string _id;
  const Chat& _owner;
  // Of a filter channel: source to on.
  Rules _rules;
  std::vector<const Message*> _messages;
  int _newMessages = 0;
  bool _dirty = false;
};

/// Which sources each filter channel has, and whether they are on at first.
const std::map<std::string, ChatChannel::Rules>& filterRulesMap();

}  // namespace qel
