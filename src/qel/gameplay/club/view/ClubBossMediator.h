#pragma once

#include <string>

#include "qel/gameplay/club/controller/ClubBossSystem.h"
#include "qel/gameplay/club/view/ClubRoom.h"
#include "qel/gameplay/club/view/ClubViews.h"

namespace qel {

/// The Giant comes up through the trap, as tall as he is healthy. A thread leads from his head to the mark on the
/// chart, and the parcels above it can be taken.
class ClubBossMediator : public ClubRoom {
 public:
  using ClubRoom::ClubRoom;
  void enterWithData(const ShowClubBoss& data);
  void resumeWithData(const Payload&) override;
  void onBack() override;
  std::string getBackdrop() const override { return {}; }

 private:
  void refresh();
  void showClubBoss();
  void sink(bool animated);
  void showBoxes();
  void showRace();
  void showHits(const char* place, const ClubBossPkClubInfo& club);
  void openBox(int index);
  void openPoint(const std::string& pointId);
  void sendTeam();
  void openTeam();
  const ClubBoss& boss() const { return _system.getClubBoss(); }
  ClubBossSystem& _system = get<ClubBossSystem>();
  // The Giant who stands there.
  std::string _shown;
  // Since the server was asked.
  bool _hit = false;
};

}  // namespace qel
