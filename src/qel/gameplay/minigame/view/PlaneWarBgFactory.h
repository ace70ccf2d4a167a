#pragma once

#include <vector>

#include "qel/base/BaseWidget.h"
#include "qel/gameplay/minigame/view/RunningStrip.h"

namespace qel {

/// The background of the kite fight: four rows of houses, clouds and leaves, where near ones move faster. It only moves
/// when `move` is called, so it stands still with the game.
class PlaneWarBgFactory : public BaseWidget {
 public:
  PlaneWarBgFactory(Client& client, Node& view);
  /// `width` is the width of the window.
  void move(float seconds, float width);

 private:
  struct Drifting {
    Node* node;
    float speed;
  };
  void addLeaves();
  void moveLeaves(float seconds, float width);
  /// Adds one to four clouds that come in from the right, or with `everywhere` six that are spread over the window.
  void addClouds(float width, bool everywhere);

  std::vector<RunningStrip> _rows;
  std::vector<Drifting> _clouds, _leaves;
  // Seconds since the last clouds were added, and since the background began to move.
  float _sinceClouds = 0, _time = 0;
};

}  // namespace qel
