#pragma once

#include "qel/gameplay/hero/view/StrengthenMediator.h"

namespace qel {

/// The same screen, opened on who the hero is.
class HeroInfoShowMediator : public StrengthenMediator {
 public:
  using StrengthenMediator::StrengthenMediator;
  void enterWithData(const HeroInfoShow& data);
};

}  // namespace qel
