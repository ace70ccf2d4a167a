#include "qel/gameplay/heritage/view/HeritageSkillTipMediator.h"

#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"
#include "qel/gameplay/develop/model/PrototypeFactory.h"
#include "qel/gameplay/develop/model/skill/SkillPrototype.h"

namespace qel {

void HeritageSkillTipMediator::enterWithData(const HallSlot& data) {
  const HeritageHallModel* hall = get<HeritageSystem>().getHallById(data.hallId);
  if (!hall) return after(0, [this] { close(); });
  const HeritageHallSkill& skill = hall->getSkill();
  const SkillPrototype& prototype = world().get<PrototypeFactory>().getSkillPrototype(skill.getSkillId());
  setText("main.name", skill.getName());
  for (int level = 1; level <= skill.getMaxLevel(); ++level) {
    Node& line = view().child<ScrollView>("main.levels").content().add(child("level").clone()).setVisible(true);
    line.child("tick").setVisible(level <= skill.getLevel());
    line.child("lock").setVisible(level > skill.getLevel());
    line.child<Label>("number").setText(text("Hero_LevelNum", Value::map({{"level", level}})));
    line.child<Label>("text").setText(prototype.getDesc(level));
  }
}

}  // namespace qel
