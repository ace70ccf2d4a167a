#pragma once

#include "qel/gameplay/arena/view/ArenaResultMediator.h"

namespace qel {

/// The result of a won fight: what it has changed, and the rewards that the player can claim now.
class ArenaWinTipMediator : public ArenaResultMediator {
 public:
  using ArenaResultMediator::ArenaResultMediator;
  void enterWithData(const ArenaResult& data);

 private:
  void showDeclaration();
};

}  // namespace qel
