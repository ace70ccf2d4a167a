#include "qel/gameplay/develop/model/sect/SectCatalog.h"

#include <algorithm>

namespace qel {

SectCatalog::SectCatalog(World& world, const Value& config)
    : _config(config), _effect(world, AttrSystemName::kSectCatalog, config["Id"].text()) {}

int SectCatalog::getMaxLevel() const {
  std::size_t steps = 0;
  for (const Value& cost : _config["CatalogCost"].items()) steps = std::max(steps, cost["amount"].size());
  return static_cast<int>(steps);
}

Amounts SectCatalog::getUpgradeCostItem() const {
  Amounts costs;
  for (const Value& cost : _config["CatalogCost"].items())
    if (const std::int64_t amount = cost["amount"].at(static_cast<std::size_t>(_level)).integer(); amount > 0)
      costs.push_back({cost["id"].text(), amount});
  return costs;
}

std::vector<SectCatalog::Unlock> SectCatalog::getNextLevelUnlock() const {
  std::vector<Unlock> unlocks;
  for (const Value& entry : _config["UnlockPreview"].items()) {
    if (entry["Level"].integer() != _level + 1) continue;
    for (const char* type : {"System", "Posture"})
      for (const Value& id : entry[type].items()) unlocks.push_back({id.text(), type});
  }
  return unlocks;
}

void SectCatalog::sync(const Value& catalog) {
  _level = static_cast<int>(catalog["level"].integer(_level));
  if (_config.has("Attr")) _effect.refreshEffect({{_config["Attr"].text(), _level}});
  _effect.rCreateEffect();
}

}  // namespace qel
