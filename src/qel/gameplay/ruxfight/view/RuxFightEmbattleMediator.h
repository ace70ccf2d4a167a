#pragma once

#include <string>
#include <vector>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/ruxfight/api.h"

namespace qel {

/// Whom to send into each round. All places are filled when it opens, so whoever just closes it misses nothing.
class RuxFightEmbattleMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const ArrangeRux& data);

 private:
  void refresh();
  void showRounds();
  void showHeroes();
  /// The ten first rounds, or the finals.
  void showKind(bool final);
  void choose(int round, int place);
  void onClickHero(const std::string& id);
  int firstOpen() const;
  std::vector<std::string> heroesOf(int round) const;
  bool isFinal() const { return _round > RuxFightPlan::kFristMatchMaxRound; }
  /// Of the kind that is shown: the ten first, or the finals without the wings.
  std::vector<int> roundsOf(const std::string& id) const;
  /// He plays in as many other rounds of this kind as one may.
  bool isTired(const std::string& id) const;
  std::string whenText(const std::string& id) const;

  RuxFightSystem& _system = get<RuxFightSystem>();
  int _round = 1, _place = 0;
  // As the table shows them.
  std::vector<std::string> _heroes;
};

}  // namespace qel
