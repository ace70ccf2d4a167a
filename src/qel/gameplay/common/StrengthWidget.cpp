/*
 * Shows the present strength and, if the next one differs, an arrow with that one in a good or bad
 * colour.
 */
#include "qel/gameplay/common/StrengthWidget.h"

#include "engine/Skin.h"
#include "engine/widgets/Label.h"
#include "qel/gameplay/common/CombatChangeWidget.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/utils/Movements.h"

namespace qel {

void StrengthWidget::show(std::int64_t now, std::int64_t then) {
  // After 100, a call with 120 pops and counts from 100 to 120. The first call, or a drop to 90,
  // starts the count at its own end.
  const bool risen = _shown >= 0 && now > _shown;
  if (risen) Movements::pop(label("now"));
  countUp(label("now"), risen ? _shown : now, now);
  _shown = now;
  const bool changes = then != 0 && then != now;
  child("arrow").setVisible(changes);
  child("then").setVisible(changes);
  setText("then", GameStyle::amountText(then));
  label("then").setStyle(Skin::text(then > now ? "number good" : "number bad"));
}

}  // namespace qel
