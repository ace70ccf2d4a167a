#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/hero/api.h"

namespace qel {

/// Shows new sects, and notes that the player has seen them.
class SectNewSectGetMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const NewSect& data);

 private:
  void addSect(const std::string& id);
};

}  // namespace qel
