#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "legs/World.h"
#include "qel/gameplay/develop/model/soul/HeroSoulItem.h"

namespace qel {

/// A soul that the player did not have before has arrived.
struct SoulGained {
  std::string soulId;
};
inline constexpr Event<SoulGained> EVT_HERO_SOUL_GAINED{"EVT_HERO_SOUL_GAINED"};

/// The souls that the player owns, by id.
class HeroSoulBag {
 public:
  explicit HeroSoulBag(World& world);

  /// Null for a soul that is not owned.
  HeroSoulItem* getSoulById(std::string_view soulId) const;
  const std::map<std::string, std::unique_ptr<HeroSoulItem>, std::less<>>& getSoulList() const { return _souls; }
  std::vector<std::string> getSoulIds(const std::function<bool(const HeroSoulItem&)>& filter) const;

 private:
  void sync(const Value& souls);
  void syncDel(const Value& souls);

  World& _world;
  std::map<std::string, std::unique_ptr<HeroSoulItem>, std::less<>> _souls;
  std::vector<Connection> _connections;
};

}  // namespace qel
