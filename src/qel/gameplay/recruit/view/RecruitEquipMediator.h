#pragma once

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/recruit/api.h"

namespace qel {

class TopInfoWidget;

/// The screen that draws equipment. While PotentialTreasureActivity is open, its page is a second tab.
class RecruitEquipMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const RecruitEquip& data);
  void resumeWithData(const Payload&) override { page("main")->refreshView(); }
  void onBack() override {
    if (!_stoneBreaks) dismiss();
  }
  std::string getBackdrop() const override { return ""; }

 private:
  enum PotentialMangerMainViewType { kEquipStage = 1, kPotentialStage = 2 };
  void showTab(PotentialMangerMainViewType tab);

  TopInfoWidget* _top = nullptr;
  // While a stone of PotentialTreasureActivity breaks, the player can't leave the screen.
  bool _stoneBreaks = false;
};

}  // namespace qel
