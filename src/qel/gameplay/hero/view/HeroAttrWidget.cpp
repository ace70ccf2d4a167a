/*
 * Shows four attributes of a hero with the gains of a next step. The constructor sets icons and
 * names once, and show() writes the numbers. It keeps them in `_shown`, so that the next call can
 * count up from them, unless forget() was called in between.
 */
#include "qel/gameplay/hero/view/HeroAttrWidget.h"

#include "engine/Pictures.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/common/CombatChangeWidget.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/develop/model/effect/AttrType.h"

namespace qel {

HeroAttrWidget::HeroAttrWidget(Client& client, Node& view) : BaseWidget(client, view) {
  // Ties each tile's node name to its icon and attribute. show() uses the same node names, so a
  // renamed tile must change in both places.
  constexpr struct {
    const char* tile;
    const char* icon;
    std::string_view attribute;
  } kTiles[] = {{"health", "health", HeroAttributeType::kHp},
                {"attack", "sword", HeroAttributeType::kAttack},
                {"defence", "armour", HeroAttributeType::kDefense},
                {"critical", "hitOne", HeroAttributeType::kCritRate}};
  for (const auto& tile : kTiles) {
    const std::string path = tile.tile;
    this->view().child<Sprite>(path + ".icon").setPicture(Pictures::icon(tile.icon, 32));
    setText(path + ".name", HeroAttrTypeConfig::getAttName(world().strings(), tile.attribute));
  }
  // The full name of this attribute is too long.
  setText("critical.name", text("Hero_Critical"));
}

void HeroAttrWidget::show(const HeroNumbers& now, const HeroNumbers* next) {
  // On the first call, or after forget(), the count starts at the present value, so nothing
  // appears to grow.
  const HeroNumbers before = _hasShown ? _shown : now;
  const HeroNumbers then = next ? *next : now;
  // When numbers are long, there is only room for the icons.
  const bool named = then.health <= now.health || now.health < 10'000;
  for (const char* tile : {"health", "attack", "defence", "critical"})
    child(std::string(tile) + ".name").setVisible(named);
  showTile("health", before.health, now.health, then.health - now.health);
  showTile("attack", before.attack, now.attack, then.attack - now.attack);
  showTile("defence", before.defence, now.defence, then.defence - now.defence);
  // Critical rate is a percentage: it is written at once, without counting up, and never shows a
  // gain.
  setText("critical.number", HeroAttrTypeConfig::changePercentAttrNumStr(HeroAttributeType::kCritRate, now.critical));
  child("critical.gain").setVisible(false);
  _shown = now;
  _hasShown = true;
}

void HeroAttrWidget::showTile(const char* name, std::int64_t before, std::int64_t now, std::int64_t gain) {
  const std::string tile = name;
  countUp(label(tile + ".number"), before, now);
  // A null `next` ends up here as a gain of 0, which hides the node just as a loss would.
  child(tile + ".gain").setVisible(gain > 0);
  setText(tile + ".gain", GameStyle::changeText(gain));
}

}  // namespace qel
