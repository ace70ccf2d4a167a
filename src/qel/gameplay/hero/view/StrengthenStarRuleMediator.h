#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/hero/api.h"

namespace qel {

/// What stars are good for: the skills they open, and the rules in a few lines.
class StrengthenStarRuleMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const StarRule& data);

 private:
  void addSkill(Node& grid, const std::string& heroId, const std::string& slotId);
};

}  // namespace qel
