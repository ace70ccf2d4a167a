#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/crossarena/controller/CrossArenaSystem.h"

namespace qel {

/// The rewards of the World Stage by tab: for today's score, for grades, for the best player of the town, and for
/// places.
class CrossArenaReward : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const ShowCrossArenaReward& data);

 private:
  /// One row of the list on any tab.
  struct Prize {
    // The score, or some places of the grade `id`, as text.
    std::string goal;
    Rewards rewards;
    CrossArenaRewardState state = CrossArenaRewardState::kNone;
    // Why the reward can't be taken yet, or a mark at the place of the player or of his town's best.
    std::string note;
    // The score or the grade, for the request that takes the reward.
    int id = 0;
  };
  void showTab(int tab);
  void refresh();
  std::vector<Prize> prizes() const;
  /// The rewards for all places. The row to which the place `here` belongs is marked.
  std::vector<Prize> placeRewards(std::string_view field, CrossArenaGrades::Place here) const;
  void showHead();
  void fillCell(Node& cell, int row);
  void claim(int id);
  CrossArenaSystem& system() const { return get<CrossArenaSystem>(); }

  CrossArenaRewardView _tab = CrossArenaRewardView::kIntegral;
  std::vector<Prize> _prizes;
};

}  // namespace qel
