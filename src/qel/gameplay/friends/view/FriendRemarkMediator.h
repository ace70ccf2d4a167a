#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/friends/api.h"

namespace qel {

/// Lets the player give a friend a name that only he sees.
class FriendRemarkMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const Friend& data);
};

}  // namespace qel
