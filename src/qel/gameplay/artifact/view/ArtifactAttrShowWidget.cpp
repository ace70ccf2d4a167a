/*
 * Shows the rarity change of an artifact's present stage, and a panel for each range of heroes
 * with a line for each attribute. refreshView() can be called repeatedly, as it empties the list
 * before addRanges() fills it. addRanges() and rarityText() are free functions that other parts of
 * the screen can call too; the lines are clones of templates in the part that is passed in.
 */
#include "qel/gameplay/artifact/view/ArtifactAttrShowWidget.h"

#include "config/ConfigReader.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"
#include "qel/gameplay/develop/model/PrototypeFactory.h"
#include "qel/gameplay/develop/model/effect/AttrType.h"
#include "qel/gameplay/develop/model/skill/SkillPrototype.h"

namespace qel {

std::string rarityText(const Actor& part, const std::string& skillId) {
  World& world = part.world();
  const auto effects = world.get<PrototypeFactory>().getSkillPrototype(skillId).getSpecialEffectIds();
  // A skill without special effects gives an empty text. Otherwise only its first effect is read.
  if (effects.empty()) return {};
  const Value& parameter = world.config().row<"SkillSpecialEffect">(effects.front())["Parameter"];
  return part.text("Artifact_Rarity", Value::map({{"name", part.text(parameter["heroId"].text() + "_Name")},
                                                  {"rarity", part.text("Rarity_" + parameter["value"].text())}}));
}

void addRanges(ScreenPart& part, Node& list, const Artifact& artifact) {
  const Value& titles = part.world().config().constant("Arti_Range_Text");
  for (const ArtifactRange& range : artifact.getRanges()) {
    // A target without a title in "Arti_Range_Text" is left out, together with its attributes.
    if (!titles.has(range.target)) continue;
    Node& panel = list.add(part.child("range").clone());
    panel.setVisible(true).child<Label>("title").setText(part.text(titles[range.target].view()));
    for (const auto& attr : range.list) {
      const auto shown = HeroAttrTypeConfig::changeAttrForShow(part.world().strings(), attr.attrType, attr.attrNum);
      Node& line = panel.child("attributes").add(part.child("attribute").clone());
      line.setVisible(true).child<Label>("name").setText(shown.name);
      line.child<Label>("number").setText("+" + shown.number);
    }
  }
}

void ArtifactAttrShowWidget::refreshView(const Artifact& artifact) {
  showRarity(artifact);
  Node& list = view().child<ScrollView>("listview").content();
  list.removeChildren();
  addRanges(*this, list, artifact);
  // Only the ranges count here; the rarity text stands outside this list.
  child("empty").setVisible(list.children().empty());
}

void ArtifactAttrShowWidget::showRarity(const Artifact& artifact) {
  const auto skills = artifact.getRarityChange();
  // Stage 2 reads index 1 and shows "Artifact_Coat_2". In stage 0 the subtraction gives -1, which
  // is a huge number as size_t, so `has` tests the stage before it looks at the index.
  const auto index = static_cast<std::size_t>(artifact.getStage() - 1);
  const bool has = artifact.getStage() > 0 && index < skills.size();
  child("rarity").setVisible(has);
  if (!has) return;
  setText("rarity.title",
          text("Artifact_RarityWhen", Value::map({{"stage", text("Artifact_Coat_" + std::to_string(index + 1))}})));
  setText("rarity.row.desc", rarityText(*this, skills[index]));
  child("rarity.row.done").setVisible(artifact.isStageDone(artifact.getStage()));
}

}  // namespace qel
