#pragma once

#include "qel/base/QelPopupViewMediator.h"

namespace qel {

/// What the theatre wants everybody to know.
class ServerAnnounceMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
};

}  // namespace qel
