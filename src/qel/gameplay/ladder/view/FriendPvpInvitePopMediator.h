#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/ladder/controller/FriendPvpSystem.h"

namespace qel {

/// An invitation to a duel.
class FriendPvpInvitePopMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const FriendPvpInvitation& invitation);
};

}  // namespace qel
