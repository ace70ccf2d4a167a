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
  /// Shows a place from `data/art/places`, by its name.
  void show(std::string_view place);

 private:
  void move(float step);
  Node *_first, *_second;
  bool _running = false;
};

}  // namespace qel
