#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/rank/api.h"

namespace qel {

/// The ranking of players by how quickly they won a stage point. The fights of the first three can be watched.
class StagePointRankMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const ShowStagePointRank& data);
  void onRemove() override;

 private:
  const RankList& list() const;
  void fillRow(Node& cell, const BaseRankRecord& record);
  void watch(int rank, int team);

  RankSystem& _ranks = get<RankSystem>();
  ShowStagePointRank _data;
};

}  // namespace qel
