#pragma once

#include <utility>
#include <vector>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/ruxfight/api.h"

namespace qel {

/// Shows the rewards from all boxes, one round after the other.
class RuxFightOnekeyMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const RuxBoxes& data);
  void onTouchMaskLayer() override;

 private:
  void addRow();
  std::vector<std::pair<int, Rewards>> _rounds;
  std::size_t _shown = 0;
};

}  // namespace qel
