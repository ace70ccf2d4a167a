/*
 * Adds one cloned line per rule to a scroll list. The rules are text keys, while the title is
 * shown as given.
 */
#include "qel/gameplay/artifact/view/ArtifactRuleTipMediator.h"

#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"

namespace qel {

void ArtifactRuleTipMediator::enterWithData(const Rules& data) {
  setText("main.title", data.title);
  for (const std::string& rule : data.ruleData) {
    Node& line = view().child<ScrollView>("main.listview").content().add(child("line").clone());
    line.setVisible(true);
    line.child<Label>("text").setText(text(rule));
  }
}

}  // namespace qel
