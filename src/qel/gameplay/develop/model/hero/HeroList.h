#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "legs/World.h"
#include "qel/gameplay/develop/model/hero/Hero.h"

namespace qel {

/// All heroes that the player owns, by id.
class HeroList {
 public:
  explicit HeroList(World& world);
  ~HeroList();

  /// Null when the player doesn't own the hero. The pointer stays valid as long as the HeroList exists.
  Hero* getHeroById(std::string_view id) const;
  bool hasHero(std::string_view id) const { return getHeroById(id) != nullptr; }
  const std::map<std::string, std::unique_ptr<Hero>, std::less<>>& getHeros() const { return _heroes; }
  std::vector<std::string> getOwnHeroIds() const;
  /// The ids of the player's heroes with this role, a HeroType.
  std::vector<std::string> getHeroIdsByType(std::string_view type) const;
  int getHeroCount() const { return static_cast<int>(_heroes.size()); }

 private:
  void synchronize(const Value& heroes);
  void remove(const Value& heroes);

  World& _world;
  std::map<std::string, std::unique_ptr<Hero>, std::less<>> _heroes;
  std::vector<Connection> _connections;
};

}  // namespace qel
