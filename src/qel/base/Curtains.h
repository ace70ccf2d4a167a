#pragma once

#include <functional>
#include <vector>

#include "engine/Node.h"

namespace qel {

class Client;

/// The theatre's red cloth over `area`: 0 is drawn aside, 1 closed.
void drawCurtains(Renderer& renderer, const Transform& world, const Look& look, const Rect& area, float share);

/// The curtains that hide the screen while it changes; closed from the start. They take all touches and keys until they
/// are open again, so that nobody taps what has not been seen. They are heard when they move, and only then.
class Curtains : public Node {
 public:
  explicit Curtains(Client& client);

  /// `closed` runs once nothing can be seen any more; at once when they are closed already.
  void close(std::function<void()> closed);
  /// As soon as the pictures behind them are painted.
  void open();

  bool onTouch(const Touch&) override { return true; }
  bool hits(Vec2) const override { return true; }
  bool stopsKeys() const override { return true; }
  void update(float seconds) override;
  void draw(Renderer& renderer, const Transform& world, const Look& look) override;

 protected:
  void onEnter() override;

 private:
  Client& _client;
  bool _closing = true;
  // Of the movement under way, 0 to 1.
  float _time = 1;
  // How far closed it began.
  float _from = 1;
  // How far closed they are.
  float _share = 1;
  // For the pictures behind them, in seconds.
  float _waited = 0;
  std::vector<std::function<void()>> _waiting;
};

}  // namespace qel
