#pragma once

#include "qel/base/QelPopupViewMediator.h"

namespace qel {

/// Shows the login service's announcement to all players.
class ServerAnnounceMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
};

}  // namespace qel
