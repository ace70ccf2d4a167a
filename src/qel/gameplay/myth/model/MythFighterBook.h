#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "qel/gameplay/myth/model/MythFighter.h"

namespace qel {

class World;

/// Everybody who has joined the company on this run.
class MythFighterBook {
 public:
  explicit MythFighterBook(World& world) : _world(world) {}
  void sync(const Value& heroes);
  void resetFighterBook() { _fighters.clear(); }
  MythFighter* getFighterById(std::string_view id) const;
  std::vector<std::string> getFighterList() const;
  const std::map<std::string, std::unique_ptr<MythFighter>, std::less<>>& getFightersMap() const { return _fighters; }
  int getFighterCount() const { return static_cast<int>(_fighters.size()); }
  /// What a team, by its places, is worth in a fight: the folded are not in it.
  double getCombat(const std::map<int, std::string>& team) const;
  /// As whom the lead counts, "H001"; the first one as long as nobody leads.
  std::string getMainHeroId() const;

 private:
  World& _world;
  std::map<std::string, std::unique_ptr<MythFighter>, std::less<>> _fighters;
};

}  // namespace qel
