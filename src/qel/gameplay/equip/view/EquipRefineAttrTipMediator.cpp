/*
 * Fills a popup with one row, icon and name, for each kind of attribute listed in the
 * configuration for the piece's type.
 */
#include "qel/gameplay/equip/view/EquipRefineAttrTipMediator.h"

#include "config/ConfigReader.h"
#include "engine/Pictures.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/common/AttrIcon.h"
#include "qel/gameplay/common/EquipRefineConfig.h"
#include "qel/gameplay/develop/EquipSystem.h"
#include "qel/gameplay/develop/model/effect/AttrType.h"
#include "qel/gameplay/develop/model/equip/HeroEquip.h"

namespace qel {

void EquipRefineAttrTipMediator::enterWithData(const EquipPiece& data) {
  const HeroEquip* equip = get<EquipSystem>().getEquipById(data.heroId, data.equipId);
  // The ids may name no piece; the popup then closes before anything is read from it.
  if (!equip) return after(0, [this] { close(); });
  const Value& byType = world().config().constant("HeroEquipRefine_AttrCatalog");
  // Two lookups: the catalogue holds names of further constants, and those hold the lists. Piece
  // types count from 1, so type 1 reads entry 0.
  const Value& types = world().config().constant(byType.at(static_cast<std::size_t>(equip->getType() - 1)).view());
  for (const Value& type : types.items()) {
    Node& row = child("main.types").add(child("type").clone()).setVisible(true);
    row.child<Sprite>("icon").setPicture(Pictures::icon(attrIcon(type.view()), 34));
    auto& name = row.child<Label>("name");
    // Attack may come as a number or as a share; both are called Attack.
    const bool share = HeroAttrTypeConfig::isAttPercentType(type.view());
    name.setText(HeroAttrTypeConfig::getAttName(world().strings(), type.view()) + (share ? " %" : ""));
    EquipRefineConfig::setAttrTypeColotStyle(name, EquipRefineAttrShowType::kNormal);
  }
}

}  // namespace qel
