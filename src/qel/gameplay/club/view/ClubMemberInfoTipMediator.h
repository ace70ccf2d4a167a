#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/club/api.h"

namespace qel {

/// The card of a player: his heroes, slogan and camp.
class ClubMemberInfoTipMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const ClubMemberRecord& data);

 private:
  void showBlacklisted();
  ClubMemberRecord _record;
  bool _isBlacklisted = false;
};

}  // namespace qel
