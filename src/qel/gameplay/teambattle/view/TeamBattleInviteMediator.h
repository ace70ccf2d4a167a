#pragma once

#include "common/Value.h"
#include "qel/base/QelPopupViewMediator.h"

namespace qel {

/// Friends who are here, and neighbours. One tap asks them.
class TeamBattleInviteMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();

 private:
  void leaveOutWhoCame();
  void show(const Value& players);
  Value _players;
};

}  // namespace qel
