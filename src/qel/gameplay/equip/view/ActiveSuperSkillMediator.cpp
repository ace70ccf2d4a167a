/*
 * Fills a popup that sets two skills side by side. enterWithData chooses the title and the stamp
 * by whether the relation is active, then calls showSkill once for each side. Both sides have the
 * same child names below their own path, so one method serves both.
 */
#include "qel/gameplay/equip/view/ActiveSuperSkillMediator.h"

#include "engine/Skin.h"
#include "engine/widgets/Cell.h"
#include "engine/widgets/RichText.h"
#include "engine/widgets/ScrollView.h"
#include "qel/gameplay/develop/SkillSystem.h"
#include "qel/gameplay/develop/model/PrototypeFactory.h"
#include "qel/gameplay/develop/model/skill/Skill.h"
#include "qel/gameplay/develop/model/skill/SkillPrototype.h"

namespace qel {

void ActiveSuperSkillMediator::enterWithData(const SuperSkill& data) {
  const Skill* skill = get<SkillSystem>().getSkillBySlotId(data.heroId, data.slotId);
  // The level belongs to the hero's slot, so both skills are shown at the same one. Without a
  // skill in the slot it is 1.
  const int level = skill ? skill->getLevel() : 1;
  setText("main.titlelabel", text(data.isActive ? "Equip_Text52" : "Equip_Text51"));
  label("main.titlelabel").setStyle(Skin::text(data.isActive ? "title gold" : "title quiet"));
  child("main.stamp").setVisible(data.isActive);
  showSkill("main.skills.skillpanel1", data.skillId1, level);
  showSkill("main.skills.skillpanel2", data.skillId2, level);
}

void ActiveSuperSkillMediator::showSkill(const std::string& side, const std::string& skillId, int level) {
  const SkillPrototype& skill = world().get<PrototypeFactory>().getSkillPrototype(skillId);
  Cell& cell = view().child<Cell>(side + ".item");
  cell.setIcon(skillId);
  cell.setQuality(5);
  setText(side + ".skillname", skill.getName());
  Node& lines = view().child<ScrollView>(side + ".listview").content();
  // Lines are added below those already in the list and nothing is cleared, so each side must be
  // filled only once per popup.
  const auto add = [&](const std::string& line, const char* pattern) {
    Node& text = lines.add(child(pattern).clone());
    text.setVisible(true);
    text.as<RichText>().setText(line);
  };
  add(skill.getDesc(level), "line");
  for (const std::string& effect : skill.getEffectDescs(level)) add(effect, "gain");
  for (const std::string& effect : skill.getBattleEffectsDesc(level)) add(effect, "gain");
}

}  // namespace qel
