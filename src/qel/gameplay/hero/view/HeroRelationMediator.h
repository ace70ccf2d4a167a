#pragma once

#include "qel/gameplay/hero/view/HeroPieceMediator.h"

namespace qel {

/// What a hero and a piece of its equipment mean to each other, what they already give each other for it, and how they
/// grow closer.
class HeroRelationMediator : public HeroPieceMediator {
 public:
  using HeroPieceMediator::HeroPieceMediator;

 private:
  void setupPiece() override;
  void showPage(const HeroEquip& piece) override;
  void onClickUp();
};

}  // namespace qel
