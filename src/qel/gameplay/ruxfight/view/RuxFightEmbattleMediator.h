#pragma once

#include <string>
#include <vector>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/ruxfight/api.h"

namespace qel {

/// Whom to send into each round.
class RuxFightEmbattleMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const ArrangeRux& data);

 private:
  void refresh();
  void showRounds();
  void showHeroes();
  void choose(int round, int place);
  void onClickHero(const std::string& id);
  int firstOpen() const;
  std::vector<std::string> heroesOf(int round) const;
  int fought(const std::string& id, int round) const;
  /// How often one of so many may play in the rounds of this kind.
  int mostRounds(std::size_t heroes) const;

  RuxFightSystem& _system = get<RuxFightSystem>();
  int _round = 1, _place = 0;
};

}  // namespace qel
