#pragma once

#include <string>
#include <vector>

#include "qel/gameplay/minigame/model/GameField.h"
#include "qel/gameplay/minigame/model/sarvik/SarvikConfig.h"

namespace qel {

class Random;

/// An enemy or a pick-up on the street of Sarvik's Run. It comes in on the left and leaves on the right. `isLeft` is
/// true on the lower half of the street, and false on the half that hangs overhead.
class SarvikModelBasic {
 public:
  /// `sprites` is the number of pieces in a line of gold or diamonds; 0 for everything else.
  SarvikModelBasic(SarvikModelType type, int number, bool isLeft, Random& random, int sprites = 0);

  /// Moves the thing on by a number of frames, which may be a fraction. `rate` is the factor for the street's speed.
  void move(double frames, double rate, Random& random);
  bool isGone() const;
  /// Empty once the thing is beaten or taken. Lines have `pieces` instead.
  GameBox getBoundingBox() const;
  /// The boxes of the pieces in a line of gold or diamonds. Touching one of them takes the whole line.
  std::vector<GameBox> pieces() const;
  /// Hurts Sarvik when he runs into it. He can beat all enemies with a jump except spikes (kEnemyEave).
  bool isEnemy() const { return type >= SarvikModelType::kEnemyNinja && type <= SarvikModelType::kEnemyEagle; }

  SarvikModelType type;
  // Tells this thing from all others of the play.
  int number;
  bool isLeft;
  double x = 0, y;
  SarvikModelState state = SarvikModelState::kRun;
  // Sarvik has touched the thing, and its effect has happened. That happens only once.
  bool met = false;
  // The row of "Reward" that a pick-up brings.
  std::string rewardId;

  /// The height at which Sarvik runs on a half of the street.
  static double wallY(bool isLeft);

 private:
  // Frames since a wolf turned round.
  double _turned = 0;
  // The extra speed of a diving eagle, and how far from the left it begins to dive.
  double _swoop = 0, _swoopFrom = 0;
  // How many coins or diamonds a line of them has; 0 for all other things.
  int _sprites = 0;
};

}  // namespace qel
