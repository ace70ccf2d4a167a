#include "qel/battle/view/BattlePauseMediator.h"

#include "engine/widgets/Label.h"

namespace qel {

void BattlePauseMediator::enterWithData(const BattlePause& data) {
  Node& stars = child("main.stars");
  stars.setVisible(!data.stars.empty());
  for (const std::string& star : data.stars) {
    Node& row = stars.add(child("star").clone());
    row.child<Label>("text").setText(star);
  }
  onTap("main.btn_continue", [this] { close(BattlePauseAnswer::Continue); });
  onTap("main.btn_leave", [this] { close(BattlePauseAnswer::Leave); });
}

}  // namespace qel
