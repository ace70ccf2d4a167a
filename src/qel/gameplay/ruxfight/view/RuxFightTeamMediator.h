#pragma once

#include <string>
#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/ruxfight/api.h"

namespace qel {

/// The player's own rounds, the newest first.
class RuxFightTeamMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  std::string getBackdrop() const override { return {}; }
  void setupView();
  void refreshView() override;

 private:
  void tick();
  void fillCell(Node& cell, int index);
  void fillSide(Node& side, const std::string& name, int level, const std::vector<RuxHero>& heroes,
                const std::vector<double>& combats, int result);
  void fillBattleCell(Node& cell, int round);
  void fillFinishedCell(Node& cell, int round);
  void onClickPlay(int index);
  void onClickPlayer(int index, bool isMe);
  bool hasNoBattle(int round);
  int roundOf(int index) const;
  /// Whether the row has the round that comes or is on; all others are over.
  bool isBattleCell(int index) const;

  RuxFightSystem& _system = get<RuxFightSystem>();
};

}  // namespace qel
