#pragma once

#include <string>
#include <vector>

#include "qel/base/QelPopupViewMediator.h"

namespace qel {

/// Lets the player choose the hero whom he brings. A team can have each hero only once.
class TeamBattleHeroMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();

 private:
  void onClickOnTeam(const std::string& hero);
  std::vector<std::string> _list;
};

}  // namespace qel
