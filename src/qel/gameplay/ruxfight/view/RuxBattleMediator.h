#pragma once

#include "qel/battle/view/BattleMainMediator.h"

namespace qel {

/// The stage of Top Billing. Nobody plays there, so what counts is how near each side is to its great moment: a bar for
/// each sums up the flair of all who stand.
class RuxBattleMediator : public BattleMainMediator {
 public:
  using BattleMainMediator::BattleMainMediator;
  void didFinishLaunching() override;
  void adjustLayout(const ViewFrame& frame) override;

 protected:
  void advanceOwn(double milliseconds) override;

 private:
  void setupTeamsRageBar();
  void placeRage();
  void showRage(Node& bar, bool own);
  Node* _rage = nullptr;
};
inline constexpr View<BattlePlay> kRuxPlayerView{"ruxPlayer"};

/// Percent of a team's bar: rounded up, and never quite empty.
int teamRage(const BattleModel& battle, bool own, std::string_view player);

}  // namespace qel
