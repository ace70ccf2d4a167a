#pragma once

#include "engine/Node.h"
#include "qel/base/BaseWidget.h"

namespace qel {

/// The painted cloth behind the cart: two pictures that leapfrog to the left, as long as somebody turns the crank.
class AdventureBg : public BaseWidget {
 public:
  AdventureBg(Client& client, Node& view);

  void pause() { _running = false; }
  void resume() { _running = true; }
  /// The scenery on it: a name for Place.
  void show(std::string_view cloth);

 private:
  void move(float step);
  Node *_first, *_second;
  bool _running = false;
};

}  // namespace qel
