#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/friends/api.h"

namespace qel {

/// The words that go with an application.
class FriendAddPopMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const Friend& data);

 private:
  void onClickApply();
  Friend _friend;
};

}  // namespace qel
