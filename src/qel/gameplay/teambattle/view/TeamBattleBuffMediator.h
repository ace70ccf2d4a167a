#pragma once

#include <cstddef>
#include <string>
#include <vector>

#include "qel/base/QelPopupViewMediator.h"

namespace qel {

/// Lets the player choose the buff that he brings. A team can have each buff only once.
class TeamBattleBuffMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
  void onTouchMaskLayer() override {}

 private:
  void onClickSelect(std::size_t index);
  void refresh();
  std::vector<std::string> _buffIds;
  std::size_t _curSelectIndex = 0;
};

}  // namespace qel
