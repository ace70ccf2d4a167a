#pragma once

#include "qel/gameplay/rank/view/RankListMediator.h"

namespace qel {

/// A single ranking, which the caller chooses with ShowSubRank.
class SubRankMediator : public RankListMediator {
 public:
  using RankListMediator::RankListMediator;
  void enterWithData(const ShowSubRank& data);
  Value linkParameters() const override {
    return writeFields(ShowSubRank{ranking().type, ranking().subId, ranking().tab, ranking().value});
  }
};

}  // namespace qel
