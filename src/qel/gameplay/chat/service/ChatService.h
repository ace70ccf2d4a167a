#pragma once

#include "protocol/chat.h"
#include "qel/base/Service.h"

namespace qel {

/// The requests of the chat. protocol/chat.h says what each takes and gives.
class ChatService : public Service {
 public:
  using Service::Service;
  void look(bool looks) { tell(protocol::chat::kLook, Value::map({{"looks", looks}})); }
  void listenMessages(std::function<void(const protocol::chat::Said&)> said) {
    onPush(protocol::chat::kPushMessage, std::move(said));
  }
};

}  // namespace qel
