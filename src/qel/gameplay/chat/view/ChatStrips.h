#pragma once

#include "qel/base/Actor.h"
#include "qel/base/Events.h"

namespace qel {

/// Adds the chat strip to the home screen, and passing lines to other full screens that have room for them.
class ChatStrips : public Actor {
 public:
  explicit ChatStrips(Client& client);

 private:
  void onShown(const ViewShown& shown);
};

}  // namespace qel
