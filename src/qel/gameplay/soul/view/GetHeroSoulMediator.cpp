/*
 * Fills a popup with the shadow, name and effect of one soul, plays a sound and closes on the
 * button. Everything is looked up by the soul's id, so no owned soul object is needed.
 */
#include "qel/gameplay/soul/view/GetHeroSoulMediator.h"

#include "config/ConfigReader.h"
#include "engine/widgets/Cutout.h"
#include "qel/gameplay/develop/model/PrototypeFactory.h"
#include "qel/gameplay/develop/model/skill/SkillPrototype.h"
#include "qel/gameplay/develop/model/soul/HeroSoulItem.h"
#include "qel/gameplay/develop/model/soul/HeroSoulLibRow.h"
#include "qel/gameplay/soul/controller/SoulOffer.h"
#include "qel/utils/Audio.h"
#include "qel/utils/Movements.h"

namespace qel {

void GetHeroSoulMediator::enterWithData(const NewSoul& data) {
  const HeroSoulLibRow& row = world().config().row<HeroSoulLibRow>(data.soulItemId);
  const SkillPrototype& skill = world().get<PrototypeFactory>().getSkillPrototype(row.soulSkill);
  view().child<Cutout>("main.sheet.shade").setCutout(soulShade(world(), data.soulItemId));
  setText("main.name", HeroSoulItem::getName(world(), data.soulItemId));
  // The effect is described for level 1.
  setText("main.effect", skill.getDesc(1));
  onTap("main.btn_ok", [this] { close(); });
  get<Audio>().play("Se_Effect_Common_Levelup");
  // The shadow pops 0.3 seconds after the texts and the sound.
  after(0.3f, [this] { Movements::pop(child("main.sheet.shade")); });
}

}  // namespace qel
