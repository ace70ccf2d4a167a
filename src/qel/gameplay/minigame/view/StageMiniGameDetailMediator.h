#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/minigame/view/MiniGamePopups.h"

namespace qel {

/// What waits at a point of the campaign that is a game.
class StageMiniGameDetailMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const OpenPoint& data);
};

}  // namespace qel
