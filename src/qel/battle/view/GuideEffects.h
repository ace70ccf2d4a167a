#pragma once

#include "qel/battle/core/BattleRecorder.h"

namespace qel {

class Audio;
class BattleClock;
class BattleGroundLayer;
class BattleScreen;
class BattleScreenEffectLayer;
class Node;

/// The parts of the screen that a guided battle may change.
struct GuideStage {
  BattleScreen& battle;
  BattleClock& clock;
  BattleGroundLayer& ground;
  BattleScreenEffectLayer& screen;
  // Shows the rival's energy.
  Node& rival;
  Audio& audio;
};

/// Carries out an event of the guide line. False for one that it does not know.
bool playGuideEffect(const GuideStage& stage, const RecordedEvent& event);

}  // namespace qel
