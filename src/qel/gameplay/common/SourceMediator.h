#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/common/ItemTipsView.h"

namespace qel {

/// Shows where more of an item comes from, and opens these places.
class SourceMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const Source& data);

 private:
  void showHeld(const Source& data);
  void showSources(const std::string& itemId);
};

}  // namespace qel
