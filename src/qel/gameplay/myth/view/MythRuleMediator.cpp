/*
 * Fills the popup with one cloned row for each text key in the constant Myth_Rule, in its order.
 */
#include "qel/gameplay/myth/view/MythRuleMediator.h"

#include "config/ConfigReader.h"
#include "engine/widgets/Label.h"

namespace qel {

void MythRuleMediator::enterWithData() {
  for (const Value& rule : world().config().constant("Myth_Rule").items()) {
    Node& row = child("main.rules").add(child("rule").clone());
    row.child<Label>("text").setText(text(rule.view()));
  }
}

}  // namespace qel
