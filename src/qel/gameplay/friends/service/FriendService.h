#pragma once

#include "protocol/friends.h"
#include "qel/base/Service.h"

namespace qel {

/// The requests about friends. protocol/friends.h says what each takes and gives.
class FriendService : public Service {
 public:
  using Service::Service;
  void request(protocol::friends::Opcode opcode, Value params, Answered answered, Waiting waiting = Waiting::Shown) {
    send(opcode, std::move(params), std::move(answered), {}, waiting);
  }
  void listenFriends(Answered changed) { onPush(protocol::friends::kPushFriends, std::move(changed)); }
};

}  // namespace qel
