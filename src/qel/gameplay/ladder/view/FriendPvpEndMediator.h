#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/ladder/controller/FriendPvpSystem.h"

namespace qel {

/// The result of a duel, with buttons back to the room and out of it.
class FriendPvpEndMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const FriendPvpEnd& end);
  void onTouchMaskLayer() override {}
  void onBack() override { get<FriendPvpSystem>().gotoFriendPvpView(); }
};

}  // namespace qel
