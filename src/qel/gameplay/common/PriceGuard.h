#pragma once

#include <cstdint>
#include <functional>
#include <utility>

#include "engine/Node.h"
#include "qel/gameplay/develop/model/bag/Bag.h"

namespace qel {

class Button;
class Client;

/// Whatever costs Prisms asks first, on its own button: "Really 60 Prisms?" The next tap pays, and one elsewhere, or
/// none for a while, means no. Nothing else ever asks. A burst of taps asks once, or pays once.
///
/// Every CostWidget in a button lays it there by itself.
class PriceGuard : public Node {
 public:
  static PriceGuard& cover(Client& client, Button& button);
  PriceGuard(Client& client, Button& button) : _client(client), _button(button) {}
  /// What a tap takes besides what CostWidgets in the button show.
  void setPrice(Amounts price) { _beside = std::move(price); }
  /// For levels, which many want one after another: each burst gets one, and whoever hammers on gets more.
  void letRepeat() { _repeats = true; }
  /// Nobody is asked for what would be refused anyway: the button says why.
  void askOnlyIf(std::function<bool()> possible) { _possible = std::move(possible); }

  bool hits(Vec2 point) const override;
  bool onTouch(const Touch& touch) override;
  bool onKey(Key key) override;

 private:
  std::int64_t prisms() const;
  bool asks() const { return prisms() > 0 && prisms() != _asked; }
  void answer(bool asks);

  Client& _client;
  Button& _button;
  Amounts _beside;
  std::function<bool()> _possible;
  // 0 while nothing is asked.
  std::int64_t _asked = 0;
  Connection _elsewhere;
  bool _repeats = false;
};

}  // namespace qel
