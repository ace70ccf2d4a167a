/*
 * Fills a panel with a skill's icon, name and description at the given level, plus a second text
 * derived from that description. The panel shows itself only for skills that have a SkillRow.
 */
#include "qel/battle/view/BattleSkillInfoWidget.h"

#include "config/ConfigReader.h"
#include "engine/Pictures.h"
#include "engine/widgets/Sprite.h"
#include "legs/World.h"
#include "qel/gameplay/develop/model/PrototypeFactory.h"
#include "qel/gameplay/develop/model/skill/BattleEffectTexts.h"
#include "qel/gameplay/develop/model/skill/SkillPrototype.h"
#include "qel/gameplay/develop/model/skill/SkillRow.h"

namespace qel {

void BattleSkillInfoWidget::show(std::string_view skill, int level, int recipe) {
  const bool known = world().config().find<SkillRow>(skill) != nullptr;
  // A record may name a skill that our tables don't have.
  setVisible(known);
  // Leaves before the factory is asked for a skill without a row; the old texts stay, but hidden.
  if (!known) return;
  const SkillPrototype& prototype = world().get<PrototypeFactory>().getSkillPrototype(std::string(skill));
  view().child<Sprite>("icon").setPicture(Pictures::icon(skill, 40));
  setText("name", prototype.getName());
  const std::string desc = prototype.getDesc(level);
  std::string marks = explainBattleEffects(world().strings(), desc);
  // Recipe 0 adds nothing; recipe 3 adds a line naming "Battle_Recipe_3", after a line break only
  // if text precedes it.
  if (recipe > 0)
    marks += (marks.empty() ? "" : "\n") +
             text("Battle_Recipe_Star", Value::map({{"name", text("Battle_Recipe_" + std::to_string(recipe))}}));
  setRichText("desc", desc);
  setRichText("marks", marks);
  child("marks").setVisible(!marks.empty());
}

}  // namespace qel
