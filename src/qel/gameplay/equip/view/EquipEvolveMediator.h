#pragma once

#include "qel/gameplay/develop/Events.h"
#include "qel/gameplay/equip/view/EquipPage.h"

namespace qel {

class GrowthCostsWidget;
class Relation;
class StrengthWidget;

/// The page for awakening a piece: another one just like it makes it look new and deepens the bond with its hero. It
/// shows what each level of the bond gives, and the trick that the first one changes.
class EquipEvolveMediator : public EquipPage {
 public:
  using EquipPage::EquipPage;
  void setupView();
  void refreshView() override;

 private:
  const Relation* relation() const;
  void showBonds(const Relation& relation);
  /// Why it can't be awakened yet, or "".
  std::string blocked() const;
  void onClickUp();
  void onClickSkill();
  void onRisen(const EquipChanged& change);

  std::string _pieceId;
  GrowthCostsWidget* _costs = nullptr;
  StrengthWidget* _strength = nullptr;
};

}  // namespace qel
