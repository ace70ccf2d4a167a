#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/ladder/controller/FriendPvpSystem.h"

namespace qel {

/// An invitation to a duel.
class FriendPvpInvitePopMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const FriendPvpInvitation& invitation);
  /// A tap beside the popup says "Not now", too.
  void onTouchMaskLayer() override { refuse(); }

 private:
  void refuse();
  // The role id of the player who has sent the invitation.
  std::string _host;
};

}  // namespace qel
