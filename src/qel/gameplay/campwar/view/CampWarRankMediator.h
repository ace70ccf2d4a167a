#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/campwar/controller/CampWarSystem.h"

namespace qel {

/// This week's rankings: the four camps by points, and all players by honour.
class CampWarRankMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();

 private:
  using Ranked = protocol::campwar::HonourRanking::Player;

  void showCamps(const std::vector<protocol::campwar::CampRanking::Camp>& camps);
  void fill(Node& row, const Ranked& player);
  /// Fills the player's own row. Returns false to hide it, while no season runs.
  bool fillOwn(Node& row);

  CampWarSystem& _system = get<CampWarSystem>();
  const CampWarGame& _game = _system.getCurrentCampWarGame();
  std::vector<Ranked> _players;
  // The player's place; 0 for none.
  int _own = 0;
};

}  // namespace qel
