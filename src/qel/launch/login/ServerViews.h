#pragma once

#include "qel/base/QelAreaViewMediator.h"
#include "qel/base/QelPopupViewMediator.h"

namespace qel {

/// All game servers with the lamp of their state; a tap chooses one and goes back.
class ServerListMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData();
};

/// What the theatre wants everybody to know.
class ServerAnnounceMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
};

}  // namespace qel
