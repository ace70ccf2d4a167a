#pragma once

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/ruxfight/api.h"

namespace qel {

/// Adda's counter: whom, how likely, two prices. One bet a day.
class RuxFightGuessMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData();

 private:
  void askOdds();
  void refresh();
  void fillRow(Node& cell, const RuxFightOddPlayer& player);
  /// Whoever is sure to win brings nothing but the stake.
  std::string oddsText(double odd) const;
  void onClickBet(int row, int type);
  void stamp(const std::string& rid);
  void closeBets();

  RuxFightSystem& _system = get<RuxFightSystem>();
  // The row whose stamp comes down.
  int _betted = 0;
};

}  // namespace qel
