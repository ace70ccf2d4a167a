#pragma once

#include <string>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/campwar/controller/CampWarSystem.h"

namespace qel {

class CostWidget;

/// The player's techs, a line for each level of his base, and on a second tab those of his camp.
class CampWarTechPersonMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData();
  std::string getBackdrop() const override { return {}; }

 private:
  void updateView();
  void showCurrencies();
  bool maySupportTech() const;
  void refreshTitle();
  void refreshFirstCell();
  void refreshCell(Node& line, int row);
  void showTab(bool ours);
  void onClickIcon(const std::string& id, bool isBaseTech);
  void onClickBase();
  void playEnterAnimation();

  CampWarSystem& _system = get<CampWarSystem>();
  const CampWarGame& _game = _system.getCurrentCampWarGame();
  CostWidget* _cost = nullptr;
};

}  // namespace qel
