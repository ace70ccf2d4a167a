#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "qel/gameplay/myth/model/MythFighter.h"

namespace qel {

class World;

/// All fighters that the player has in this run.
class MythFighterBook {
 public:
  explicit MythFighterBook(World& world) : _world(world) {}
  void sync(const Value& heroes);
  void resetFighterBook() { _fighters.clear(); }
  MythFighter* getFighterById(std::string_view id) const;
  std::vector<std::string> getFighterList() const;
  const std::map<std::string, std::unique_ptr<MythFighter>, std::less<>>& getFightersMap() const { return _fighters; }
  int getFighterCount() const { return static_cast<int>(_fighters.size()); }
  /// The combat value of a team, given as fighter ids by place. Defeated fighters don't count.
  double getCombat(const std::map<int, std::string>& team) const;
  /// The hero as which the chief counts; the first fighter's when there is no chief, and "H001" without any fighter.
  std::string getMainHeroId() const;

 private:
  World& _world;
  std::map<std::string, std::unique_ptr<MythFighter>, std::less<>> _fighters;
};

}  // namespace qel
