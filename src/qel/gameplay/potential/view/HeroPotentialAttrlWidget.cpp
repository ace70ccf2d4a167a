/*
 * Fills the card of one potential and words what its breakthrough brings. refreshView writes the
 * name, the level, the bar and the break text from the potential it is handed, and calls
 * showAttribute for attack, defence and health, whose figures attributeAt takes from the effects
 * of the level-up skill. potentialBreakText stands outside the class, so that the preview and
 * success popups show the same sentence as the card. The widget remembers only the hero's id,
 * which a tap on the break area passes on, so refreshView has to run before such a tap can open
 * the right hero.
 */
#include "qel/gameplay/potential/view/HeroPotentialAttrlWidget.h"

#include "config/ConfigReader.h"
#include "engine/Pictures.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/develop/model/PrototypeFactory.h"
#include "qel/gameplay/develop/model/effect/AttrEffectFormula.h"
#include "qel/gameplay/develop/model/effect/AttrType.h"
#include "qel/gameplay/develop/model/hero/HeroBaseRow.h"
#include "qel/gameplay/develop/model/potential/HeroPotential.h"
#include "qel/gameplay/develop/model/skill/SkillPrototype.h"
#include "qel/gameplay/potential/api.h"
#include "qel/utils/Movements.h"

namespace qel {
namespace {

/// How much of an attribute a potential gives at a level.
double attributeAt(World& world, const HeroPotential& potential, std::string_view type, int level) {
  const auto ids = world.get<PrototypeFactory>().getSkillPrototype(potential.getLevelUpSkill()).getAttrEffectIds(level);
  // A level without attribute effects counts as 0. Past this point the list has a first entry, and
  // only that one is read.
  if (ids.empty()) return 0;
  const auto numbers = AttrEffectFormula::getAttrMapByEffectId(world.config(), ids.front(), level);
  return numbers ? numbers->attrMap[type] : 0;
}

/// The name of the skill that this potential also improves once it is broken through; "" for none. The second potential
/// belongs to the first skill in the hero's row, the third to the second.
std::string improvedSkill(World& world, const HeroPotential& potential) {
  if (potential.getIndex() < 2) return {};
  // Index 2 gives place 0, index 3 place 1. The return above keeps the subtraction from going
  // below 0, which would turn into a huge std::size_t.
  const auto place = static_cast<std::size_t>(potential.getIndex() - 2);
  const Value& skillId = world.config().row<HeroBaseRow>(potential.getConfig()["HeroId"].view()).skill.at(place);
  if (skillId.isNull()) return {};
  const SkillPrototype& skill = world.get<PrototypeFactory>().getSkillPrototype(skillId.text());
  // An empty BreakDesc means that there is nothing to tell about the skill, so its name is held
  // back and potentialBreakText uses the plain effect.
  return skill.getConfig()["BreakDesc"].view().empty() ? std::string() : skill.getName();
}

}  // namespace

// Takes the first effect description of the break skill at level 1, and joins it with the name of
// the improved skill if there is one. A text chosen by break type is used only when the break
// skill has no descriptions, and then the skill name is left out.
std::string potentialBreakText(const Actor& actor, const HeroPotential& potential) {
  const SkillPrototype& skill = actor.world().get<PrototypeFactory>().getSkillPrototype(potential.getBreakSkill());
  const auto effects = skill.getEffectDescs(1);
  const std::string skillName = improvedSkill(actor.world(), potential);
  if (!effects.empty())
    return skillName.empty()
               ? effects.front()
               : actor.text("HeroPotential_BetterCard", Value::map({{"effect", effects.front()}, {"card", skillName}}));
  switch (potential.getBreakType()) {
    case PotentialBreakType::KAttrAdd:
      return actor.text("HeroPotential_Effect1");
    case PotentialBreakType::KFightBreak:
      return actor.text("HeroPotential_Effect3");
    case PotentialBreakType::KSpecialAdd:
      return actor.text("HeroPotential_Effect4");
    default:
      return actor.text("HeroPotential_Effect2");
  }
}

HeroPotentialAttrlWidget::HeroPotentialAttrlWidget(Client& client, Node& view) : BaseWidget(client, view) {
  // The lambda reads _heroId at the moment of the tap, so the preview follows the latest
  // refreshView.
  for (const char* place : {"break", "break.viewbtn"})
    onTap(place, [this] { popup(kHeroPotentialBreakPreviewView, {_heroId}); });
  setClickEnv("potentialAttr.show_view", "break.viewbtn");
}

void HeroPotentialAttrlWidget::refreshView(const HeroPotential& potential, const std::string& heroId) {
  _heroId = heroId;
  const int most = potential.getMaxlv();
  const Value& names = world().config().constant("HeroPotential_StageName");
  // Potentials count from 1 and the list of names from 0: potential 1 takes entry 0.
  setText("head.name", text(names.at(static_cast<std::size_t>(potential.getIndex() - 1)).view()));
  setText("head.plaque.level", std::to_string(potential.getLv()));
  setText("head.plaque.most", "/" + std::to_string(most));
  Bar& bar = view().child<Bar>("bar");
  bar.setSteps(most);
  // The casts keep the fraction: level 3 of 8 fills 37.5 percent of the bar.
  bar.setPercent(100 * static_cast<float>(potential.getLv()) / static_cast<float>(most));
  showAttribute("attack", HeroAttributeType::kAttack, potential);
  showAttribute("defence", HeroAttributeType::kDefense, potential);
  showAttribute("health", HeroAttributeType::kHp, potential);

  const PotentialState state = potential.getState();
  child("break").setVisible(potential.getBreaKOpenStatus() == 1);
  // Every state besides kSucc and kBreak gets the same text, a locked potential included.
  setText("break.when", text(state == PotentialState::kSucc    ? "HeroPotential_Promote4"
                             : state == PotentialState::kBreak ? "HeroPotential_Promote3"
                                                               : "HeroPotential_Promote2",
                             Value::map({{"level", most}})));
  setText("break.what", potentialBreakText(*this, potential));
}

void HeroPotentialAttrlWidget::showAttribute(const char* line, std::string_view type, const HeroPotential& potential) {
  const std::string path = line;
  const double now = attributeAt(world(), potential, type, potential.getLv());
  // Starting a potential gives nothing yet.
  const bool more = potential.getLv() < potential.getMaxlv() && potential.getState() != PotentialState::kCanUnLock;
  // Looks up the level above only if there is one to gain, so the lookup never goes past
  // getMaxlv(). Otherwise the value stays at the present one, in a label that is hidden below.
  const double then = more ? attributeAt(world(), potential, type, potential.getLv() + 1) : now;
  // The cast drops fractions, so 12.9 is passed on as 12. An attribute that gives nothing shows a
  // text instead of a number.
  setText(path + ".now", now > 0 ? GameStyle::changeText(static_cast<std::int64_t>(now)) : text("HeroPotential_UI3"));
  child(path + ".arrow").setVisible(more);
  child(path + ".then").setVisible(more);
  setText(path + ".then", GameStyle::changeText(static_cast<std::int64_t>(then)));
}

// Only moves the nodes. The new figures come from refreshView, and all three attribute lines pop
// whether or not their values have changed.
void HeroPotentialAttrlWidget::refreshPotentialLv() {
  for (const char* risen : {"head.plaque", "attack", "defence", "health"}) Movements::pop(child(risen));
}

}  // namespace qel
