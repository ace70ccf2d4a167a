#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/adventure/api.h"

namespace qel {

/// What may lie in a box, when it opens, and two ways to free its place before that.
class AdventureBoxMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const OpenAdventureBox& data);
};

}  // namespace qel
