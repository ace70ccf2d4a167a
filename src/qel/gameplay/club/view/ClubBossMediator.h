#pragma once

#include <string>

#include "qel/gameplay/club/controller/ClubBossSystem.h"
#include "qel/gameplay/club/view/ClubScreen.h"
#include "qel/gameplay/club/view/ClubViews.h"

namespace qel {

/// The screen of the club boss. The more health he has left, the higher he stands. Beside him a chart shows his health,
/// with reward boxes that open when it falls below them.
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
  // The id of the boss whose figure is on the screen.
  std::string _shown;
  // The boss has lost health since the server was last asked which players did that.
  bool _hasNewHit = false;
};

}  // namespace qel
