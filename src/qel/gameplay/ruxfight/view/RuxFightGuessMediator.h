#pragma once

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/ruxfight/api.h"

namespace qel {

/// Bets: a row for each player with the odds and two buttons, for a small bet and a big one. One bet a day.
class RuxFightGuessMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData();

 private:
  void askOdds();
  void refresh();
  void fillRow(Node& cell, const RuxFightOddPlayer& player);
  /// At odds of 1, which a sure winner has, the text says that only the stake comes back.
  std::string oddsText(double odd) const;
  void onClickBet(int row, int type);
  void stamp(const std::string& rid);
  void closeBets();

  RuxFightSystem& _system = get<RuxFightSystem>();
  // The row whose stamp is coming down, from 1; 0 for none.
  int _stampedRow = 0;
};

}  // namespace qel
