#pragma once

#include "protocol/chat.h"
#include "qel/base/Service.h"

namespace qel {

/// The requests of the chat. protocol/chat.h says what each takes and gives.
class ChatService : public Service {
 public:
  using Service::Service;
  /// Tells the server whether the player has the chat open, and so needs every message.
  void tellIfOpen(bool isOpen) { tell(protocol::chat::kSetOpen, Value::map({{"looks", isOpen}})); }
  void listenMessages(std::function<void(const protocol::chat::NewMessages&)> said) {
    onPush(protocol::chat::kPushMessage, std::move(said));
  }
};

}  // namespace qel
