#pragma once

#include <vector>

#include "qel/base/QelPopupViewMediator.h"

namespace qel {

/// The grades from the top down, and which place leads from each to the next.
class CrossArenaPromoteRuleMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();

 private:
  void fillCell(Node& cell, const std::vector<int>& grades);
};

}  // namespace qel
