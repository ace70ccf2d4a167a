/*
 * Fills the layout with one fighter's figure, name, health and current buffs. Each call rebuilds
 * the portrait and the buff lines from the model, so nothing stays of the fighter shown before.
 */
#include "qel/battle/view/BattleRoleInfoWidget.h"

#include <cmath>

#include "common/Number.h"
#include "engine/Figure.h"
#include "engine/Pictures.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "qel/battle/view/BattleNumbers.h"
#include "qel/battle/view/BuffLook.h"

namespace qel {

void BattleRoleInfoWidget::show(const BattleRoleModel& role, double time) {
  Node& window = child("portrait");
  window.removeChildren();
  window.add(makePortrait(role.figure, 52)).setPosition(window.size().width / 2, window.size().height / 2);
  setText("name", text(role.name));
  // Rounded up, because no standing fighter has 0 health.
  std::string health = pointsText(std::ceil(role.hp)) + " / " + pointsText(role.hpMax);
  if (role.shield > 0) health += "  +" + pointsText(std::ceil(role.shield));
  setText("health", health);

  Node& states = child("states");
  states.removeChildren();
  for (const BuffSign& sign : buffSigns(role, time)) {
    // A text that is missing comes back as its own key. So a "_Does" text is preferred, then the
    // plain one, and a name equal to the key means neither exists.
    const std::string key = "Buff_" + sign.display, does = text(key + "_Does");
    const std::string name = does == key + "_Does" ? text(key) : does;
    // A display without a text is a mere effect, such as a flame.
    if (name == key) continue;
    Node& line = states.add(child("state").clone());
    line.child<Sprite>("icon").setPicture(Pictures::icon(sign.look.icon, 24));
    line.child<Label>("name").setText(sign.count > 1 ? name + " ×" + numberText(sign.count) : name);
    // Milliseconds become whole seconds, rounded up: 1200 shows as 2 s, and a buff in its last
    // moment still shows 1 s.
    line.child<Label>("left").setText(sign.left > 0 ? numberText(std::ceil(sign.left / 1000)) + " s" : "");
  }
  states.setVisible(!states.children().empty());
}

}  // namespace qel
