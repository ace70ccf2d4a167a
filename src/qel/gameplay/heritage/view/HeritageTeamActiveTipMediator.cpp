#include "qel/gameplay/heritage/view/HeritageTeamActiveTipMediator.h"

#include <algorithm>

#include "common/Number.h"
#include "config/ConfigReader.h"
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
  const int level = skill.getLevel();
  row.child<Label>("level").setText(level == 0         ? text("Heritage_Array2")
                                    : !entry.numEngouh ? text("Heritage_Array3")
                                                       : text("Sect_Text_32", Value::map({{"level", level}})));
  row.child<Label>("level").setStyle(Skin::text(level > 0 && entry.numEngouh ? "small gold left" : "small bad left"));
  row.child<Label>("effect").setText(
      world().get<PrototypeFactory>().getSkillPrototype(skill.getSkillId()).getDesc(std::max(level, 1)));

  // Whoever has only a second flag of the skill counts in part; several flags count for more.
  const Value& second = world().config().constant("HeritageSkill_SecondTag");
  const double share = world().config().constant("HeritageSkill_Percent").number();
  for (const std::string& id : team.heroes) {
    int flags = 0, mark = 0;
    for (const std::string& flag : skill.getTag()) {
      if (!(team.hasFlag ? team.hasFlag(id, flag) : hasHeritageFlag(world(), id, flag))) continue;
      const auto& parts = second.items();
      if (++flags == 1)
        mark = std::ranges::any_of(parts, [&](const Value& one) { return one.view() == flag; }) ? 1 : 0;
      else
        mark = 2;
    }
    if (flags == 0) continue;
    Node& head = row.child("heads").add(makePortrait(id, 52));
    if (mark == 0) continue;
    const double counts = mark == 2 ? 1 + share : share;
    onTap(head, [this, counts] {
      showTip(text("HeroPotential_Half", Value::map({{"percent", numberText(counts * 100) + "%"}})));
    });
  }
}

}  // namespace qel
