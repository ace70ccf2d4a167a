#pragma once

#include "qel/gameplay/common/grid/GridPanels.h"
#include "qel/gameplay/myth/view/MythCellMediator.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

/// A request with up to three answers. Closed without one, it can be opened again.
class MythInteractiveMediator : public MythCellMediator {
 public:
  using MythCellMediator::MythCellMediator;
  void enterWithData(const GridPanel& data);

 private:
  void showOption(int number, const Value& option, const Value& cost);
  void showCost(const std::string& button, const Reward& cost);
  void choose(int number);
  MythSystem& _system = get<MythSystem>();
  Value _panel;
  GridActions* _actions = nullptr;
};

}  // namespace qel
