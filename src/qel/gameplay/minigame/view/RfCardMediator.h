#pragma once

#include "qel/base/QelPopupViewMediator.h"

namespace qel {

class RfCard;

/// Pairs: a lamp swings from card to card, slower and slower, and a tap stops it. After the pick the mirror clears, and
/// Esska's card turns round.
class RfCardMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
  // The player has to choose, or close.
  void onTouchMaskLayer() override {}
  void onBack() override { close(); }

 private:
  const RfCard& card() const;
  void showHint();
  void refresh();
  void highlight(int step);
  void light(std::size_t place, bool lit);
  void onClickCard();
  void showRewards();

  // From 0: blue, red, yellow.
  std::size_t _lit = 0;
  bool _stopped = true;
  // A finger rests on a card.
  bool _held = false;
  // What is shown
  bool _picked = false;
};

}  // namespace qel
