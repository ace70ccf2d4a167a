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

/// The pages for levels and for stars: what the next step gives the piece and its hero, what it takes, and a button.
class EquipGrowthMediator : public EquipPage {
 public:
  using EquipPage::EquipPage;
  void setupView(const EquipGrowthPage& data);
  void refreshView() override;

 private:
  EquipOffer offer() const;
  void showGains(const EquipOffer& offer);
  void showButtons(const EquipOffer& offer);
  /// Shows the button that raises the whole equipment. Returns whether there is something to raise.
  bool showRaiseAll();
  void onClickUp();
  void onClickAll();
  void onClickDiamond();
  void onRaised(const EquipChanged& change);
  std::string lackOf(const HeroEquip& equip) const;
  std::string lackOfAll() const;
  void tellWhatIsMissing();

  // Whether this is the page for stars, not the one for levels and quality.
  bool _stars = false;
  // The piece's level and colour of quality when they were last shown.
  int _level = 0;
  int _colour = 0;
  // The piece for which the hero's combat was last shown.
  std::string _pieceId;
  // The pieces that did not rise when the player last raised the whole equipment.
  std::vector<std::string> _leftOut;
  // The piece and the kind of step for which the player holds the button.
  std::pair<std::string, EquipOffer::Kind> _held;
  GrowthCostsWidget* _costs = nullptr;
  StrengthWidget* _strength = nullptr;
};

}  // namespace qel
