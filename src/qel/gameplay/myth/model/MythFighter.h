#pragma once

#include <string>

#include "common/Value.h"
#include "config/RowOf.h"

namespace qel {

/// A fighter of the player's in a run: one of his own heroes, or one that the map lends.
class MythFighter {
 public:
  MythFighter(RowOf<"MythEnemy"> config, std::string id);
  /// Updates what `data` contains. A chief stays the chief.
  void sync(const Value& data);

  const std::string& getId() const { return _id; }
  const std::string& getHeroId() const { return _heroId; }
  bool getIsChief() const { return _isChief; }
  double getHp() const { return _hp; }
  double getMaxHp() const { return _maxHp; }
  /// The share of full health, from 0 to 1.
  double getHpRate() const { return _maxHp > 0 ? _hp / _maxHp : 0; }
  /// The fighter's rage.
  double getRp() const { return _rp; }
  double getCombat() const { return _combat; }
  int getTeamIndex() const { return _teamIndex; }
  /// {souls, soulIds, star, attrRateStar}: what the fighter inherits from the player's own hero. A lent fighter has
  /// {awakenUnique} once the map has awakened his unique skill, and null until then.
  const Value& getInheritInfo() const { return _inheritInfo; }
  RowOf<"MythEnemy"> getConfig() const { return _config; }

 private:
  std::string _id, _heroId;
  RowOf<"MythEnemy"> _config;
  bool _isChief = false;
  // `_rp` is the rage.
  double _hp = 0, _maxHp = 0, _rp = 0, _combat = 0;
  int _teamIndex = 0;
  Value _inheritInfo;
};

}  // namespace qel
