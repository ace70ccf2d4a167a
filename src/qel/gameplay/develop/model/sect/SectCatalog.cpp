/*
 * Turns the catalog's row and the level last synced into the price, cool-down and unlocks of a
 * raise, and keeps the attribute effect in step with that level.
 */
#include "qel/gameplay/develop/model/sect/SectCatalog.h"

#include "common/Fields.h"
#include "common/Steps.h"
#include "config/Strings.h"

namespace qel {

SectCatalog::SectCatalog(World& world, RowOf<"SectCatalog"> config)
    : _world(world), _config(config), _effect(world, AttrSystemName::kSectCatalog, config["Id"].text()) {}

std::string SectCatalog::getName() const { return _world.strings().get("Sect_Text14"); }

Amounts SectCatalog::getUpgradeCostItem() const {
  Amounts costs;
  // Amounts are indexed by the current level: with two amounts, level 0 reads the first, level 1
  // the second, and level 2 runs past the end, which leaves the list empty.
  for (const Value& cost : _config["CatalogCost"].items())
    if (const std::int64_t amount = cost["amount"].at(static_cast<std::size_t>(_data.level)).integer(); amount > 0)
      costs.push_back({cost["id"].text(), amount});
  return costs;
}

SectCoolDown SectCatalog::getCDData() const {
  // Level 1 reads entry 0; at level 0 no raise has happened and the index would be negative.
  if (_data.level < 1) return {};
  return {stepAt(_config["CatalogCD"], _data.level - 1).number(),
          stepAt(_config["CatalogCDCost"], _data.level - 1).integer()};
}

std::vector<SectCatalog::Unlock> SectCatalog::getNextLevelUnlock() const {
  std::vector<Unlock> unlocks;
  for (const Value& entry : _config["UnlockPreview"].items()) {
    if (entry["Level"].integer() != _data.level + 1) continue;
    for (const char* type : {"System", "Posture"})
      for (const Value& id : entry[type].items()) unlocks.push_back({id.text(), type});
  }
  return unlocks;
}

std::optional<AttrEffectFormula::AttrMap> SectCatalog::getAttrMap() const {
  return AttrEffectFormula::getAttrMapByEffectId(_world.config(), _config["Attr"].text(), _data.level);
}

void SectCatalog::sync(const Value& catalog) {
  _data = readFields<Data>(catalog);
  // An effect set by an earlier sync has to go when the level is back at 0.
  if (_data.level <= 0 || !_config.has("Attr")) return _effect.removeEffect();
  _effect.refreshEffect({{_config["Attr"].text(), _data.level}});
}

}  // namespace qel
