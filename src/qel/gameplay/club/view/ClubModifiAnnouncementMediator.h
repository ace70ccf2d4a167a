#pragma once

#include "qel/base/QelPopupViewMediator.h"

namespace qel {

/// Only the owner has the pins; others can read what stands there.
class ClubModifiAnnouncementMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
};

}  // namespace qel
