#pragma once

#include <string>
#include <vector>

#include "qel/gameplay/myth/view/MythCellMediator.h"
#include "qel/gameplay/myth/view/MythViews.h"

namespace qel {

/// Fighters of whom the player may invite one: lent heroes, or heroes of his own. During a tutorial the popup closes
/// only with an invitation. The player's own heroes are many, so taps beside the popup don't close it while he scrolls.
class MythChooseHeroMediator : public MythCellMediator {
 public:
  using MythCellMediator::MythCellMediator;
  void enterWithData(const MythChoice& data);
  void didFinishEnterTransition() override;
  void onTouchMaskLayer() override;
  void onBack() override;

 private:
  void fill(Node& cell, int place);
  Node& cell(int place) const;
  void invite(int place);
  void highlight(int place, bool out);
  void animateJoining(int place);
  void chosen();
  MythSystem& _system = get<MythSystem>();
  MythChoice _data;
  std::vector<std::string> _heroes;
  // The combat value that each hero in `_heroes` would have.
  std::vector<double> _combats;
  // Whether the player's own heroes are offered, not lent ones.
  bool _own = false;
  // The place of the hero whose details were opened last, from 1; 0 before.
  int _index = 0;
  // A hero was invited, so nobody else can be.
  bool _joins = false;
};

}  // namespace qel
