#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/ladder/controller/FriendPvpSystem.h"

namespace qel {

/// Who has won, and back to the room.
class FriendPvpEndMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const FriendPvpEnd& end);
  void onTouchMaskLayer() override {}
  void onBack() override { get<FriendPvpSystem>().gotoFriendPvpView(); }
};

}  // namespace qel
