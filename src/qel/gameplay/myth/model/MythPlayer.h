#pragma once

#include "common/Value.h"
#include "qel/gameplay/myth/model/MythBag.h"
#include "qel/gameplay/myth/model/MythFighterBook.h"
#include "qel/gameplay/myth/model/MythTeam.h"

namespace qel {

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
  const MythBag& getBag() const { return _bag; }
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
