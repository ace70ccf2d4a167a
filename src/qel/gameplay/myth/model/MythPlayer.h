#pragma once

#include "common/Value.h"
#include "qel/gameplay/myth/model/MythBag.h"
#include "qel/gameplay/myth/model/MythFighterBook.h"
#include "qel/gameplay/myth/model/MythTeam.h"

namespace qel {

/// The player in a run: his fighters, his team, his items, and all bonuses.
class MythPlayer {
 public:
  explicit MythPlayer(World& world);

  /// `player` is a record of the server. What it doesn't contain stays as it is, also single effects.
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
  /// The bonuses for the chief, for Hestrel and for the whole team: {HERO, ORSA, TEAM: {index, key, attrs: {attribute:
  /// share}, features}}.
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
