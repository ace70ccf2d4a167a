#pragma once

#include <string>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/myth/controller/MythSystem.h"

namespace qel {

/// A popup about a cell of the map. Its choices appear after its opening animation.
class MythCellMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void didFinishEnterTransition() override { dispatch(EVT_MYTH_POP_ANIM_END); }

 protected:
  /// Hides a part of the popup until its opening animation is over. `path` leads to the part's node.
  void showAfterOpening(std::string path);
  /// What is on a cell; null once it has gone.
  const GridElement* elementAt(GridPos pos) const;
  /// Tells the player that he lacks diamonds, and offers the way to more.
  void askForDiamonds();
};

}  // namespace qel
