#pragma once

#include <string>
#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/arena/controller/ArenaSystem.h"
#include "qel/gameplay/arena/controller/ContestDoors.h"

namespace qel {

class ArenaPodium;
class ArenaSteps;

/// The player and his rivals on steps: the better the place, the higher the step. A tap on a rival shows his team; a
/// button fights him. Between two seasons the first three stand on a podium.
class ArenaMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const ShowArena& data);
  void didFinishLaunching() override;
  void resumeWithData(const Payload& result) override;
  void onBack() override { get<ContestDoors>().leave(*this); }
  Value linkParameters() const override { return writeFields(ShowArena{_data.type}); }

 private:
  void refresh();
  void showSteps();
  void showRest();
  void showTime();
  void showTries();
  void showOwnTeam();
  std::string encouragement() const;
  void hintAtPrizes();
  void showRival(const ArenaReport::Side& rival);
  void onClickFight();
  void onClickWipe();
  void onClickTeam();
  int seasonPhase() const;
  void noticeSeasonChange();
  void tellSeasonRule();
  ArenaSystem& arena() const { return arenaSystemOf(client(), _data.type); }

  ShowArena _data;
  ArenaSteps* _steps = nullptr;
  ArenaPodium* _podium = nullptr;
  // The seasonPhase() that has ended, so that the server was asked for the next one.
  int _askedPhase = 0;
  // The last seasonPhase() about which the player was told everything.
  int _noticedPhase = 0;
};

}  // namespace qel
