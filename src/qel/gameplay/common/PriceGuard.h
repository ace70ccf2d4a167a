#pragma once

#include <functional>
#include <optional>
#include <utility>

#include "engine/Node.h"
#include "qel/gameplay/develop/model/bag/Bag.h"

namespace qel {

class Button;
class Client;
class PriceAnswer;
class QelPopupViewMediator;

/// Whatever costs Prisms asks first, on its own button: "Really 60 Prisms?" So do many Sequins that are more than half
/// of what the player has, or for "Again" twice what the time before took; nothing else ever does. Only "Yes" pays,
/// which comes up beside it, so whoever hammers on never does. A tap elsewhere, or none for a while, means no.
///
/// Every CostWidget in a button lays it there by itself.
class PriceGuard : public Node {
 public:
  static PriceGuard& cover(Client& client, Button& button);
  PriceGuard(Client& client, Button& button) : _client(client), _button(button) {}
  /// What a tap takes besides what CostWidgets in the button show.
  void setPrice(Amounts price);
  /// With what they show.
  Amounts price() const;
  /// For single levels, which many want one after another: each tap of a burst gets one, once the one before is there.
  void letRepeat(bool repeats) { _repeats = repeats; }
  /// For "Again": what the time before took.
  void setBefore(const Amounts& taken);
  /// Nobody is asked for what would be refused anyway: the button says why.
  void askOnlyIf(std::function<bool()> possible) { _possible = std::move(possible); }

  bool hits(Vec2 point) const override;
  bool onTouch(const Touch& touch) override;
  bool onKey(Key key) override;
  void update(float seconds) override;

 private:
  Amount precious() const;
  bool letThrough();
  void ask();
  void offerYes();
  void pay();
  void withdraw();

  Client& _client;
  Button& _button;
  Amounts _beside;
  std::function<bool()> _possible;
  Amount _asked;
  // Sequins; none where nothing is repeated.
  std::optional<std::int64_t> _before;
  bool _repeats = false;
  // The burst that has paid last, where each tap may.
  int _paying = -1;
  // Null while nothing is asked.
  PriceAnswer* _yes = nullptr;
  // Where it was asked, and below which popup: the question goes when the button moves, or something covers it.
  Vec2 _at;
  const QelPopupViewMediator* _popup = nullptr;
  // Seconds since it was asked, or asked again.
  float _age = 0;
};

}  // namespace qel
