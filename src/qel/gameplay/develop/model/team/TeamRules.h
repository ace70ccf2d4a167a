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
/// `sect`, `type` and `flag`, and one match is enough; without any list everybody may come.
bool isCanUse(const Hero& hero, const Value& heroCondition);

/// How many heroes a kind of team holds, and who may stand in it.
class TeamRules {
 public:
  explicit TeamRules(World& world) : _world(world) {}

  const BattleMatrixRow& layout(std::string_view teamType) const;
  /// How many may wait behind the curtain. At the Gala nobody does until that is unlocked.
  int benchSize(std::string_view teamType) const;
  /// Only owned heroes, each once, on places that exist, and not too many.
  bool allows(const Team& team, std::string_view teamType) const;
  /// The saved team; where none was, the main team stands in, or the strongest heroes where one team is not enough or
  /// the main team is but a part of them.
  Team inUse(std::string_view teamType) const;
  /// The same, as the layout has room: of the main team the strongest come along, and the bench of a season is never
  /// left empty.
  Team forFight(std::string_view teamType) const;
  /// Whom rivals meet in a contest: the strongest, where the saved team is too weak to defend. So nobody lets a friend
  /// win a place.
  Team forDefence(std::string_view teamType) const;
  /// It has less than half the strength of the strongest.
  bool isTooWeak(const Team& team, std::string_view teamType) const { return isTooWeak(team, strongest(teamType)); }
  bool isTooWeak(const Team& team, const Team& best) const;
  /// Rivals may come to a team of this kind while its player is away.
  static bool defends(std::string_view teamType);
  /// There is room, and a hero who stands nowhere yet and meets the condition. `matrixId` names another layout than
  /// that of the type.
  bool isCanEmbattle(std::string_view teamType, std::string_view matrixId = {}, const Value& heroCondition = {}) const;
  /// The strongest heroes, placed by freeCell. Where each team has a fight of its own, as in Storm Night, they are
  /// split evenly, since the weaker one decides.
  Team strongest(std::string_view teamType) const;
  /// The same for a layout that belongs to no kind of team.
  Team strongest(const BattleMatrixRow& layout, int benchSize, const Team& without = {}, bool evenly = false) const;
  /// Where somebody stands best: guards in front, everybody else behind a guard, with the front as their last choice.
  /// 0 when all of the field's cells are taken.
  static int freeCell(const Team::Places& taken, int cells, bool guard);

 private:
  World& _world;
};

}  // namespace qel
