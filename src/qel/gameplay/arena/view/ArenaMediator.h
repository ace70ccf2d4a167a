#pragma once

#include <string>
#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/arena/controller/ArenaSystem.h"
#include "qel/gameplay/arena/controller/ContestDoors.h"

namespace qel {

class ArenaPodium;
class ArenaSteps;

/// Rank is height: everybody stands on a step with his number. A tap on a rival moves the light and shows his team, a
/// second one fights. Between two seasons the first three stand on a podium.
class ArenaMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const ShowArena& data);
  void didFinishLaunching() override;
  void resumeWithData(const Payload& result) override;
  void onBack() override { get<ContestDoors>().leave(*this); }
  Value whereabouts() const override { return writeFields(ShowArena{_data.type}); }

 private:
  void refresh();
  void showSteps();
  void showRest();
  void showTime();
  void showTries();
  void showOwnTeam();
  std::string whatComesNext() const;
  void hintAtPrizes();
  void showRival(const ArenaReport::Side& rival);
  void onClickFight();
  void onClickWipe();
  void onClickTeam();
  int partOfSeason() const;
  void followSeason();
  void tellSeason();
  ArenaSystem& arena() const { return placesArena(client(), _data.type); }

  ShowArena _data;
  ArenaSteps* _steps = nullptr;
  ArenaPodium* _podium = nullptr;
  // Which part of which season:
  // Has passed, so that the next one was asked for.
  int _asked = -1;
  // The player has been welcomed to.
  int _followed = -1;
};

}  // namespace qel
