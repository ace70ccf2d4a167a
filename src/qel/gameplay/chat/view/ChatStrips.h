#pragma once

#include "qel/base/Actor.h"
#include "qel/base/Events.h"

namespace qel {

/// Gives every full screen that has room for one its strip.
class ChatStrips : public Actor {
 public:
  explicit ChatStrips(Client& client);

 private:
  void onShown(const ViewShown& shown);
};

}  // namespace qel
