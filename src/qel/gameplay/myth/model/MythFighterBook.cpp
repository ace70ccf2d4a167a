/*
 * Owns the run's fighters by id, creates them from config when the server first names them, and
 * answers questions about the team and the chief from their synced state.
 */
#include "qel/gameplay/myth/model/MythFighterBook.h"

#include <utility>

#include "config/ConfigReader.h"
#include "legs/World.h"
#include "qel/gameplay/myth/model/MythEnemyRow.h"

namespace qel {

const RowKind MythEnemyRow::kTable = readRows<MythEnemyRow>("MythEnemy");

void MythFighterBook::sync(const Value& heroes) {
  for (const auto& [id, record] : heroes.members()) {
    // A new id gets an empty pointer here, filled on the next line. A known fighter is updated in
    // place, so pointers to him stay valid.
    std::unique_ptr<MythFighter>& fighter = _fighters[std::string(id)];
    if (!fighter) fighter = std::make_unique<MythFighter>(_world.config().row<"MythEnemy">(id), std::string(id));
    fighter->sync(record);
  }
}

MythFighter* MythFighterBook::getFighterById(std::string_view id) const {
  const auto found = _fighters.find(id);
  return found == _fighters.end() ? nullptr : found->second.get();
}

std::vector<std::string> MythFighterBook::getFighterList() const {
  std::vector<std::string> ids;
  for (const auto& [id, fighter] : _fighters) ids.push_back(id);
  return ids;
}

double MythFighterBook::getCombat(const std::map<int, std::string>& team) const {
  double combat = 0;
  // Ids without a fighter are skipped. Combat 100 with health left and 200 with none give 100.
  for (const auto& [place, id] : team)
    if (const MythFighter* fighter = getFighterById(id); fighter && fighter->getHp() > 0)
      combat += fighter->getCombat();
  return combat;
}

std::string MythFighterBook::getMainHeroId() const {
  // The map is sorted by id, so "first" means the lowest id as text.
  for (const auto& [id, fighter] : _fighters)
    if (fighter->getIsChief()) return fighter->getHeroId();
  return _fighters.empty() ? "H001" : _fighters.begin()->second->getHeroId();
}

}  // namespace qel
