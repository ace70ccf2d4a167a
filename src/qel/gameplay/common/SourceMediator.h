#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/common/ItemTipsView.h"

namespace qel {

/// The popup that lists where the player gets more of an item. A tap on a place opens it.
class SourceMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const Source& data);

 private:
  void showHeld(const Source& data);
  void showSources(const Source& data);
};

}  // namespace qel
