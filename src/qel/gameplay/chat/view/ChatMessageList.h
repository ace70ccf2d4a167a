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

/// The lines of a channel, the newest at the bottom. Whoever reads older ones is left in peace: what comes meanwhile is
/// counted, and older lines come as the top is reached.
class ChatMessageList : public BaseWidget {
 public:
  struct Data {
    // No duels from here.
    bool closeBattle = false;
    // How many came while the player read older ones.
    std::function<void(int)> unread = {};
  };
  ChatMessageList(Client& client, Node& view, Data data);

  /// At its newest line, or at a message that is looked for.
  void showChannel(std::string_view channelId, std::int64_t message = 0);
  /// The first message in sight, for showChannel; 0 at the newest line.
  std::int64_t place() const;
  /// What has been said since the newest line.
  void takeNew();
  void redraw(std::int64_t message);
  /// Back to the newest line.
  void release();

 private:
  void scrolled();
  void addOlder();
  void addLine(const Message& message, const Message* before, bool atTop);
  /// Lines that the channel no longer holds.
  void forgetOld(const std::vector<const Message*>& messages);
  std::unique_ptr<Node> makeTime(const Message& message) const;
  std::unique_ptr<Node> makeCell(const Message& message);
  void fillCell(Node& cell, const Message& message);
  void fillBody(Node& body, const Message& message, bool mine);
  void fillShown(Node& body, const Message& message);
  void showPlayer(const Message& message);
  ScrollView& list() const;
  float toBottom() const;

  Data _data;
  ChatSystem& _system = get<ChatSystem>();
  // Templates
  std::unique_ptr<Node> _cells;
  std::string _channelId;
  // By message
  std::map<std::int64_t, Node*> _lines;
  bool _held = false, _working = false;
  int _unread = 0;
  // The message that was looked for, until the player or others have moved on.
  std::int64_t _sought = 0;
};

/// Children can only be added at the end: while `add` adds some, those that are there step aside.
void addOnTop(Node& content, const std::function<void()>& add);

/// What a message says in one line, for strips: news in our words, the rest as it was typed.
std::string chatLine(const Actor& screen, const Message& message);
/// The name in front of that. News have none: they say themselves whom they are about.
std::string speakerOf(const Actor& screen, const Message& message);

}  // namespace qel
