#pragma once

#include "qel/base/QelAreaViewMediator.h"

namespace qel {

/// All game servers with the lamp of their state; a tap chooses one and goes back.
class ServerListMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData();
};

}  // namespace qel
