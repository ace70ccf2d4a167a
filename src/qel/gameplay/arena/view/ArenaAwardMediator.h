#pragma once

#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/arena/controller/ArenaSystem.h"

namespace qel {

inline constexpr View<OfArena> kArenaAwardView{"ArenaAwardView"};

/// What today's score and this season's places have brought.
class ArenaAwardMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const OfArena& data);
  void didFinishLaunching() override;
  Value whereabouts() const override { return writeFields(OfArena{_type}); }

 private:
  void showTab(int tab);
  void showHead();
  void setTargets();
  void showKeyPoints(bool byScore);
  void fillCell(Node& cell, int row);
  void onClickGetReward(int row);
  /// What waits, or else what comes next.
  int rowToSee() const;
  void refresh();
  ArenaSystem& arena() const { return placesArena(client(), _type); }

  ArenaSystemType _type = ArenaSystemType::kArena;
  ArenaRewardType _tab = ArenaRewardType::kScore;
  std::vector<ArenaRewardEntry> _entries;
};

}  // namespace qel
