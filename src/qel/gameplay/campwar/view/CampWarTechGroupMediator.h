#pragma once

#include <string>

#include "qel/base/BaseViewMediator.h"
#include "qel/gameplay/campwar/controller/CampWarSystem.h"

namespace qel {

/// The techs that the whole camp raises together, a line for each week of the season. The holder of the highest title
/// recommends one of them.
class CampWarTechGroupMediator : public BaseViewMediator {
 public:
  using BaseViewMediator::BaseViewMediator;
  void setupView();
  void refreshView() override { updateView(); }

 private:
  void updateView();
  void showWeeks();
  void updateCell(Node& line, int week, const Value& techs);
  void onClickIcon(const std::string& id);
  void onClickSelect();

  CampWarSystem& _system = get<CampWarSystem>();
  const CampWarGame& _game = _system.getCurrentCampWarGame();
  bool _choosesRecommended = false;
  std::string _chosen;
};

}  // namespace qel
