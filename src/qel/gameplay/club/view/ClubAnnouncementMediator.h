#pragma once

#include "qel/base/QelPopupViewMediator.h"

namespace qel {

/// Shows the club's notice, with the leader's name below it.
class ClubAnnouncementMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
};

}  // namespace qel
