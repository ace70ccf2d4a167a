#pragma once

#include "engine/Node.h"
#include "qel/gameplay/develop/model/bag/Bag.h"

namespace qel {

class Button;
class Client;

/// A price is read before it is paid. Lies over a button that costs something and lets taps through, but for one: where
/// the tap before fell on the same place and paid nothing, or less, or where this very button was free the last time and
/// now takes Prisms, it swells and asks. The next tap pays once the question lights up, one elsewhere ends it.
///
/// Every CostWidget in a button lays it there by itself; what is not to be seen, or 0, is no price.
class PriceGuard : public Node {
 public:
  static void cover(Client& client, Button& button);
  PriceGuard(Client& client, Button& button) : _client(client), _button(button) {}

  bool hits(Vec2 point) const override;
  bool onTouch(const Touch& touch) override;
  /// Enter has no place, so it always asks first.
  bool onKey(Key key) override;
  void update(float seconds) override;
  std::unique_ptr<Node> clone() const override { return std::make_unique<Node>(); }

 private:
  Amounts price() const;
  bool isNew(const Amounts& price) const;
  std::string freeKey() const;
  void noteFree(bool free);
  bool isNear(Vec2 at) const;
  bool tooSoon() const;
  void ask();
  void forget();

  Client& _client;
  Button& _button;
  // None while nothing is asked.
  Amounts _asked;
  // Of the question, in seconds.
  float _age = 0;
};

}  // namespace qel
