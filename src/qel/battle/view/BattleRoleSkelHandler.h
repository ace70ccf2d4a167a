#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "qel/battle/view/BattleGroundLayer.h"
#include "qel/battle/view/BattleRoleSkillAction.h"
#include "qel/gameplay/common/SkillTimeline.h"

namespace qel {

/// Carries out what a fighter's movement names at its moments, on the fighter itself, on those whom its skill strikes,
/// and on the screen. It changes how things look, never how they stand.
class BattleRoleSkelHandler {
 public:
  BattleRoleSkelHandler(BattleGroundLayer& ground, BattleSkillActions& actions,
                        std::function<void(std::string_view sound, double chance)> play)
      : _ground(ground), _actions(actions), _play(std::move(play)) {}

  /// False, and a line in the log, for a name that nobody knows.
  bool handle(const AnimationEvent& event, BattleRoleObject& unit);
  /// Whoever is held stays where it is held.
  void advance();
  void forget() { _grabs.clear(); }

 private:
  struct Handlers;
  struct Grab {
    std::string holder, held, bone, movement;
    Vec2 offset;
  };
  /// Whom the skill that the unit plays strikes; with a flag, or a list of flags, those who have it.
  std::vector<BattleRoleObject*> targets(const BattleRoleObject& unit, const Value& flags);
  /// Those of them who neither play a skill themselves nor keep this one off.
  std::vector<BattleRoleObject*> open(const BattleRoleObject& unit, const Value& flags);
  BattleRoleSkillAction* actionOf(const BattleRoleObject& unit);
  void hit(const Value& params, BattleRoleObject& unit);
  void ungrab(std::string_view holder);

  BattleGroundLayer& _ground;
  BattleSkillActions& _actions;
  std::function<void(std::string_view, double)> _play;
  std::vector<Grab> _grabs;
};

}  // namespace qel
