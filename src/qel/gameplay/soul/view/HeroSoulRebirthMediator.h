#pragma once

#include <string>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/soul/view/SoulPopups.h"

namespace qel {

/// Sets a soul back to level 1: free of charge with a part of the materials lost, or paid with all of them back.
class HeroSoulRebirthMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const SoulRebirth& data);

 private:
  void refresh();
  void start(bool paid);

  std::string _soulId;
  Amount _price;
};

}  // namespace qel
