/*
 * Plays the unlock sound and shows one opened skill with its hero; when the given quality opens no
 * slot, the sound, the skill and the figure are left out.
 */
#include "qel/gameplay/hero/view/StrengthenLockSkillMediator.h"

#include "engine/widgets/Cell.h"
#include "legs/World.h"
#include "qel/gameplay/common/FittingFigure.h"
#include "qel/gameplay/develop/model/PrototypeFactory.h"
#include "qel/gameplay/develop/model/hero/HeroPrototype.h"
#include "qel/gameplay/hero/view/SkillTexts.h"
#include "qel/utils/Audio.h"

namespace qel {

void StrengthenLockSkillMediator::enterWithData(const OpenedSkill& data) {
  // Connected before the early return, so that the popup can be closed in either case.
  onTap("main.btn_ok", [this] { close(); });
  const std::string slot =
      world().get<PrototypeFactory>().getHeroPrototype(data.heroId).getSlotIdByUnLockSkill(data.quality);
  child("main.skill").setVisible(!slot.empty());
  if (slot.empty()) return;
  get<Audio>().play("Se_Effect_Unlock");
  SkillShowData skill = get<SkillSystem>().getSkillShowData(data.heroId, slot);
  // The skill is shown as open even if the data read above still calls it locked.
  skill.lock = false;
  showSkillIcon(view().child<Cell>("main.skill.item"), skill);
  setText("main.skill.name", skill.name);
  setText("main.skill.desc", skill.desc);
  child("main.stand").add(fittingFigure(data.heroId, 360, 2.0f)).play("win");
}

}  // namespace qel
