#pragma once

#include <string>
#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/arena/controller/ArenaSystem.h"

namespace qel {

class ArenaStand;

/// Rank is height: everybody stands on a step with his number. A tap on a rival moves the light and shows his team, a
/// second one fights. Between two seasons the first three stand on a podium.
class ArenaMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const ShowArena& data);
  void didFinishLaunching() override;
  void resumeWithData(const Payload& result) override;

 private:
  void refresh();
  void showSteps();
  void showRest();
  void showTime();
  void showTries();
  void choose(const std::string& rid);
  const ArenaReport::Side* chosen() const;
  void onClickFight();
  void onClickWipe();
  void onClickBuy();
  void onClickTeam();
  void tellSeason();
  ArenaSystem& arena() const { return placesArena(client(), _data.type); }

  ShowArena _data;
  std::string _chosen;  // a role id
  int _asked = -1;      // for which part of which season the next one was asked
  struct Stand {
    std::string rid;
    ArenaStand* widget;
  };
  std::vector<Stand> _stands;
};

}  // namespace qel
