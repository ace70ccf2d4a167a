#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/friends/api.h"

namespace qel {

/// Sends a friend request, with a message.
class FriendAddPopMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const Friend& data);

 private:
  void onClickApply();
  Friend _friend;
};

}  // namespace qel
