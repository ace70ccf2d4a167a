#pragma once

#include "qel/battle/view/BattleMainMediator.h"

namespace qel {

/// Shows a fight of Top Billing. Nobody plays there, so what counts is how near each side is to its unique skills: a
/// bar for each sums up the rage of all heroes who stand.
class RuxBattleMediator : public BattleMainMediator {
 public:
  using BattleMainMediator::BattleMainMediator;
  void didFinishLaunching() override;
  void adjustLayout(const ViewFrame& frame) override;

 protected:
  void afterEachFrame() override;

 private:
  void setupTeamsRageBar();
  void placeRage();
  void showRage(Node& bar, bool own);
  Node* _rage = nullptr;
};
inline constexpr View<BattlePlay> kRuxPlayerView{"ruxPlayer"};

/// How full a team's rage bar is, in percent: rounded up, and at least 1.
int teamRage(const BattleModel& battle, bool own, std::string_view player);

}  // namespace qel
