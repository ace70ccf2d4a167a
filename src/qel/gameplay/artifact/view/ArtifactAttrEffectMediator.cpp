#include "qel/gameplay/artifact/view/ArtifactAttrEffectMediator.h"

#include "config/ConfigReader.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"
#include "qel/gameplay/artifact/view/ArtifactAttrShowWidget.h"
#include "qel/gameplay/develop/model/effect/AttrType.h"

namespace qel {

void ArtifactAttrEffectMediator::enterWithData(const OneArtifact& data) {
  const Artifact* artifact = get<ArtifactSystem>().getArtifactById(data.artifactId);
  if (!artifact) return after(0, [this] { close(); });
  setText("main.title", text("Artifact_Text54", Value::map({{"Artifactname", artifact->getName()}})));
  Node& list = view().child<ScrollView>("main.listview").content();
  const auto skills = artifact->getRarityChange();
  for (std::size_t i = 0; i < skills.size(); ++i) {
    Node& row = list.add(child("rarity").clone());
    const int stage = static_cast<int>(i) + 1;
    row.setVisible(true).child<Label>("when").setText(
        text("Artifact_RarityWhen", Value::map({{"stage", text("Artifact_Coat_" + std::to_string(stage))}})));
    row.child<Label>("desc").setText(rarityText(*this, skills[i]));
    row.child("done").setVisible(artifact->isRarityInForce(stage));
  }
  const Value& titles = world().config().constant("Arti_Range_Text");
  const auto ranges = artifact->getRanges();
  for (const ArtifactRange& range : ranges) {
    if (!titles.has(range.target)) continue;
    Node& panel = list.add(child("range").clone());
    panel.setVisible(true).child<Label>("title").setText(text(titles[range.target].view()));
    for (const auto& attr : range.list) {
      const auto shown = HeroAttrTypeConfig::changeAttrForShow(world().strings(), attr.attrType, attr.attrNum);
      Node& cell = panel.child("attributes").add(child("attribute").clone());
      cell.setVisible(true).child<Label>("name").setText(shown.name);
      cell.child<Label>("number").setText("+" + shown.number);
    }
  }
  child("main.empty").setVisible(ranges.empty() && skills.empty());
}

}  // namespace qel
