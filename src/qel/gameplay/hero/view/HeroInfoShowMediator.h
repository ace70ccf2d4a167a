#pragma once

#include "qel/gameplay/hero/view/StrengthenMediator.h"

namespace qel {

/// The same screen, opened on who the hero is.
class HeroInfoShowMediator : public StrengthenMediator {
 public:
  using StrengthenMediator::StrengthenMediator;
  void enterWithData(const HeroInfoShow& data);
  Value whereabouts() const override {
    return writeFields(HeroInfoShow{heroId(), _leafs, static_cast<int>(shownTab())});
  }

 private:
  // To the heroes beside it.
  bool _leafs = true;
};

}  // namespace qel
