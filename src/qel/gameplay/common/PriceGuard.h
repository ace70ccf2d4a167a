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

/// Makes the player confirm a price before a button takes it. The button then shows a question: "Really 60 Prisms?"
/// Every price in diamonds has to be confirmed. A large price in gold has to be confirmed when it is more than half of
/// what the player has, or at least twice what the last tap took (`setBefore`). Only the "Yes" that appears beside the
/// button pays (PriceAnswer), so hasty taps on the button never do. A tap elsewhere, or none for a while, means no.
///
/// A CostWidget in a button adds its guard by itself.
class PriceGuard : public Node {
 public:
  /// Returns the button's guard, and adds one if the button has none yet.
  static PriceGuard& cover(Client& client, Button& button);
  PriceGuard(Client& client, Button& button) : _client(client), _button(button) {}
  /// Sets the costs of a tap that no CostWidget in the button shows.
  void setPrice(Amounts price);
  /// All costs of a tap, with those that CostWidgets in the button show.
  Amounts price() const;
  /// For buttons that buy one level at a time: each of several quick taps pays, not only the first one.
  void letRepeat(bool repeats) { _repeats = repeats; }
  /// For buttons that repeat something, such as a purchase: the costs of the last time.
  void setBefore(const Amounts& taken);
  /// Asks only while `possible` is true. Otherwise the tap goes to the button, which says why it refuses.
  void askOnlyIf(std::function<bool()> possible) { _isPossible = std::move(possible); }

  bool hits(Vec2 point) const override;
  bool onTouch(const Touch& touch) override;
  bool onKey(Key key) override;
  void update(float seconds) override;

 private:
  Amount priceToConfirm() const;
  /// Whether the button gets this tap. If its price has to be confirmed, the question opens instead.
  bool letThrough();
  void ask();
  void offerYes();
  void pay();
  void closeQuestion();

  Client& _client;
  Button& _button;
  // The costs that `setPrice` has set.
  Amounts _ownPrice;
  std::function<bool()> _isPossible;
  // The price that the open question names.
  Amount _asked;
  // How much gold the last tap on the button took, from `setBefore`; empty for buttons that repeat nothing.
  std::optional<std::int64_t> _lastGold;
  bool _repeats = false;
  // The number of the last burst of quick taps that has paid, for buttons on which each tap of a burst pays.
  int _paying = -1;
  // The button "Yes"; null while no question is open.
  PriceAnswer* _yes = nullptr;
  // The button's place and the topmost popup when the question opened. The question closes when the button moves or
  // another popup opens.
  Vec2 _buttonPlace;
  const QelPopupViewMediator* _popup = nullptr;
  // Seconds since the question opened, or since the last tap on the button.
  float _age = 0;
};

}  // namespace qel
