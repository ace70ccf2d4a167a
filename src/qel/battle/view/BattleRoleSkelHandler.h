#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "qel/battle/view/BattleGroundLayer.h"
#include "qel/battle/view/BattleRoleSkillAction.h"
#include "qel/gameplay/common/SkillTimeline.h"

namespace qel {

/// Carries out the events of a fighter's animation, from the table "SkillTimeline": on the fighter, on those whom its
/// skill hits, and on the screen. They change how things look, never the state of the battle.
class BattleRoleSkelHandler {
 public:
  BattleRoleSkelHandler(BattleGroundLayer& ground, BattleSkillActions& actions,
                        std::function<void(std::string_view sound, double chance)> play)
      : _ground(ground), _actions(actions), _play(std::move(play)) {}

  /// False, and a line in the log, for an unknown event.
  bool handle(const AnimationEvent& event, BattleRoleObject& unit);
  /// Every frame. Moves grabbed fighters along with those who hold them.
  void advance();
  void forget() { _grabs.clear(); }

 private:
  struct Handlers;
  struct Grab {
    std::string holder, held, bone, movement;
    Vec2 offset;
  };
  /// The fighters whom the unit's current skill hits. `flags` selects those who have a flag, or one of a list; null
  /// takes all.
  std::vector<BattleRoleObject*> targets(const BattleRoleObject& unit, const Value& flags);
  /// Those of the unit's targets() who neither play a skill themselves nor block this one.
  std::vector<BattleRoleObject*> freeTargets(const BattleRoleObject& unit, const Value& flags);
  BattleRoleSkillAction* actionOf(const BattleRoleObject& unit);
  void hit(const Value& params, BattleRoleObject& unit);
  /// Frees the fighters whom `holder` has grabbed.
  void ungrab(std::string_view holder);

  BattleGroundLayer& _ground;
  BattleSkillActions& _actions;
  std::function<void(std::string_view, double)> _play;
  std::vector<Grab> _grabs;
};

}  // namespace qel
