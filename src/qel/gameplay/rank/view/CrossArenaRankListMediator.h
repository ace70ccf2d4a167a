#pragma once

#include "qel/gameplay/rank/view/RankListMediator.h"

namespace qel {

/// The World Stage: everybody with his town, club and grade. Whoever leads is cheered.
class CrossArenaRankListMediator : public RankListMediator {
 public:
  using RankListMediator::RankListMediator;
  void enterWithData();

 protected:
  std::string homeOf(const BaseRankRecord& record) const override { return clubOf(record); }
  void fillRow(Node& row, const BaseRankRecord& record) override;
  bool mayBow(const BaseRankRecord&) const override { return true; }
  bool hasBows() const override { return true; }
  void bow(const BaseRankRecord& first) override;
};

}  // namespace qel
