/*
 * Keeps the owned souls in step with the "develop.souls" part of the player's data. A change
 * creates or updates items, a deletion erases them, and both end by clearing the attribute flag of
 * EffectManager. The lookups read the same map, which stays the owner of each item.
 */
#include "qel/gameplay/develop/model/soul/HeroSoulBag.h"

#include "common/Log.h"
#include "config/ConfigReader.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/develop/model/effect/EffectManager.h"
#include "qel/gameplay/develop/model/soul/HeroSoulLibRow.h"

namespace qel {

HeroSoulBag::HeroSoulBag(World& world) : _world(world) {
  auto& player = world.get<PlayerSync>();
  _connections.push_back(player.onChange("develop.souls", [this](const Value& souls) { sync(souls); }));
  _connections.push_back(player.onDelete("develop.souls", [this](const Value& souls) { syncDel(souls); }));
}

void HeroSoulBag::sync(const Value& souls) {
  for (const auto& [id, data] : souls.members()) {
    if (!_world.config().find<HeroSoulLibRow>(id)) {
      Log("develop").error("The player's data names an unknown soul: {}", id);
      continue;
    }
    // A missing key gets a null pointer here, which marks the soul as new.
    auto& soul = _souls[std::string(id)];
    const bool isNew = !soul;
    if (isNew) soul = std::make_unique<HeroSoulItem>(_world, std::string(id));
    soul->synchronize(data);
    // Sent after the item is stored and synchronized, so a listener can already find the soul at
    // its level.
    if (isNew) _world.dispatch(EVT_HERO_SOUL_GAINED, {std::string(id)});
  }
  _world.get<EffectManager>().clearAttrFlag();
}

void HeroSoulBag::syncDel(const Value& souls) {
  // Only a mark of 1 deletes. Erasing destroys the item, so a pointer from getSoulById must not be
  // kept beyond this.
  for (const auto& [id, mark] : souls.members())
    if (const auto found = _souls.find(id); found != _souls.end() && mark.number() == 1) _souls.erase(found);
  _world.get<EffectManager>().clearAttrFlag();
}

HeroSoulItem* HeroSoulBag::getSoulById(std::string_view soulId) const {
  const auto found = _souls.find(soulId);
  return found == _souls.end() ? nullptr : found->second.get();
}

std::vector<std::string> HeroSoulBag::getSoulIds(const std::function<bool(const HeroSoulItem&)>& filter) const {
  std::vector<std::string> ids;
  for (const auto& [id, soul] : _souls)
    if (filter(*soul)) ids.push_back(id);
  return ids;
}

}  // namespace qel
