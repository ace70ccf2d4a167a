#pragma once

#include "engine/Node.h"
#include "qel/base/BaseWidget.h"

namespace qel {

/// The moving background behind the cart: two pictures that pass to the left one after the other.
class AdventureBg : public BaseWidget {
 public:
  AdventureBg(Client& client, Node& view);

  void pause() { _running = false; }
  void resume() { _running = true; }
  /// Shows the scenery of the Place with this name.
  void show(std::string_view cloth);

 private:
  void move(float step);
  Node *_first, *_second;
  bool _running = false;
};

}  // namespace qel
