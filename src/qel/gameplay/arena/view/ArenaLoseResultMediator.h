#pragma once

#include "qel/gameplay/arena/view/ArenaResultMediator.h"

namespace qel {

/// The result of a lost fight, with ways to become stronger and a button to fight the same rival again.
class ArenaLoseResultMediator : public ArenaResultMediator {
 public:
  using ArenaResultMediator::ArenaResultMediator;
  void enterWithData(const ArenaResult& data);

 private:
  void showTips();
  void onClickAgain();
};

}  // namespace qel
