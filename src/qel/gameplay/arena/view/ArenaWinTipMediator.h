#pragma once

#include "qel/gameplay/arena/view/ArenaResultMediator.h"

namespace qel {

/// What was won, and what waits among the prizes.
class ArenaWinTipMediator : public ArenaResultMediator {
 public:
  using ArenaResultMediator::ArenaResultMediator;
  void enterWithData(const ArenaResult& data);

 private:
  void showWords();
};

}  // namespace qel
