#pragma once

#include "qel/gameplay/hero/controller/CostumeOffer.h"
#include "qel/gameplay/hero/view/HeroPieceMediator.h"

namespace qel {

/// Sews a piece of costume: level by level, and then a finer cut.
class HeroCostumeMediator : public HeroPieceMediator {
 public:
  using HeroPieceMediator::HeroPieceMediator;

 private:
  void setupPiece() override;
  void showPage(const HeroEquip& piece) override;
  void showGains(const CostumeOffer& offer);
  void onClickUp();
  void onClickAll();
};

}  // namespace qel
