#pragma once

#include "qel/gameplay/rank/view/RankListMediator.h"

namespace qel {

/// The main screen of the rankings, with a tab for each one that is open.
class RankMediator : public RankListMediator {
 public:
  using RankListMediator::RankListMediator;
  void enterWithData(const ShowRank& data);
  Value linkParameters() const override { return writeFields(ShowRank{ranking().tabNumber}); }
  void onRemove() override;

 protected:
  std::string valueOf(const BaseRankRecord& record) const override;
};

}  // namespace qel
