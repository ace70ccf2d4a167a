#pragma once

#include "qel/gameplay/rank/view/RankListMediator.h"

namespace qel {

/// Who has come furthest on all maps of the moths.
class MythRankMediator : public RankListMediator {
 public:
  using RankListMediator::RankListMediator;
  void enterWithData(const ShowRank& data);
};

}  // namespace qel
