#pragma once

#include "qel/base/QelPopupViewMediator.h"

namespace qel {

/// The club's notice: the owner can change it, others can only read it.
class ClubModifiAnnouncementMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
};

}  // namespace qel
