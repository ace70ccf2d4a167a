#pragma once

#include "qel/gameplay/rank/view/RankListMediator.h"

namespace qel {

/// The ranking of players by their masks.
class HeritageRankMediator : public RankListMediator {
 public:
  using RankListMediator::RankListMediator;
  void enterWithData();
};

}  // namespace qel
