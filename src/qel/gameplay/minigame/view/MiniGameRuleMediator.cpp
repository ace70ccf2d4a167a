/*
 * Shows a game's rules as cloned lines, or a closed notice when the game has no present state.
 */
#include "qel/gameplay/minigame/view/MiniGameRuleMediator.h"

#include "engine/Pictures.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/minigame/model/MiniGameState.h"

namespace qel {

void MiniGameRuleMediator::enterWithData(const MiniGameId& data) {
  onTap("main.btn_begin", [this] { close({.begins = true}); });
  const auto state = presentMiniGame(world(), data.game);
  // Without a state there is nothing to begin, so the button goes and the card closes without
  // `begins` being set here.
  child("main.btn_begin").setVisible(state.has_value());
  if (!state) return setText("main.title", text("MiniGame_Closed"));
  setText("main.title", text(state->name));
  for (const MiniGameState::Rule& rule : state->rules) {
    Node& line = child("main.rules").add(child("rule").clone());
    line.setVisible(true);
    line.child<Sprite>("icon").setPicture(Pictures::icon(rule.icon, 74));
    line.child<Label>("desc").setText(text(rule.desc));
  }
}

}  // namespace qel
