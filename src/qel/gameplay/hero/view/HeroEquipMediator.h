#pragma once

#include "qel/gameplay/hero/controller/EquipOffer.h"
#include "qel/gameplay/hero/view/HeroPieceMediator.h"

namespace qel {

/// Sews a piece of equipment: level by level, and then a finer cut.
class HeroEquipMediator : public HeroPieceMediator {
 public:
  using HeroPieceMediator::HeroPieceMediator;

 private:
  void setupPiece() override;
  void showPage(const HeroEquip& piece) override;
  void showGains(const EquipOffer& offer);
  void onClickUp();
  void onClickAll();
};

}  // namespace qel
