#pragma once

#include "qel/gameplay/rank/view/RankListMediator.h"

namespace qel {

/// Who has the strongest of one hero. Its list begins anew with every visit.
class HeroRankMediator : public RankListMediator {
 public:
  using RankListMediator::RankListMediator;
  void enterWithData(const ShowHeroRank& data);
  void onRemove() override;
};

}  // namespace qel
