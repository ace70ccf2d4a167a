#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/soul/api.h"

namespace qel {

/// A new shadow stands on the wall.
class GetHeroSoulMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const NewSoul& data);
};

}  // namespace qel
