/*
 * Works out the next step for a piece of equipment and compares its attributes before and after.
 * The stage decides whether the level or the cut moves on, never both.
 */
#include "qel/gameplay/hero/controller/EquipOffer.h"

#include "config/ConfigReader.h"
#include "qel/gameplay/develop/model/equip/EquipGrowth.h"
#include "qel/gameplay/develop/model/equip/HeroEquip.h"

namespace qel {

EquipOffer EquipOffer::of(World& world, const HeroEquip& equip) {
  EquipOffer offer;
  const EquipGrowth growth(world);
  const EquipDevelopStage stage = equip.getCurDevelopStage();
  int level = equip.getLevel();
  std::string cut = equip.getQualityId();
  if (stage == EquipDevelopStage::kLevel) {
    offer.kind = Kind::Level;
    offer.step = growth.levelStep(equip);
    ++level;
  } else if (stage == EquipDevelopStage::kQuality) {
    offer.kind = Kind::Quality;
    offer.step = growth.qualityStep(equip);
    // Moves to the next cut at the same level, so the gains below show what the cut alone adds.
    cut = equip.getNextQualityId();
    offer.playerLevel =
        static_cast<int>(world.config().getDataByNameIdAndKey("HeroEquipQuality", cut, "PlayerLevelLimit").integer());
  }
  offer.levelCap = static_cast<int>(equip.getQualityConfig()["Level"].integer());
  const auto then = HeroEquipAttribute::getAttrList(world, equip.getId(), equip.getStar(), level, cut);
  for (const auto& attr : equip.getBaseAttrList()) {
    // Starts with no gain, so an attribute that is missing from the next list keeps its present
    // number.
    Gain gain{attr.attrType, attr.attrNum, attr.attrNum};
    for (const auto& next : then)
      if (next.attrType == attr.attrType) gain.then = next.attrNum;
    offer.gains.push_back(gain);
  }
  return offer;
}

}  // namespace qel
