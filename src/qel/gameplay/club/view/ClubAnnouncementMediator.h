#pragma once

#include "qel/base/QelPopupViewMediator.h"

namespace qel {

/// The notice of the club, and who pinned it up.
class ClubAnnouncementMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
};

}  // namespace qel
