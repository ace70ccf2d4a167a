/*
 * Declares a popup whose rival side is filled once from the passed data, while the player's own
 * side can be drawn again at any time.
 */
#pragma once

#include <string>
#include <vector>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/friends/api.h"

namespace qel {

/// Shows both teams before a duel.
class FriendPkTeamMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const FriendPk& data);

 private:
  void showOwn();
  void showTeam(const char* side, const std::string& name, const std::vector<std::string>& heroes, double combat);
};

}  // namespace qel
