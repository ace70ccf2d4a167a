#pragma once

#include "common/Owner.h"

namespace qel {

class WaitingManager;

/// Tells whether one connection makes the player wait. It does so while any Connection that wait() has returned is
/// kept.
class WaitingHandler : public Owner {
 public:
  WaitingHandler() = default;
  ~WaitingHandler() override;
  /// The player waits for as long as the returned connection is kept.
  [[nodiscard]] Connection wait();
  bool waiting() const { return _count > 0; }

 private:
  friend class WaitingManager;
  void changeCount(int by);
  // Null while this handler isn't registered.
  WaitingManager* _manager = nullptr;
  int _count = 0;
};

}  // namespace qel
