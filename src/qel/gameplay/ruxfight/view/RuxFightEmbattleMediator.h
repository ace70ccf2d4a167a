#pragma once

#include <string>
#include <vector>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/ruxfight/api.h"

namespace qel {

/// The player chooses his heroes for each round. All places are filled already, so closing it at once does no harm.
class RuxFightEmbattleMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const ArrangeRux& data);

 private:
  void refresh();
  void showRounds();
  void showHeroes();
  /// Shows the first ten rounds, or the last three.
  void showKind(bool final);
  void choose(int round, int place);
  void onClickHero(const std::string& id);
  /// The first round whose team can still be changed. Those before it are over, or about to be fought.
  int firstOpenRound() const;
  std::vector<std::string> heroesOf(int round) const;
  bool isFinal() const { return _round > RuxFightPlan::kFristMatchMaxRound; }
  // The first and the last round of those that are shown: the first ten, or the last three
  int firstOfKind() const { return isFinal() ? RuxFightPlan::kFirstFinal : 1; }
  int lastOfKind() const { return isFinal() ? RuxFightPlan::kLastRound : RuxFightPlan::kFristMatchMaxRound; }
  /// The rounds in which a hero plays, of those that are shown.
  std::vector<int> roundsOf(const std::string& id) const;
  /// Whether the hero already plays in as many other rounds of this kind as he may.
  bool isTired(const std::string& id) const;
  std::string roundsText(const std::string& id) const;

  RuxFightSystem& _system = get<RuxFightSystem>();
  int _round = 1, _place = 0;
  // The ids of the player's heroes, in the order of the table.
  std::vector<std::string> _heroes;
};

}  // namespace qel
