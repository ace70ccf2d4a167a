#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/soul/api.h"

namespace qel {

/// Shows a soul that the player has just got.
class GetHeroSoulMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const NewSoul& data);
};

}  // namespace qel
