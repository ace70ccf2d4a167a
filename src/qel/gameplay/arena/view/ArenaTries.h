#pragma once

#include "qel/base/BaseWidget.h"
#include "qel/gameplay/arena/controller/AnyArena.h"

namespace qel {

/// What is left of today's tries, as tickets, and a way to more of them. Its panel holds the row "tickets", the labels
/// "count" (of more than fit) and "done", and the button "btn_buy".
class ArenaTries : public BaseWidget {
 public:
  struct Data {
    ArenaSystemType type = ArenaSystemType::kArena;
  };
  ArenaTries(Client& client, Node& view, Data data);
  /// False once the day is done: then the next fight costs something.
  bool areLeft() const { return _arena.getChallengeTime() > 0; }

 private:
  void refresh();
  void tellWait();
  AnyArena& _arena;
};

}  // namespace qel
