#pragma once

#include <vector>

#include "qel/base/BaseWidget.h"

namespace qel {

/// What drifts past behind a kite fight: clouds, near ones faster. It moves with the game and stands still with it.
class PlaneWarBgFactory : public BaseWidget {
 public:
  PlaneWarBgFactory(Client& client, Node& view);
  /// `width` of the window.
  void move(float seconds, float width);

 private:
  struct Cloud {
    Node* node;
    float speed;
  };
  /// One to four of them, every eight seconds.
  void addClouds(float width, bool everywhere);

  std::vector<Cloud> _clouds;
  float _waits = 0;
};

}  // namespace qel
