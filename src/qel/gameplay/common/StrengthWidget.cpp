#include "qel/gameplay/common/StrengthWidget.h"

#include "qel/gameplay/common/CombatChangeWidget.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/utils/Movements.h"

namespace qel {

void StrengthWidget::show(std::int64_t now, std::int64_t then) {
  const bool risen = _shown >= 0 && now > _shown;
  countUp(label("now"), risen ? _shown : now, now);
  if (risen) Movements::pop(view());
  _shown = now;
  child("arrow").setVisible(then > now);
  child("then").setVisible(then > now);
  setText("then", GameStyle::amountText(then));
}

}  // namespace qel
