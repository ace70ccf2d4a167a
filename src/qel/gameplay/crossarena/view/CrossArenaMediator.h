#pragma once

#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/crossarena/controller/CrossArenaSystem.h"

namespace qel {

/// The main screen of the World Stage: the rivals, the player's three teams, his grade and the way to the next one, and
/// what the best player of his town earns for all.
class CrossArenaMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const ShowCrossArena& data);
  void didFinishLaunching() override;
  void resumeWithData(const Payload& result) override;
  void onBack() override { get<ContestDoors>().leave(*this); }

 private:
  void refresh();
  void showSteps();
  void showGrade();
  void showTown();
  void showTime();
  void showButton();
  void showRival(const ArenaReport::Side& rival);
  void showTeams(const std::string& card, const ArenaReport::Side& side);
  void onClickFight();
  bool areFightsOpen() const;
  CrossArenaSystem& system() const { return get<CrossArenaSystem>(); }

  ShowCrossArena _data;
  ArenaSteps* _steps = nullptr;
  ArenaPodium* _podium = nullptr;
  // The state of the season that the screen shows.
  CrossArenaState _state = CrossArenaState::kInvalid;
};

}  // namespace qel
