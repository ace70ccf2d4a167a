#pragma once

#include <set>
#include <string>
#include <vector>

#include "qel/gameplay/equip/view/EquipPage.h"

namespace qel {

class EquipRefineSlot;
class StrengthWidget;
struct GrowthStep;

/// The page for refining: what each slot gives and how far it can go. Refined numbers and
/// raised limits stand beside the old ones until the player saves them, even when the player comes back later.
class EquipRefineMediator : public EquipPage {
 public:
  using EquipPage::EquipPage;
  void setupView();
  void refreshView() override;

 private:
  // Which results wait until the player takes them. NoGain: refining has changed no number.
  enum class Unsaved { Nothing, NoGain, Numbers, Limits };
  Unsaved unsaved() const;
  void showSlot(Node& line, const EquipRefineSlot& slot);
  void showStrength(Unsaved state);
  void showStep(const std::string& button, const GrowthStep& step);
  void refine(bool special);
  std::vector<std::string> locked() const { return {_locked.begin(), _locked.end()}; }

  std::string _pieceId;
  // Slots that the next roll leaves alone.
  std::set<std::string> _locked;
  StrengthWidget* _strength = nullptr;
};

}  // namespace qel
