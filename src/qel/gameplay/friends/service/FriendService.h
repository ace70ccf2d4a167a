#pragma once

#include "protocol/friends.h"
#include "qel/base/Service.h"

namespace qel {

/// The requests about friends. protocol/friends.h says what each takes and gives.
class FriendService : public Service {
 public:
  using Service::Service;
  void listenFriends(Answered changed) { onPush(protocol::friends::kPushFriends, std::move(changed)); }
};

}  // namespace qel
