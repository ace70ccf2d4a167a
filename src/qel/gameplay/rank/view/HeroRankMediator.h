#pragma once

#include "qel/gameplay/rank/view/RankListMediator.h"

namespace qel {

/// The ranking of players by the combat value of one hero. It is loaded anew with every visit.
class HeroRankMediator : public RankListMediator {
 public:
  using RankListMediator::RankListMediator;
  void enterWithData(const ShowHeroRank& data);
  Value linkParameters() const override { return writeFields(ShowHeroRank{ranking().subId}); }
  void onRemove() override;
};

}  // namespace qel
