#pragma once

#include "engine/Node.h"
#include "qel/gameplay/develop/model/bag/Bag.h"

namespace qel {

class Button;
class Client;

/// A price is read before it is paid. Lies over a button that costs something and lets taps through, but for one: where
/// the tap before fell on the same place and paid nothing, or less, or where this very button was free the last time
/// and now takes Prisms, it swells and asks. The next tap pays once the question lights up, one elsewhere ends it. And
/// a row of quick taps pays once: what the first one brought is seen before the next one is a decision.
///
/// Every CostWidget in a button lays it there by itself; what is not to be seen, or 0, is no price. Where the price
/// stands elsewhere, code names it.
class PriceGuard : public Node {
 public:
  static void cover(Client& client, Button& button);
  static void cover(Client& client, Button& button, Amounts price);
  /// For one of many steps, each of which takes other goods that are there for it: nobody asks for each, only where the
  /// finger has just paid nothing but change.
  static void coverStep(Client& client, Button& button, Amounts price);
  /// For what takes much at one tap, and for what pays once more on a result: it asks in any case until this is called
  /// with false.
  static void askAlways(Button& button, bool asks = true);
  /// For a button that opens a question of its own, in which the price stands: two would be one too many.
  static void leaveAsking(Button& button);
  /// Whether a tap on this node would only be the next of a quick row in which somebody has paid.
  static bool isHurried(const Node& node);
  PriceGuard(Client& client, Button& button) : _client(client), _button(button) {}

  bool hits(Vec2 point) const override;
  bool onTouch(const Touch& touch) override;
  /// Enter has no place, so it always asks first.
  bool onKey(Key key) override;
  void update(float seconds) override;
  std::unique_ptr<Node> clone() const override { return std::make_unique<Node>(); }

 private:
  struct Paid {
    Amounts price;
    // Seconds of the client's clock.
    double at = 0;
  };
  static PriceGuard* on(const Node& button);
  Amounts price() const;
  bool isNew(const Amounts& price) const;
  std::string freeKey() const;
  void noteFree(bool free);
  bool isNear(Vec2 at) const;
  const Paid* lastPaid() const;
  bool isHurried() const;
  bool tooSoon() const;
  void ask();
  void forget();

  Client& _client;
  Button& _button;
  // What no CostWidget in the button says.
  Amounts _named;
  bool _isStep = false, _asksAlways = false, _asksNever = false;
  // None while nothing is asked.
  Amounts _asked;
  // The finger that is down now gets a question.
  bool _asks = false;
  // Of the question, in seconds.
  float _age = 0;
};

}  // namespace qel
