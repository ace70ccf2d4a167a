#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/luckybag/api.h"

namespace qel {

/// Shows the goods in Wexlo's bag. The player can buy them, or exchange them for others of the same worth.
class LuckBagMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();

 private:
  void refresh();
  void showTime();
  /// The goods fly out of the bag, and then hover above it.
  void animateGoods();
  void swap();
  /// The old goods fall into the bag one after the other, then the new ones fly out.
  void exchangeGoods();

  LuckBagSystem& _system = get<LuckBagSystem>();
  const LuckBagModel& bag() const { return _system.getShopModel(); }
  // Whether the old goods are just falling into the bag.
  bool _falling = false;
};

}  // namespace qel
