#pragma once

#include <vector>

#include "qel/base/BaseWidget.h"
#include "qel/gameplay/minigame/view/RunningStrip.h"

namespace qel {

/// What runs past behind a kite fight: four rows of houses, clouds and leaves, near ones faster. It moves with the game
/// and stands still with it.
class PlaneWarBgFactory : public BaseWidget {
 public:
  PlaneWarBgFactory(Client& client, Node& view);
  /// `width` of the window.
  void move(float seconds, float width);

 private:
  struct Drifting {
    Node* node;
    float speed;
  };
  void addLeaves();
  void moveLeaves(float seconds, float width);
  /// One to four of them, every eight seconds.
  void addClouds(float width, bool everywhere);

  std::vector<RunningStrip> _rows;
  std::vector<Drifting> _clouds, _leaves;
  float _waits = 0, _time = 0;
};

}  // namespace qel
