#pragma once

#include <string>
#include <vector>

#include "qel/base/QelPopupViewMediator.h"

namespace qel {

/// The hero that the player lends to the team. Nobody stands there twice.
class TeamBattleHeroMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();

 private:
  void onClickOnTeam(const std::string& hero);
  std::vector<std::string> _list;
};

}  // namespace qel
