/*
 * Lists a hero's potentials in a popup, one line for each, with a tick or a lock and the sentence
 * from potentialBreakText.
 */
#include "qel/gameplay/potential/view/HeroPotentialBreakPreviewMediator.h"

#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"
#include "qel/gameplay/develop/HeroPotentialSystem.h"
#include "qel/gameplay/develop/model/potential/HeroPotential.h"
#include "qel/gameplay/potential/view/HeroPotentialAttrlWidget.h"

namespace qel {

void HeroPotentialBreakPreviewMediator::enterWithData(const OpenPotential& data) {
  Node& list = view().child<ScrollView>("main.folds").content();
  const HeroPotentialSystem& potentials = get<HeroPotentialSystem>();
  // Starts at 1 and stops at the first index without a potential, so the number of lines follows
  // the data.
  for (int index = 1; const HeroPotential* potential = potentials.getPotential(data.heroId, index); ++index) {
    // Each line is a copy of the "fold" node. The copy is made visible by itself, so the pattern
    // may stay hidden.
    Node& line = list.add(child("fold").clone()).setVisible(true);
    line.child("tick").setVisible(potentials.isPotentialBreakByIndex(data.heroId, index));
    line.child("lock").setVisible(!potentials.isPotentialBreakByIndex(data.heroId, index));
    line.child<Label>("name").setText(text("HeroPotential_Stage_" + std::to_string(index)));
    line.child<Label>("what").setText(potentialBreakText(*this, *potential));
  }
}

}  // namespace qel
