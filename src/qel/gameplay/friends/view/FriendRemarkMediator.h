#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/friends/api.h"

namespace qel {

/// The name that only the player calls a friend by.
class FriendRemarkMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const Friend& data);
};

}  // namespace qel
