#pragma once

#include <cstdint>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/chat/api.h"
#include "qel/gameplay/chat/view/ChatViews.h"

namespace qel {

class RedPocket;

/// A red pocket: closed while the player can open it, then open with what all have got, or empty if he is too late.
class OpenRedPocketMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const ChatMessageRef& data);
  void willBeClosed(Payload&) override;

 private:
  /// `Late`: others have taken everything before the player.
  enum class State { Closed, Opened, Late };
  State state(const Message& message) const;
  const Message* message() const { return _system.getChat().getMessageById(_message); }
  void refresh();
  void showSender(std::string_view panel, const Message& message);
  void showReceivers(const RedPocket& pocket);
  void onOpened();
  /// Invites the luckiest player to thank the sender, unless the sender is a neighbour.
  void offerToThank();

  ChatSystem& _system = get<ChatSystem>();
  std::int64_t _message = 0;
};

}  // namespace qel
