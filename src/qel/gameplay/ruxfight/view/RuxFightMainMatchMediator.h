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
  // The player watches the matches of the last eight.
  bool _finalRuns = false;
  // The last match has just ended, and the tree stays for some seconds.
  bool _treeStays = false;
};

}  // namespace qel
