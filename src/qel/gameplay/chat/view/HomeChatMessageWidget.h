#pragma once

#include <cstdint>
#include <set>
#include <string>
#include <vector>

#include "qel/base/BaseWidget.h"
#include "qel/base/Events.h"
#include "qel/gameplay/chat/api.h"

namespace qel {

/// The latest lines on a full screen, the newest on top, with the way into the chat. It listens to the chat by itself.
class HomeChatMessageWidget : public BaseWidget {
 public:
  static constexpr const char* kLayout = "asset/ui/ChatMessageWidget.csb";
  using Data = ChatStrip;
  HomeChatMessageWidget(Client& client, Node& view, Data data);

  /// Whoever looks for club members looks in the own camp only.
  bool canShow(const Message& message) const;
  void updateNewMessage();
  /// With rules it listens to other sources from now on.
  void updateView(const ChatChannel::Rules& rules = {});
  void updateDateBattle();
  void updateRedPocket();

 private:
  std::vector<const Message*> messages() const;
  void buildList();
  /// False when the player must not see it.
  bool take(const Message& message, bool onTop);
  void addRow(const Message& message, bool onTop);
  void addOlder();
  void fold(bool folded);
  void openChat(ChatTabType tab, bool writes = false);

  Data _data;
  ChatSystem& _system = get<ChatSystem>();
  // Messages taken into the strip, shown or not.
  std::set<std::int64_t> _taken;
  bool _folded = true, _rang = false, _working = false;
  Node* _wayToWrite = nullptr;
};

}  // namespace qel
