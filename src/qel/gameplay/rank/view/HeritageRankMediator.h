#pragma once

#include "qel/gameplay/rank/view/RankListMediator.h"

namespace qel {

/// Who owns the finest masks.
class HeritageRankMediator : public RankListMediator {
 public:
  using RankListMediator::RankListMediator;
  void enterWithData();
};

}  // namespace qel
