#pragma once

#include "qel/gameplay/hero/view/StrengthenMediator.h"

namespace qel {

/// The hero's screen, opened on the page about who the hero is.
class HeroInfoShowMediator : public StrengthenMediator {
 public:
  using StrengthenMediator::StrengthenMediator;
  void enterWithData(const HeroInfoShow& data);
  Value linkParameters() const override {
    return writeFields(HeroInfoShow{heroId(), _hasArrows, static_cast<int>(shownTab())});
  }

 private:
  // Whether arrows lead to the other heroes.
  bool _hasArrows = true;
};

}  // namespace qel
