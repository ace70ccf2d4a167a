/*
 * Fills a popup with one relation: its icon, its name at the current level, and a row with the
 * effect of each level.
 */
#include "qel/gameplay/chat/view/RelationInfoTipMediator.h"

#include "config/ConfigReader.h"
#include "engine/Pictures.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/develop/model/hero/Relation.h"

namespace qel {

void RelationInfoTipMediator::enterWithData(const RelationInfo& data) {
  const auto config = world().config().row<"HeroRelation">(data.id);
  view().child<Sprite>("main.icon").setPicture(Pictures::get(config["Icon"].text()));
  setText("main.name", Relation::getName(world(), data.level, config));
  // Levels run from 1 up to and including EffectLevel. At level 2 of 4, rows 1 and 2 are opaque
  // and marked as reached, while 3 and 4 are dimmed. Rows are added without clearing, so a second
  // call would double them.
  for (int level = 1; level <= config["EffectLevel"].asInt(); ++level) {
    Node& row = child("main.levels").add(child("level").clone());
    row.child("reached").setVisible(level <= data.level);
    row.child("ahead").setVisible(level > data.level);
    row.setOpacity(level <= data.level ? 255 : 130);
    row.child<Label>("effect").setText(Relation::getShortEffectDesc(world(), level, config));
  }
}

}  // namespace qel
