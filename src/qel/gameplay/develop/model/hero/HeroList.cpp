/*
 * Mirrors the player's "develop.heroes" data as Hero objects. Changes create or update heroes,
 * deletions reset them, and the lookups read the resulting map. No entry is erased from the map,
 * which is what keeps the pointers handed out valid.
 */
#include "qel/gameplay/develop/model/hero/HeroList.h"

#include "common/Log.h"
#include "config/ConfigReader.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/develop/model/hero/HeroBaseRow.h"

namespace qel {

HeroList::HeroList(World& world) : _world(world) {
  auto& player = world.get<PlayerSync>();
  _connections.push_back(player.onChange("develop.heroes", [this](const Value& heroes) { synchronize(heroes); }));
  _connections.push_back(player.onDelete("develop.heroes", [this](const Value& heroes) { remove(heroes); }));
}

HeroList::~HeroList() = default;

void HeroList::synchronize(const Value& heroes) {
  for (const auto& [id, data] : heroes.members()) {
    if (!data.isMap()) continue;
    auto known = _heroes.find(id);
    if (known == _heroes.end()) {
      // The config is checked before the Hero is made, so an id without a row is logged and
      // skipped while the other heroes are still updated.
      if (!_world.config().find<HeroBaseRow>(id)) {
        Log("develop").error("The player's data names an unknown hero: {}", id);
        continue;
      }
      known = _heroes.emplace(std::string(id), std::make_unique<Hero>(_world, std::string(id))).first;
    }
    known->second->synchronize(data);
  }
}

// A hero is reset to what PlayerSync holds for it, not to the contents of the mark. Marks that
// aren't maps and heroes that aren't in the list are passed over.
void HeroList::remove(const Value& heroes) {
  const Value& remaining = _world.get<PlayerSync>().part("develop.heroes");
  for (const auto& [id, mark] : heroes.members())
    if (Hero* hero = getHeroById(id); hero && mark.isMap()) hero->reset(remaining[id]);
}

Hero* HeroList::getHeroById(std::string_view id) const {
  const auto found = _heroes.find(id);
  return found == _heroes.end() ? nullptr : found->second.get();
}

std::vector<std::string> HeroList::getOwnHeroIds() const {
  std::vector<std::string> ids;
  for (const auto& [id, hero] : _heroes) ids.push_back(id);
  return ids;
}

std::vector<std::string> HeroList::getHeroIdsByType(std::string_view type) const {
  std::vector<std::string> ids;
  for (const auto& [id, hero] : _heroes)
    if (hero->getType() == type) ids.push_back(id);
  return ids;
}

}  // namespace qel
