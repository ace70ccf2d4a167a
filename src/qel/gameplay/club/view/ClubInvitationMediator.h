#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/club/api.h"

namespace qel {

/// Players who could be invited, some at a time.
class ClubInvitationMediator : public BaseViewMediator {
 public:
  using BaseViewMediator::BaseViewMediator;
  void enterWithData();
  void refreshView() override;

 private:
  void fill(Node& row, const ClubMemberRecord& record);
  /// False when the club is full; then a tip says so.
  bool hasFreePlace();
  ClubSystem& _clubs = get<ClubSystem>();
};

}  // namespace qel
