#pragma once

#include "qel/gameplay/develop/Events.h"
#include "qel/gameplay/equip/view/EquipPage.h"

namespace qel {

class GrowthCostsWidget;
class Relation;
class StrengthWidget;

/// The page for awakening a piece, which changes its look and raises the hero's relation to it. It shows what each
/// level of the relation gives, and the skill that the first one changes.
class EquipEvolveMediator : public EquipPage {
 public:
  using EquipPage::EquipPage;
  void setupView();
  void refreshView() override;

 private:
  const Relation* relation() const;
  void showRelation(const Relation& relation);
  /// Why the piece can't be awakened yet, or "".
  std::string blocked() const;
  void onClickUp();
  void onClickSkill();
  void onAwakened(const EquipChanged& change);

  std::string _pieceId;
  GrowthCostsWidget* _costs = nullptr;
  StrengthWidget* _strength = nullptr;
};

}  // namespace qel
