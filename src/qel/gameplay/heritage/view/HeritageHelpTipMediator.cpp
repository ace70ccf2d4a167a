/*
 * Fills the popup with the texts Heritage_Rule1 to Heritage_Rule4, each in its own clone of one
 * template.
 */
#include "qel/gameplay/heritage/view/HeritageHelpTipMediator.h"

#include "engine/widgets/Label.h"

namespace qel {

void HeritageHelpTipMediator::enterWithData() {
  for (int rule = 1; rule <= 4; ++rule)
    child("main.rules")
        .add(child("rule").clone())
        .setVisible(true)
        .as<Label>()
        .setText(text("Heritage_Rule" + std::to_string(rule)));
}

}  // namespace qel
