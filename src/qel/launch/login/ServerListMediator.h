#pragma once

#include "qel/base/QelAreaViewMediator.h"

namespace qel {

/// All game servers, each with a dot in the colour of its state. A tap chooses a server and goes back.
class ServerListMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData();
};

}  // namespace qel
