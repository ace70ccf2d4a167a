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

/// Makes the player confirm a price before a button takes it. The button itself then asks: "Really 60 Prisms?" It asks
/// for every price in diamonds. It asks for a large price in gold when that is more than half of what the player has,
/// or at least twice what the last time took (`setBefore`). Only the "Yes" that appears beside the button pays
/// (PriceAnswer), so hasty taps on the button never do. A tap elsewhere, or none for a while, means no.
///
/// A CostWidget in a button adds its guard by itself.
class PriceGuard : public Node {
 public:
  /// The button's guard, which is added when there is none yet.
  static PriceGuard& cover(Client& client, Button& button);
  PriceGuard(Client& client, Button& button) : _client(client), _button(button) {}
  /// Sets the costs of a tap that no CostWidget in the button shows.
  void setPrice(Amounts price);
  /// All costs of a tap, with those that CostWidgets in the button show.
  Amounts price() const;
  /// For buttons that buy one level at a time: each tap of a burst pays, not only the first one.
  void letRepeat(bool repeats) { _repeats = repeats; }
  /// For buttons that repeat something: what the last time took.
  void setBefore(const Amounts& taken);
  /// Asks only while `possible` is true. Otherwise the tap goes to the button, which says why it refuses.
  void askOnlyIf(std::function<bool()> possible) { _possible = std::move(possible); }

  bool hits(Vec2 point) const override;
  bool onTouch(const Touch& touch) override;
  bool onKey(Key key) override;
  void update(float seconds) override;

 private:
  Amount priceToConfirm() const;
  bool letThrough();
  void ask();
  void offerYes();
  void pay();
  void closeQuestion();

  Client& _client;
  Button& _button;
  // What `setPrice` has set.
  Amounts _ownPrice;
  std::function<bool()> _possible;
  // The price that the open question names.
  Amount _asked;
  // Gold that the last time took; empty for buttons that repeat nothing.
  std::optional<std::int64_t> _lastGold;
  bool _repeats = false;
  // The burst of taps that has paid last, when each of its taps may pay.
  int _paying = -1;
  // Null while nothing is asked.
  PriceAnswer* _yes = nullptr;
  // The button's place and the topmost popup when the question opened. It closes when the button moves or something
  // covers it.
  Vec2 _at;
  const QelPopupViewMediator* _popup = nullptr;
  // Seconds since the question opened, or since the last tap on the button.
  float _age = 0;
};

}  // namespace qel
