#pragma once

#include "qel/base/QelPopupViewMediator.h"

namespace qel {

/// The club's notice, which the leader can change here.
class ClubModifiAnnouncementMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
};

}  // namespace qel
