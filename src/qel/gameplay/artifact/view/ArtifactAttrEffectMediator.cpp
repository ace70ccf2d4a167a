/*
 * Fills the popup on entry: a row for each rarity skill, marked when its stage is done, then the
 * panels from addRanges(). Both go into the same scroll list, and the note for an empty list shows
 * only if neither added anything.
 */
#include "qel/gameplay/artifact/view/ArtifactAttrEffectMediator.h"

#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"
#include "qel/gameplay/artifact/view/ArtifactAttrShowWidget.h"

namespace qel {

void ArtifactAttrEffectMediator::enterWithData(const OneArtifact& data) {
  const Artifact* artifact = get<ArtifactSystem>().getArtifactById(data.artifactId);
  if (!artifact) return after(0, [this] { close(); });
  setText("main.title", text("Artifact_Text54", Value::map({{"Artifactname", artifact->getName()}})));
  Node& list = view().child<ScrollView>("main.listview").content();
  const auto skills = artifact->getRarityChange();
  for (std::size_t i = 0; i < skills.size(); ++i) {
    Node& row = list.add(child("rarity").clone());
    // The skills are in the order of the stages, so index 0 belongs to stage 1.
    const int stage = static_cast<int>(i) + 1;
    row.setVisible(true).child<Label>("when").setText(
        text("Artifact_RarityWhen", Value::map({{"stage", text("Artifact_Coat_" + std::to_string(stage))}})));
    row.child<Label>("desc").setText(rarityText(*this, skills[i]));
    row.child("done").setVisible(artifact->isStageDone(stage));
  }
  addRanges(*this, list, *artifact);
  child("main.empty").setVisible(list.children().empty());
}

}  // namespace qel
