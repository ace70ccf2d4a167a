#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/luckybag/api.h"

namespace qel {

/// Wexlo stands in his bag and juggles what is in it. Other things fly out after a swap, worth just as much.
class LuckBagMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();

 private:
  void refresh();
  void showTime();
  void juggle();
  void swap();
  /// All fall into the bag, one after the other, and new ones fly out.
  void dropAndJuggle();

  LuckBagSystem& _system = get<LuckBagSystem>();
  const LuckBagModel& bag() const { return _system.getShopModel(); }
  bool _falling = false;
};

}  // namespace qel
