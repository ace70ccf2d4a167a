#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "common/Value.h"
#include "legs/World.h"

namespace qel {

/// One of the company: the player's own hero as he is on the map, or one that the map lends.
class MythFighter {
 public:
  MythFighter(const Value& config, std::string id);
  /// Takes what the record names and keeps the rest; once the chief, always the chief.
  void sync(const Value& data);

  const std::string& getId() const { return _id; }
  const std::string& getHeroId() const { return _heroId; }
  bool getIsChief() const { return _isChief; }
  double getHp() const { return _hp; }
  double getMaxHp() const { return _maxHp; }
  /// Of full health, 0 for whoever has none to count.
  double getHpRate() const { return _maxHp > 0 ? _hp / _maxHp : 0; }
  double getRp() const { return _rp; }
  double getCombat() const { return _combat; }
  int getTeamIndex() const { return _teamIndex; }
  /// {souls, soulIds, star, attrRateStar}: what comes along of the player's own hero. A lent one has {awakenUnique}
  /// once the map has awakened his unique skill, and null until then.
  const Value& getInheritInfo() const { return _inheritInfo; }
  const Value& getConfig() const { return _config; }

 private:
  std::string _id, _heroId;
  const Value& _config;
  bool _isChief = false;
  double _hp = 0, _maxHp = 0, _rp = 0, _combat = 0;
  int _teamIndex = 0;
  Value _inheritInfo;
};

class MythFighterBook {
 public:
  explicit MythFighterBook(World& world) : _world(world) {}
  void sync(const Value& heroes);
  void resetFighterBook() { _fighters.clear(); }
  MythFighter* getFighterById(std::string_view id) const;
  std::vector<std::string> getFighterList() const;
  const std::map<std::string, std::unique_ptr<MythFighter>, std::less<>>& getFightersMap() const { return _fighters; }
  int getFighterCount() const { return static_cast<int>(_fighters.size()); }
  /// "H001"; the first one's as long as nobody leads.
  std::string getMainHeroId() const;

 private:
  World& _world;
  std::map<std::string, std::unique_ptr<MythFighter>, std::less<>> _fighters;
};

class MythTeam {
 public:
  void sync(const Value& team);
  void syncDelPlayer(const Value& deletions);
  void resetTeam() { _places.clear(); }
  /// "" where nobody stands.
  std::string getMemberHeroId(int position) const;
  int getOccupiedMemberCount() const { return static_cast<int>(_places.size()); }
  const std::map<int, std::string>& getPlaces() const { return _places; }

 private:
  std::map<int, std::string> _places;
};

/// A thing that never leaves the map.
class MythItem {
 public:
  /// An unknown id throws.
  MythItem(World& world, std::string id);
  void sync(const Value& data);
  const std::string& getItemId() const { return _itemId; }
  int getAmount() const { return _amount; }
  bool getBShowInBag() const { return _config["InBag"].integer() == 1; }
  std::string getItemName() const;
  const Value& getConfig() const { return _config; }

 private:
  World& _world;
  std::string _itemId;
  int _amount = 0;
  const Value& _config;
};

class MythBag {
 public:
  explicit MythBag(World& world) : _world(world) {}
  void sync(const Value& bag);
  void syncDel(const Value& bag);
  void resetBag() { _items.clear(); }
  const std::map<std::string, MythItem>& getItems() const { return _items; }
  const MythItem* getItem(std::string_view itemId) const;

 private:
  World& _world;
  std::map<std::string, MythItem> _items;
};

/// The player on the Moth Map: his company with its wounds, its places, his pockets, and what pins and perks add up to.
class MythPlayer {
 public:
  explicit MythPlayer(World& world);

  /// A record of the server; what it does not name stays. Effects are differences, too.
  void sync(const Value& player);
  void syncDelPlayer(const Value& deletions);
  void resetPlayer();

  MythFighterBook& getFighterBook() { return _fighterBook; }
  MythTeam& getTeam() { return _team; }
  MythBag& getBag() { return _bag; }
  const Value& getChiefHeroId() const { return _chiefHeroId; }
  int getReviveTimes() const { return _reviveTimes; }
  int getCurBuyPerkTime() const { return _curBuyPerkTime; }
  /// {HERO, ORSA, TEAM: {index, key, attrs: {attribute: share}, features}}
  const Value& getEffect() const { return _effect; }

 private:
  void resetEffect();
  template <class Change>
  void eachEffect(const Value& effects, Change change);

  MythFighterBook _fighterBook;
  MythTeam _team;
  MythBag _bag;
  Value _chiefHeroId, _effect;
  int _reviveTimes = 0, _curBuyPerkTime = 0;
};

}  // namespace qel
