#pragma once

#include "qel/gameplay/rank/view/RankListMediator.h"

namespace qel {

/// The rankings of the Camp Arena, with a tab for each camp.
class ArenaGroupRankMediator : public RankListMediator {
 public:
  using RankListMediator::RankListMediator;
  void enterWithData(const ShowArenaGroupRank& data);
};

}  // namespace qel
