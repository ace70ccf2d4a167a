#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/crossarena/controller/CrossArenaSystem.h"

namespace qel {

/// What today's score, the grades and the best of our town have brought, and what each place is worth.
class CrossArenaReward : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const ShowCrossArenaReward& data);

 private:
  /// One cell of any tab.
  struct Prize {
    // A score, or some places of the grade `id`
    std::string goal;
    Rewards rewards;
    CrossArenaRewardState state = CrossArenaRewardState::kNone;
    // Why it can't be taken yet, or that somebody stands there.
    std::string note;
    // A score or a grade.
    int id = 0;
  };
  void showTab(int tab);
  void refresh();
  std::vector<Prize> prizes() const;
  /// What each place gets; one of them is `here`.
  std::vector<Prize> bands(std::string_view field, CrossArenaGrades::Place here) const;
  void showHead();
  void fillCell(Node& cell, int row);
  void claim(int id);
  CrossArenaSystem& stage() const { return get<CrossArenaSystem>(); }

  CrossArenaRewardView _tab = CrossArenaRewardView::kIntegral;
  std::vector<Prize> _prizes;
};

}  // namespace qel
