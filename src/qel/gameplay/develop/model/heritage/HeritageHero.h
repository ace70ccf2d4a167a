#pragma once

#include <optional>
#include <string>

#include "common/Value.h"
#include "config/RowOf.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/effect/AttrEffectFormula.h"

namespace qel {

enum class HeritageHeroState { kLock = 0, kCanActive = 1, kActive = 2 };

/// A mask that can hang in a hall. It belongs to one hero of the roster.
class HeritageHero {
 public:
  HeritageHero(World& world, std::string id);

  const std::string& getId() const { return _id; }
  /// The row of "HeritageHeroLib".
  RowOf<"HeritageHeroLib"> getConfig() const { return _config; }
  std::string getName() const;
  std::string getHeroId() const { return _config["HeroId"].text(); }
  std::string getGroup() const { return _config["Group"].text(); }
  std::string getSkillId() const { return _config["Skillid"].text(); }
  std::string getType() const { return _config["Type"].text(); }
  double getHeritageValue() const { return _config["HeritageValue"].number(); }
  /// The price of the mask, paid once.
  Amounts getPrice() const;
  /// What the hero needs before the player can buy the mask: {Star}.
  const Value& getDemand() const { return _config["Demand"]; }
  HeritageHeroState getStatus() const;
  /// What the mask gives; empty when its skill has no attributes.
  std::optional<AttrEffectFormula::AttrMap> getAttrConfig() const;

  void sync(const Value& hero) {
    _active = hero["status"].integer(_active ? 2 : 0) == static_cast<int>(HeritageHeroState::kActive);
  }

 private:
  World& _world;
  std::string _id;
  RowOf<"HeritageHeroLib"> _config;
  bool _active = false;
};

}  // namespace qel
