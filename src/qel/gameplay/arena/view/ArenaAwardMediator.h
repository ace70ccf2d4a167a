#pragma once

#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/arena/controller/ArenaSystem.h"

namespace qel {

inline constexpr View<OfArena> kArenaAwardView{"ArenaAwardView"};

/// The rewards for today's score and for places in this season.
class ArenaAwardMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const OfArena& data);
  void didFinishLaunching() override;
  Value linkParameters() const override { return writeFields(OfArena{_type}); }

 private:
  void showTab(int tab);
  void showHead();
  void setTargets();
  void showKeyPoints(bool byScore);
  void fillCell(Node& cell, int row);
  void onClickGetReward(int row);
  /// The row of the first reward that can be claimed, or else of the next one to earn.
  int rowToSee() const;
  void refresh();
  ArenaSystem& arena() const { return arenaSystemOf(client(), _type); }

  ArenaSystemType _type = ArenaSystemType::kArena;
  ArenaRewardType _tab = ArenaRewardType::kScore;
  std::vector<ArenaRewardEntry> _entries;
};

}  // namespace qel
