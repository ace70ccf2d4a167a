#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/adventure/api.h"

namespace qel {

/// The popup about a box: what it may contain, and when it opens. Here the player can open the box earlier for
/// diamonds, or throw it away to free its slot.
class AdventureBoxMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const OpenAdventureBox& data);
};

}  // namespace qel
