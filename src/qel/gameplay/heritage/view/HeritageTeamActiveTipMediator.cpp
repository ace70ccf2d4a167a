/*
 * Fills a popup with one row for each hall skill that the caller lists for a team. Each row joins
 * the skill's current level and description from HeritageSystem with the caller's word on whether
 * it is active, then adds portraits of the heroes whom the skill helps.
 */
#include "qel/gameplay/heritage/view/HeritageTeamActiveTipMediator.h"

#include <algorithm>

#include "common/Number.h"
#include "engine/Figure.h"
#include "engine/widgets/Cell.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"
#include "qel/gameplay/develop/model/PrototypeFactory.h"
#include "qel/gameplay/develop/model/skill/SkillPrototype.h"

namespace qel {

void HeritageTeamActiveTipMediator::enterWithData(const HeritageTeam& data) {
  Node& list = view().child<ScrollView>("main.skills").content();
  for (const HeritageTeam::Row& entry : data.list)
    showSkill(list.add(child("skill").clone()).setVisible(true), entry, data);
}

void HeritageTeamActiveTipMediator::showSkill(Node& row, const HeritageTeam::Row& entry, const HeritageTeam& team) {
  const HeritageHallSkill& skill = get<HeritageSystem>().getHallById(entry.hallId)->getSkill();
  Cell& cell = row.child<Cell>("item");
  cell.setIcon(skill.getId());
  cell.setQuality(5);
  row.child("item").setGray(!entry.active);
  row.child<Label>("name").setText(skill.getName());
  row.child<Label>("name").setStyle(Skin::text(entry.active ? "heading 22 left" : "heading 22 quiet left"));
  const int level = skill.getLevel();
  // Level 0 is tested first, so a skill without a level says so even when the team also lacks
  // heroes.
  row.child<Label>("level").setText(level == 0         ? text("Heritage_Array2")
                                    : !entry.numEngouh ? text("Heritage_Array3")
                                                       : text("Sect_Text_32", Value::map({{"level", level}})));
  row.child<Label>("level").setStyle(Skin::text(level > 0 && entry.numEngouh ? "small gold left" : "small bad left"));
  // A skill at level 0 is described as it would be at level 1.
  row.child<Label>("effect").setText(
      world().get<PrototypeFactory>().getSkillPrototype(skill.getSkillId()).getDesc(std::max(level, 1)));

  for (const std::string& id : team.heroes) {
    const double share = skill.factorFor([&](const std::string& flag) {
      // A team may bring its own flag test; without one, the hero's flags are looked up in the
      // world.
      return team.hasFlag ? team.hasFlag(id, flag) : hasHeritageFlag(world(), id, flag);
    });
    if (share == 0) continue;
    Node& head = row.child("heads").add(makePortrait(id, 52));
    // A hero with no share gets no portrait, and one with a full share needs no explanation. A
    // share of 0.5 makes the portrait answer a tap with 50%.
    if (share != 1)
      onTap(head, [this, share] {
        showTip(text("HeroPotential_Half", Value::map({{"percent", numberText(share * 100) + "%"}})));
      });
  }
}

}  // namespace qel
