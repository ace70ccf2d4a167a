#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/soul/view/SoulPopups.h"

namespace qel {

/// All souls that heroes can share: the player's own first, then those that can still be made.
class HeroSoulBagMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const ChooseSoul& data);

 private:
  void refresh();
  /// Whether the player has enough pieces to make the soul.
  bool canMake(const std::string& id) const;
  std::string howToGet(const std::string& soulId) const;
  void onClickSoul(const std::string& soulId);
  ChooseSoul _data;
  // The data from which the cards were last made.
  Value _shown;
};

}  // namespace qel
