#pragma once

#include <functional>

#include "qel/base/Actor.h"

namespace qel {

class BaseStagePoint;
class BattleScreen;

/// Plays the stories of a point: before its fight, after its victory, and a dialogue inside the battle. Stories that
/// were already seen, are switched off or can't be loaded are skipped.
class StageStories : public Actor {
 public:
  using Actor::Actor;
  void beforeFight(const BaseStagePoint& point, std::function<void()> then);
  void afterVictory(const BaseStagePoint& point, std::function<void()> then);
  /// Plays a dialogue during the battle, which is paused until the dialogue has ended.
  void insideFight(const BaseStagePoint& point, BattleScreen& battle);

 private:
  void play(const BaseStagePoint& point, const char* when, std::function<void()> then);
};

}  // namespace qel
