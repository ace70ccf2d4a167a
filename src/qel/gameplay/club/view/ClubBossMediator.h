#pragma once

#include <string>

#include "qel/gameplay/club/controller/ClubBossSystem.h"
#include "qel/gameplay/club/view/ClubScreen.h"
#include "qel/gameplay/club/view/ClubViews.h"

namespace qel {

/// The club boss, who stands the higher the more health he has. A line leads from his head to the chart of his health,
/// and the reward boxes above that mark can be taken.
class ClubBossMediator : public ClubScreen {
 public:
  using ClubScreen::ClubScreen;
  void enterWithData(const ShowClubBoss& data);
  void resumeWithData(const Payload&) override;
  void onBack() override;
  std::string getBackdrop() const override { return {}; }

 private:
  void refresh();
  void showClubBoss();
  void moveBoss(bool animated);
  void showBoxes();
  void showRace();
  void showHits(const char* place, const ClubBossPkClubInfo& club);
  void openBox(int index);
  void openPoint(const std::string& pointId);
  void askQuickFight();
  void openTeam();
  const ClubBoss& boss() const { return _system.getClubBoss(); }
  ClubBossSystem& _system = get<ClubBossSystem>();
  // The id of the boss who is drawn.
  std::string _shown;
  // The boss was hit since the server was last asked who did it.
  bool _hasNewHit = false;
};

}  // namespace qel
