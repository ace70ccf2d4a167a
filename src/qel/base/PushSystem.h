#pragma once

#include "qel/base/Service.h"

namespace qel {

/// Takes the changes to the player's data that the server sends unasked.
class PushSystem : public Service {
 public:
  explicit PushSystem(Client& client) : Service(client) { onPush(kPushPlayerData, {}); }
};

}  // namespace qel
