#pragma once

#include "qel/base/QelPopupViewMediator.h"

namespace qel {

class RfCard;

/// The popup of the daily game Pairs. A lamp goes from card to card, slower and slower, and a tap picks the card that
/// is lit. Then the card that the hero Esska holds is shown: the player wins if it has the same colour.
class RfCardMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
  // Taps beside the popup don't close it, because the player taps to pick a card.
  void onTouchMaskLayer() override {}
  void onBack() override { close(); }

 private:
  const RfCard& card() const;
  void showHint();
  void refresh();
  void highlight(int step);
  bool isHeld() const;
  void light(std::size_t place, bool lit);
  void onClickCard();
  void showRewards();

  // The card that is lit, as an index of RfCard::kColors.
  std::size_t _lit = 0;
  bool _stopped = true;
  // Whether the popup shows today's pick, not the cards to choose from.
  bool _picked = false;
};

}  // namespace qel
