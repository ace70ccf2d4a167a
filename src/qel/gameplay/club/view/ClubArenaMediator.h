#pragma once

#include <string>

#include "qel/gameplay/club/ClubArenaSystem.h"
#include "qel/gameplay/club/view/ClubRoom.h"

namespace qel {

/// Sports day: eight pennants on a line, and three blackboards. The lit one is where a victory helps the club most.
class ClubArenaMediator : public ClubRoom {
 public:
  using ClubRoom::ClubRoom;
  void enterWithData();
  void resumeWithData(const Payload&) override { _system.requestGetMainInfo(); }
  void onBack() override;
  std::string getBackdrop() const override { return {}; }

 private:
  void refresh();
  void showWhatItIs();
  void showClubs();
  void addTheme(const ClubArenaThemeRecord& theme);
  void showTime();
  ClubArenaSystem& _system = get<ClubArenaSystem>();
  // Theme
  std::string _chosen;
};

}  // namespace qel
