#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>

#include "qel/base/BaseWidget.h"
#include "qel/gameplay/chat/api.h"

namespace qel {

class ScrollView;

/// The messages of a channel, the newest at the bottom. While the player reads older ones, the list stays where it is
/// and only counts new ones. Older messages are added when he reaches the top.
class ChatMessageList : public BaseWidget {
 public:
  struct Data {
    // Hides the buttons to start or watch duels.
    bool closeBattle = false;
    // Called with the number of messages that have come while the player reads older ones.
    std::function<void(int)> unread = {};
  };
  ChatMessageList(Client& client, Node& view, Data data);

  /// Shows a channel at its newest message, or at the one with the id `message`.
  void showChannel(std::string_view channelId, std::int64_t message = 0);
  /// The id of the first message in sight, to hand to showChannel() later; 0 when the newest message is in sight.
  std::int64_t firstVisible() const;
  /// Adds the messages that are not in the list yet.
  void takeNew();
  /// Shows a message anew that has changed.
  void redraw(std::int64_t message);
  /// Scrolls back to the newest message.
  void scrollToNewest();

 private:
  void scrolled();
  /// Adds the message before the first one in the list.
  void addOlder();
  void addLine(const Message& message, const Message* before, bool atTop);
  /// Removes lines that the channel no longer holds.
  void forgetOld(const std::vector<const Message*>& messages);
  std::unique_ptr<Node> makeTime(const Message& message) const;
  std::unique_ptr<Node> makeCell(const Message& message);
  void fillCell(Node& cell, const Message& message);
  void fillBody(Node& body, const Message& message, bool mine);
  /// Fills a message that shares a hero, a team, a shadow or a fight.
  void fillShared(Node& body, const Message& message);
  void showPlayer(const Message& message);
  ScrollView& list() const;
  /// How many pixels the newest message is out of sight.
  float distanceToBottom() const;

  Data _data;
  ChatSystem& _system = get<ChatSystem>();
  // The templates of all rows.
  std::unique_ptr<Node> _templates;
  std::string _channelId;
  // The rows by message id.
  std::map<std::int64_t, Node*> _lines;
  // `_readsOlder`: the player reads older messages. `_scrollsItself`: the list scrolls by code, not by the player.
  bool _readsOlder = false, _scrollsItself = false;
  int _unread = 0;
  // The message that showChannel() was asked for, until the list has moved on; 0 for none.
  std::int64_t _target = 0;
};

/// Adds children at the beginning of a node, which by itself takes new ones only at its end. `add` adds them.
void addOnTop(Node& content, const std::function<void()>& add);

/// A message as one line of text, for strips.
std::string chatLine(const Actor& screen, const Message& message);
/// The name in front of chatLine(); "" for system messages, which name the players themselves.
std::string speakerOf(const Actor& screen, const Message& message);

}  // namespace qel
