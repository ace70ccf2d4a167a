#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/heritage/view/HeritagePopups.h"

namespace qel {

/// What the skill of a hall does at each of its levels.
class HeritageSkillTipMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const HallSlot& data);

 private:
  void addColumn(std::string_view attrType);
};

}  // namespace qel
