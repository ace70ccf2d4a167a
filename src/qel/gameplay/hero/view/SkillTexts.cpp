/*
 * Turns the data of a skill into an icon and a list of texts. The list is rebuilt on each call
 * from copies of template nodes: first the description, then the effects, and the explanations
 * last.
 */
#include "qel/gameplay/hero/view/SkillTexts.h"

#include <algorithm>

#include "engine/Pictures.h"
#include "engine/widgets/Cell.h"
#include "engine/widgets/RichText.h"
#include "engine/widgets/ScrollView.h"
#include "legs/World.h"
#include "qel/gameplay/develop/model/PrototypeFactory.h"
#include "qel/gameplay/develop/model/skill/BattleEffectTexts.h"
#include "qel/gameplay/develop/model/skill/SkillPrototype.h"

namespace qel {

void showSkillIcon(Cell& cell, const SkillShowData& skill) {
  cell.setIcon(skill.skillId);
  // The frame goes before the type: a framed passive skill gets 6, an unframed one 2. Types not
  // named here get 3.
  cell.setQuality(skill.frame ? 6 : skill.skillType == "UNIQUE" ? 5 : skill.skillType == "PASSIVE" ? 2 : 3);
  cell.setLocked(skill.lock);
  cell.setCount(skill.level > 0 ? std::to_string(skill.level) : "");
}

void showSkillTexts(const ScreenPart& part, Node& list, const SkillShowData& skill) {
  auto& scroll = list.as<ScrollView>();
  // The list may still hold the lines of another skill and be scrolled down, so it is emptied and
  // starts at the top again.
  scroll.content().removeChildren();
  scroll.scrollTo({});
  const auto add = [&](std::string_view line, const char* pattern) {
    if (line.empty()) return;
    Node& text = scroll.content().add(part.child(pattern).clone());
    text.setVisible(true);
    text.as<RichText>().setText(line);
  };
  add(skill.desc, "line");
  const SkillPrototype& prototype = part.world().get<PrototypeFactory>().getSkillPrototype(skill.skillId);
  // A skill at level 0 shows the effects of level 1. An effect that only repeats the description
  // is left out.
  for (const std::string& effect : prototype.getEffectDescs(std::max(skill.level, 1)))
    if (effect != skill.desc) add(effect, "gain");
  for (const std::string& effect : skill.battleEffectsDesc) add(effect, "gain");
  add(explainBattleEffects(part.world().strings(), skill.desc), "marks");
}

}  // namespace qel
