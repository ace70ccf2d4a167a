#pragma once

#include <string>
#include <vector>

#include "qel/gameplay/minigame/model/GameField.h"
#include "qel/gameplay/minigame/model/sarvik/SarvikConfig.h"

namespace qel {

class Random;

/// Somebody or something on the folded street. It comes from its left end and leaves on the right; `isLeft` tells the
/// half: the lower one, or the one that hangs overhead.
class SarvikModelBasic {
 public:
  /// Where a thing stands when it comes in, with whatever chance it takes along.
  SarvikModelBasic(SarvikModelType type, int number, bool isLeft, Random& random, int sprites = 0);

  /// One frame's movement, or a part of it. `rate` is how fast the street runs.
  void move(double frames, double rate, Random& random);
  bool isGone() const;
  /// Empty once it is folded or taken.
  GameBox getBoundingBox() const;
  /// The pieces of a line of Sequins or Prisms, one of which is enough.
  std::vector<GameBox> pieces() const;
  /// Folds in the air, and hurts whoever runs into it; spikes only hurt.
  bool isEnemy() const { return type >= SarvikModelType::kEnemyNinja && type <= SarvikModelType::kEnemyEagle; }

  SarvikModelType type;
  // Tells it from all others of a run.
  int number;
  bool isLeft;
  double x = 0, y;
  SarvikModelState state = SarvikModelState::kRun;
  // Each thing meets him once only.
  bool met = false;
  // What a pick-up brings.
  std::string rewardId;

  /// Of a half of the street.
  static double wallY(bool isLeft);

 private:
  // Frames since a wolf turned round.
  double _turned = 0;
  double _swoop = 0, _swoopFrom = 0;
  int _sprites = 0;
};

}  // namespace qel
