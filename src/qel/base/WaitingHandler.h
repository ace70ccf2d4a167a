#pragma once

#include "common/Owner.h"

namespace qel {

class WaitingManager;

/// One connection's wish to make the player wait; it holds as long as anybody waits.
class WaitingHandler : public Owner {
 public:
  WaitingHandler() = default;
  ~WaitingHandler() override;
  /// The player waits for as long as the answer is kept, so no wait outlives whoever began it.
  [[nodiscard]] Connection wait();
  bool waiting() const { return _count > 0; }

 private:
  friend class WaitingManager;
  void change(int by);
  // Null unless this is registered there.
  WaitingManager* _manager = nullptr;
  int _count = 0;
};

}  // namespace qel
