/*
 * Works out the next step of a piece: its cost, the change it makes and its base attributes before
 * and after. level() follows the piece's develop stage and star() goes on until the piece has all
 * its stars. Both leave the kind at Done when no step is left, but fill the gains even then.
 */
#include "qel/gameplay/equip/controller/EquipOffer.h"

#include "config/ConfigReader.h"
#include "qel/gameplay/develop/model/equip/EquipGrowth.h"
#include "qel/gameplay/develop/model/equip/EquipStepRow.h"
#include "qel/gameplay/develop/model/equip/HeroEquip.h"

namespace qel {
namespace {

// Attributes are matched by type, not by place. One that is missing from the later list keeps its
// present number and so shows no gain.
std::vector<EquipOffer::Gain> gainsOf(World& world, const HeroEquip& equip, int star, int level,
                                      std::string_view qualityId) {
  std::vector<EquipOffer::Gain> gains;
  const auto then = HeroEquipAttribute::getAttrList(world, equip.getId(), star, level, qualityId);
  for (const auto& attr : equip.getBaseAttrList()) {
    EquipOffer::Gain gain{attr.attrType, attr.attrNum, attr.attrNum};
    for (const auto& next : then)
      if (next.attrType == attr.attrType) gain.then = next.attrNum;
    gains.push_back(gain);
  }
  return gains;
}

}  // namespace

EquipOffer EquipOffer::level(World& world, const HeroEquip& equip) {
  EquipOffer offer;
  const EquipGrowth growth(world);
  const EquipDevelopStage stage = equip.getCurDevelopStage();
  // Both start at the present state, and the stage moves one of them. A piece at level 20 is
  // compared with level 21 in the level stage, but with level 20 of the next quality in the
  // quality stage.
  int level = equip.getLevel();
  std::string qualityId = equip.getQualityId();
  if (stage == EquipDevelopStage::kLevel) {
    offer.kind = Kind::Level;
    offer.step = growth.levelStep(equip);
    offer.change = Value::map({{"level", ++level}});
  } else if (stage == EquipDevelopStage::kQuality) {
    offer.kind = Kind::Quality;
    offer.step = growth.qualityStep(equip);
    qualityId = equip.getNextQualityId();
    const auto& next = world.config().row<EquipStepRow>(qualityId);
    offer.change = Value::map({{"qualityId", qualityId}, {"quality", next.quality}});
    offer.playerLevel = next.playerLevelLimit;
  }
  offer.levelCap = world.config().row<EquipStepRow>(equip.getQualityId()).level;
  offer.gains = gainsOf(world, equip, equip.getStar(), level, qualityId);
  return offer;
}

EquipOffer EquipOffer::star(World& world, const HeroEquip& equip) {
  EquipOffer offer;
  const int star = equip.isMaxStar() ? equip.getStar() : equip.getStar() + 1;
  offer.gains = gainsOf(world, equip, star, equip.getLevel(), equip.getQualityId());
  if (equip.isMaxStar()) return offer;
  offer.kind = Kind::Star;
  offer.step = EquipGrowth(world).starStep(equip);
  offer.change = Value::map({{"star", star}});
  offer.pieceLevel = equip.getUpStarLimit()["Level"].asInt();
  return offer;
}

}  // namespace qel
