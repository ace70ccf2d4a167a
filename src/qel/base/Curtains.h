#pragma once

#include <functional>
#include <vector>

#include "engine/Node.h"

namespace qel {

class Client;

/// Draws red curtains over `area`; `share` is 0 when they are open and 1 when they are closed.
void drawCurtains(Renderer& renderer, const Transform& world, const Look& look, const Rect& area, float share);

/// The curtains that hide the screen while it changes; closed from the start. They take all touches and keys until they
/// are open again, so that nobody taps what has not been seen. They make a sound only when they move.
class Curtains : public Node {
 public:
  explicit Curtains(Client& client);

  /// `closed` runs once nothing can be seen any more; at once when the curtains are closed already.
  void close(std::function<void()> closed);
  /// Opens the curtains as soon as the pictures behind them are painted.
  void open();

  bool onTouch(const Touch&) override { return true; }
  /// A wheel still turning must not move the lists of a screen that is going.
  bool onWheel(Vec2) override { return _closing; }
  bool hits(Vec2) const override { return true; }
  bool stopsKeys() const override { return true; }
  void update(float seconds) override;
  void draw(Renderer& renderer, const Transform& world, const Look& look) override;

 protected:
  void onEnter() override;

 private:
  Client& _client;
  bool _closing = true;
  // How much of the present movement is done, 0 to 1.
  float _time = 1;
  // How far closed the curtains were when the movement began, 0 to 1.
  float _from = 1;
  // How far closed the curtains are now, 0 to 1.
  float _share = 1;
  // Seconds that the closed curtains have waited for the pictures behind them.
  float _waited = 0;
  // The callbacks of close(), which run once the curtains are closed.
  std::vector<std::function<void()>> _waiting;
};

}  // namespace qel
