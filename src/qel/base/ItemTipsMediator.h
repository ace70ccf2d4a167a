#pragma once

#include "qel/base/ItemTipsView.h"
#include "qel/base/QelPopupViewMediator.h"

namespace qel {

class ItemTipsMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const Reward& reward);
};

/// Tells where more of an item comes from, and leads there.
class SourceMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const Source& data);
};

}  // namespace qel
