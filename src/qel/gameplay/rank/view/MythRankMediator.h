#pragma once

#include "qel/gameplay/rank/view/RankListMediator.h"

namespace qel {

/// The ranking of players over all maps of the Moth Map.
class MythRankMediator : public RankListMediator {
 public:
  using RankListMediator::RankListMediator;
  void enterWithData(const ShowRank& data);
};

}  // namespace qel
