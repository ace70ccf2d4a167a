#pragma once

#include "qel/gameplay/rank/view/RankListMediator.h"

namespace qel {

/// The ranking of the World Stage: all players with town, club and grade. The player can cheer for the leader.
class CrossArenaRankListMediator : public RankListMediator {
 public:
  using RankListMediator::RankListMediator;
  void enterWithData();

 protected:
  std::string subtitleOf(const BaseRankRecord& record) const override { return clubOf(record); }
  void fillRow(Node& row, const BaseRankRecord& record) override;
  bool mayBow(const BaseRankRecord&) const override { return true; }
  bool hasBows() const override { return true; }
  void bow(const BaseRankRecord& first) override;
};

}  // namespace qel
