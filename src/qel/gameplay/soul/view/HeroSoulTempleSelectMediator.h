#pragma once

#include <set>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/soul/view/SoulPopups.h"

namespace qel {

/// Picks souls and pieces for one place of a recipe.
class HeroSoulTempleSelectMediator : public AnsweringPopup<TempleChosen> {
 public:
  using AnsweringPopup::AnsweringPopup;
  void enterWithData(const TempleChoice& data);

 private:
  void refresh();
  void onClickUnit(std::size_t place);
  TempleUnits _units;
  // Indices in `_units`, because several units may be equal.
  std::set<std::size_t> _picked;
  std::size_t _needed = 1;
};

}  // namespace qel
