#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/club/api.h"

namespace qel {

/// Some players whom the club could invite, and a button for others.
class ClubInvitationMediator : public BaseViewMediator {
 public:
  using BaseViewMediator::BaseViewMediator;
  void enterWithData();
  void refreshView() override;

 private:
  void fill(Node& row, const ClubMemberRecord& record);
  /// True while the club has room for another member. Otherwise the player reads in a tip that it is full.
  bool hasFreePlace();
  ClubSystem& _clubs = get<ClubSystem>();
};

}  // namespace qel
