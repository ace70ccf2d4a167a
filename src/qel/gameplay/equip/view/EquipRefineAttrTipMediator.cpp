#include "qel/gameplay/equip/view/EquipRefineAttrTipMediator.h"

#include "config/ConfigReader.h"
#include "engine/widgets/Label.h"
#include "qel/gameplay/common/EquipRefineConfig.h"
#include "qel/gameplay/develop/EquipSystem.h"
#include "qel/gameplay/develop/model/effect/AttrType.h"
#include "qel/gameplay/develop/model/equip/HeroEquip.h"

namespace qel {

void EquipRefineAttrTipMediator::enterWithData(const EquipPiece& data) {
  const HeroEquip* equip = get<EquipSystem>().getEquipById(data.heroId, data.equipId);
  if (!equip) return after(0, [this] { close(); });
  const Value& byType = world().config().constant("HeroEquipRefine_AttrCatalog");
  const Value& types = world().config().constant(byType.at(static_cast<std::size_t>(equip->getType() - 1)).view());
  for (const Value& type : types.items()) {
    auto& name = static_cast<Label&>(child("main.types").add(child("type").clone()).setVisible(true));
    name.setText(HeroAttrTypeConfig::getAttName(world().strings(), type.view()));
    EquipRefineConfig::setAttrTypeColotStyle(name, EquipRefineAttrShowType::kNormal);
  }
}

}  // namespace qel
