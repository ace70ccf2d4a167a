#pragma once

#include "qel/base/QelPopupViewMediator.h"

namespace qel {

/// The club's notice, with the owner's name.
class ClubAnnouncementMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
};

}  // namespace qel
