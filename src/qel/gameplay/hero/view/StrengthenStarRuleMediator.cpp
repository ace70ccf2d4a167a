/*
 * Fills a popup from a StarRule: first a heading and a grid of the hero's skills, then a second
 * heading and the rule lines. Each row is a clone of a template node in the view, made visible and
 * appended, so the order of the calls is the order in the list. The skills' data comes from
 * SkillSystem, and the star that opens a slot from the hero's prototype.
 */
#include "qel/gameplay/hero/view/StrengthenStarRuleMediator.h"

#include "engine/widgets/Cell.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"
#include "legs/World.h"
#include "qel/gameplay/develop/model/PrototypeFactory.h"
#include "qel/gameplay/develop/model/hero/HeroPrototype.h"
#include "qel/gameplay/hero/view/SkillTexts.h"

namespace qel {

void StrengthenStarRuleMediator::enterWithData(const StarRule& data) {
  Node& list = view().child<ScrollView>("main.ListView").content();
  const auto addLine = [&](const char* pattern, const std::string& key) {
    Node& line = list.add(child(pattern).clone());
    line.setVisible(true);
    line.as<Label>().setText(text(key));
  };
  // Without slots both headings are left out, and the popup holds nothing but the rules.
  if (!data.slotIds.empty()) {
    addLine("titleclone", "Skill_Title");
    Node& grid = list.add(child("skillgrid").clone());
    grid.setVisible(true);
    for (const std::string& slot : data.slotIds) addSkill(grid, data.heroId, slot);
    addLine("titleclone", "StrengthenUIRule5");
  }
  // The rules are text keys, which addLine() looks up.
  for (const std::string& rule : data.ruleData) addLine("descclone", rule);
}

void StrengthenStarRuleMediator::addSkill(Node& grid, const std::string& heroId, const std::string& slotId) {
  // Checked before cloning, so a slot without a skill leaves no blank entry in the grid.
  if (!get<SkillSystem>().getSkillBySlotId(heroId, slotId)) return;
  const SkillShowData skill = get<SkillSystem>().getSkillShowData(heroId, slotId);
  Node& entry = grid.add(child("skillclone").clone());
  entry.setVisible(true);
  showSkillIcon(entry.child<Cell>("iconbg"), skill);
  entry.child<Label>("Text_name").setText(skill.name);
  entry.child<Label>("Text_type").setText(skill.skillTypeStr);
  // Only the text of a locked skill uses the star; it is 0 when the prototype has none for this
  // slot.
  const int star = world().get<PrototypeFactory>().getHeroPrototype(heroId).getStarByslotSkillId(slotId).value_or(0);
  entry.child<Label>("Text_lock")
      .setText(skill.lock ? text("StrengthenUIRule2", Value::map({{"star", star}})) : text("StrengthenUIRule3"));
}

}  // namespace qel
