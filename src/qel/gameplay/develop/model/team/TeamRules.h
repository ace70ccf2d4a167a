#pragma once

#include <string_view>

#include "common/Value.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/team/Team.h"

namespace qel {

class Hero;
struct BattleMatrixRow;
class World;

/// Whether a fight that asks for certain heroes takes this one. `heroCondition` may list values of `rarity`, `sex`,
/// `sect`, `type` and `flag`, and one match is enough; without any list every hero may come.
bool isCanUse(const Hero& hero, const Value& heroCondition);

/// How many heroes a kind of team holds, and who may stand in it.
class TeamRules {
 public:
  explicit TeamRules(World& world) : _world(world) {}

  const BattleMatrixRow& layout(std::string_view teamType) const;
  /// How many heroes the bench holds. For kElite it is none until the bench is unlocked.
  int benchSize(std::string_view teamType) const;
  /// Whether the team may be saved: it has only owned heroes, each once, on cells that exist. A main, elite or hard
  /// team may also have no more heroes than its layout holds.
  bool allows(const Team& team, std::string_view teamType) const;
  /// The saved team. Without one it is the main team, or the strongest heroes when the fight takes several waves or the
  /// main team is too weak.
  Team inUse(std::string_view teamType) const;
  /// The team of inUse, cut to the layout; the weakest heroes stay out. Contests also get a bench if it is empty.
  Team forFight(std::string_view teamType) const;
  /// The team that rivals meet: the strongest heroes when the player's team is too weak, so nobody lets a friend win.
  Team forDefence(std::string_view teamType) const;
  /// Whether the team has less than half the combat of the strongest one.
  bool isTooWeak(const Team& team, std::string_view teamType) const { return isTooWeak(team, strongest(teamType)); }
  bool isTooWeak(const Team& team, const Team& best) const;
  /// Whether rivals may attack teams of this kind while their player is away.
  static bool defends(std::string_view teamType);
  /// Whether the team has room for a hero outside it who meets the condition. `matrixId` names another layout.
  bool isCanEmbattle(std::string_view teamType, std::string_view matrixId = {}, const Value& heroCondition = {}) const;
  /// The strongest heroes, placed by freeCell. Where each wave has a fight of its own, as in hard stages, they are
  /// split evenly, because the weaker wave decides.
  Team strongest(std::string_view teamType) const;
  /// The strongest heroes for any layout, except those in `without`.
  Team strongest(const BattleMatrixRow& layout, int benchSize, const Team& without = {}, bool evenly = false) const;
  /// The best free cell for a hero: in front for a `guard` (HeroType::kTank), behind the front for all others, with the
  /// front as their last choice. 0 when all cells are taken.
  static int freeCell(const Team::Places& taken, int cells, bool guard);

 private:
  World& _world;
};

}  // namespace qel
