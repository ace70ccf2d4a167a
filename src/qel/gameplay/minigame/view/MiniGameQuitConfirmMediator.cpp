/*
 * Fills the pause popup and turns its buttons into the answer: cancel closes without leaving,
 * confirm with `leaves` set.
 */
#include "qel/gameplay/minigame/view/MiniGameQuitConfirmMediator.h"

#include "engine/widgets/Cell.h"
#include "qel/gameplay/common/IconFactory.h"

namespace qel {

void MiniGameQuitConfirmMediator::enterWithData(const MiniGamePause& data) {
  setText("main.title", text(data.title));
  setText("main.infotxt", text(data.caption));
  Node& row = child("main.Panel_Item_pos");
  for (const Amount& one : merged(data.reward))
    row.add(get<IconFactory>().createIcon(one.id, one.amount, {.size = 76}));
  // Without any reward the row is hidden.
  row.setVisible(!row.children().empty());
  onTap("main.cancel_btn", [this] { close(); });
  onTap("main.confirm_btn", [this] { close({.leaves = true}); });
}

}  // namespace qel
