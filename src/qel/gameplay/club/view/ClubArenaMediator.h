#pragma once

#include <string>

#include "qel/gameplay/club/ClubArenaSystem.h"
#include "qel/gameplay/club/view/ClubScreen.h"
#include "qel/gameplay/club/view/ClubViews.h"

namespace qel {

/// The screen of the club arena: the ranking of the league's clubs, and the week's three themes. At first the theme is
/// chosen in which a victory brings the player most points.
class ClubArenaMediator : public ClubScreen {
 public:
  using ClubScreen::ClubScreen;
  void enterWithData(const ShowClubArena& data);
  void didFinishLaunching() override;
  void resumeWithData(const Payload&) override { _system.requestGetMainInfo(); }
  void onBack() override;
  std::string getBackdrop() const override { return {}; }

 private:
  void refresh();
  void showWhatItIs();
  void showClubs();
  void addTheme(const ClubArenaThemeRecord& theme);
  void showTime();
  ShowClubArena _data;
  ClubArenaSystem& _system = get<ClubArenaSystem>();
  // The id of the chosen theme.
  std::string _chosen;
};

}  // namespace qel
