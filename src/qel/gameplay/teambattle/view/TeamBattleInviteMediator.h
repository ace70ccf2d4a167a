#pragma once

#include "common/Value.h"
#include "qel/base/QelPopupViewMediator.h"

namespace qel {

/// Lists friends who are online, and neighbours, whom the server plays. A tap invites one of them.
class TeamBattleInviteMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();

 private:
  void invite(const std::string& rid);
  void removeNewMembers();
  void show(const Value& players);
  Value _players;
};

}  // namespace qel
