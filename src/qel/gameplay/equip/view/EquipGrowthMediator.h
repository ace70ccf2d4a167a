#pragma once

#include <string>
#include <utility>
#include <vector>

#include "qel/gameplay/develop/Events.h"
#include "qel/gameplay/equip/controller/EquipOffer.h"
#include "qel/gameplay/equip/view/EquipPage.h"

namespace qel {

class GrowthCostsWidget;
class StrengthWidget;

/// The pages for sewing and for stars: what the next step gives the piece and its hero, what it takes, and a button.
class EquipGrowthMediator : public EquipPage {
 public:
  using EquipPage::EquipPage;
  void setupView(const EquipGrowthPage& data);
  void refreshView() override;

 private:
  EquipOffer offer() const;
  void showGains(const EquipOffer& offer);
  void showButtons(const EquipOffer& offer);
  bool showWholeCostume();
  void onClickUp();
  void onClickAll();
  void onClickDiamond();
  void onRisen(const EquipChanged& change);
  void tellWhoWaits();

  bool _stars = false;
  // That was celebrated last.
  int _level = 0;
  int _colour = 0;
  // That the strength was shown for.
  std::string _pieceId;
  // Pieces for which the whole costume, now being sewn, has nothing.
  std::vector<std::string> _leftOut;
  // The piece and the step on which a finger rests.
  std::pair<std::string, EquipOffer::Kind> _held;
  GrowthCostsWidget* _costs = nullptr;
  StrengthWidget* _strength = nullptr;
};

}  // namespace qel
