#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/arena/keys.h"

namespace qel {

/// Offers one more try, or five at once, for diamonds, or for tickets as long as the player has some.
class ArenaBuyTimeTipMediator : public AnsweringPopup<ArenaTimesChosen> {
 public:
  using AnsweringPopup::AnsweringPopup;
  void enterWithData(const BuyArenaTimes& data);

 private:
  void choose(int times, int diamonds);
  bool _useTicket = false;
};

}  // namespace qel
