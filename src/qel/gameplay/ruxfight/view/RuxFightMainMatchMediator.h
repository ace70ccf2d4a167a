#pragma once

#include <string>

#include "qel/base/QelAreaViewMediator.h"

namespace qel {

/// Shows the page of the present stage: names, results, the last eight, or the winners.
class RuxFightMainMatchMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  std::string getBackdrop() const override { return {}; }
  void setupView();
  void refreshView() override;

 private:
  // True while the player sees the tree of the last eight, and for some seconds after its last match.
  bool _treeStays = false;
};

}  // namespace qel
