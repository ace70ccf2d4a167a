#pragma once

#include "qel/base/BaseWidget.h"
#include "qel/gameplay/arena/controller/AnyArena.h"

namespace qel {

/// The tries left today, drawn as tickets, and a button for more. The widget's node has the row "tickets", the labels
/// "count" (for more tries than fit) and "done", and the button "btn_buy".
class ArenaTries : public BaseWidget {
 public:
  struct Data {
    ArenaSystemType type = ArenaSystemType::kArena;
  };
  ArenaTries(Client& client, Node& view, Data data);
  /// False when no tries are left today, so that the next fight costs something.
  bool hasTries() const { return _arena.getChallengeTime() > 0; }

 private:
  void refresh();
  void showWaitTime();
  AnyArena& _arena;
};

}  // namespace qel
