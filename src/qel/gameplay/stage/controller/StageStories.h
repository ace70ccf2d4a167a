#pragma once

#include <functional>

#include "qel/base/Actor.h"

namespace qel {

class BaseStagePoint;
class BattleScreen;

/// What is played around the fights of a point: stories before it and after its victory, and a few words inside it.
/// Whatever was seen, is switched off or can't be had is passed over, and the game goes on at once.
class StageStories : public Actor {
 public:
  using Actor::Actor;
  void beforeFight(const BaseStagePoint& point, std::function<void()> then);
  void afterVictory(const BaseStagePoint& point, std::function<void()> then);
  /// The battle waits until the last word.
  void insideFight(const BaseStagePoint& point, BattleScreen& battle);

 private:
  void play(const BaseStagePoint& point, const char* when, std::function<void()> then);
};

}  // namespace qel
