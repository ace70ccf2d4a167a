/*
 * Fills the popup after an awakening, with the level before on the left and the level reached on
 * the right. One lambda draws either side from its level alone. The effect text below is that of
 * the level reached, and a moment later the right side pops.
 */
#include "qel/gameplay/equip/view/EquipEvolveSuccMediator.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "engine/Pictures.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/develop/EquipSystem.h"
#include "qel/gameplay/develop/model/effect/AttrEffectFormula.h"
#include "qel/gameplay/develop/model/equip/HeroEquip.h"
#include "qel/gameplay/develop/model/hero/Relation.h"
#include "qel/utils/Audio.h"
#include "qel/utils/Movements.h"

namespace qel {

void EquipEvolveSuccMediator::enterWithData(const EquipEvolved& data) {
  const HeroEquip* equip = get<EquipSystem>().getEquipById(data.heroId, data.equipId);
  // Without the piece there is nothing to show. The close is put off with after(0), so that it
  // doesn't happen in the middle of entering.
  if (!equip) return after(0, [this] { close(); });
  const auto bond = world().config().row<"HeroRelation">(equip->getRelationId());
  const auto picture = [&](const char* side, int level) {
    // Level 0 is the look before any awakening. All higher levels share one awakened picture.
    const Value& looks = (level > 0 ? equip->getConfig()["AwakenEquipIcon"] : equip->getConfig()["EquipIcon"]);
    view().child<Sprite>(std::string("main.") + side + ".picture").setPicture(Pictures::icon(looks.at(1).text(), 110));
    // The first awakening renames the piece, later ones only the bond.
    setText(std::string("main.") + side + ".name", data.relationLevel == 1
                                                       ? HeroEquip::getName(world(), equip->getId(), level)
                                                       : Relation::getName(world(), level, bond));
  };
  // Reaching level 1 compares 0 with 1, and the left picture is grey. Reaching level 3 compares 2
  // with 3, both in full colour.
  picture("left", data.relationLevel - 1);
  child("main.left.picture").setGray(data.relationLevel <= 1);
  picture("right", data.relationLevel);
  // Levels above "EffectLevel" show the text of that level: with an "EffectLevel" of 4, level 5
  // shows the text of 4.
  const int shown = std::min(data.relationLevel, bond["EffectLevel"].asInt());
  setText("main.effect", Relation::getShortEffectDesc(world(), shown, bond));
  onTap("main.btn_ok", [this] { close(); });
  get<Audio>().play("Se_Effect_Common_Levelup");
  after(0.4f, [this] { Movements::pop(child("main.right")); });
}

}  // namespace qel
