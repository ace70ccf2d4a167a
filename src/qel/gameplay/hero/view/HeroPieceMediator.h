#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/hero/api.h"

namespace qel {

class Cell;
class GrowthCostsWidget;
class HeroEquip;

/// A piece of equipment in a cell, in the colour of its quality.
void showPiece(Cell& cell, const HeroEquip& piece);

/// What the popups about one piece of a hero's equipment have in common: its name and picture, what the next step
/// takes, and arrows to the other pieces.
class HeroPieceMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const HeroEquipPlace& data);

 protected:
  /// Once, before the first refresh.
  virtual void setupPiece() = 0;
  virtual void showPage(const HeroEquip& piece) = 0;

  const HeroEquip& piece() const;
  const std::string& heroId() const { return _data.heroId; }
  GrowthCostsWidget& costs() const { return *_costs; }
  /// Lines of a list that are copies of a template: as many as asked for, the others hidden.
  Node& line(Node& list, const char* pattern, std::size_t place);
  void refresh();
  void onRisen();

 private:
  void turn(int step);
  HeroEquipPlace _data;
  GrowthCostsWidget* _costs = nullptr;
};

}  // namespace qel
