#pragma once

#include <string>
#include <vector>

#include "qel/gameplay/myth/view/MythSheetMediator.h"
#include "qel/gameplay/myth/view/MythViews.h"

namespace qel {

/// Faces in the holes of a sheet: strangers, or heroes of the player's own who got lost here. During a tutorial the
/// only way out is to invite one. The player's own are many, and a finger that scrolls them must not close the sheet.
class MythChooseHeroMediator : public MythSheetMediator {
 public:
  using MythSheetMediator::MythSheetMediator;
  void enterWithData(const MythChoice& data);
  void didFinishEnterTransition() override;
  void onTouchMaskLayer() override;
  void onBack() override;

 private:
  void fill(Node& cell, int place);
  Node& cell(int place) const;
  void invite(int place);
  void leanOut(int place, bool out);
  void climbThrough(int place);
  void chosen();
  MythSystem& _system = get<MythSystem>();
  MythChoice _data;
  std::vector<std::string> _heroes;
  // How strong each of them would be.
  std::vector<double> _combats;
  bool _own = false;
  // Whose closer look was opened last.
  int _index = 0;
  // He is on his way, and nobody else can be asked.
  bool _joins = false;
};

}  // namespace qel
