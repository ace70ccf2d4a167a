#pragma once

#include "qel/gameplay/arena/view/ArenaResultMediator.h"

namespace qel {

/// A lost fight: ways to grow stronger, and the same rival once more.
class ArenaLoseResultMediator : public ArenaResultMediator {
 public:
  using ArenaResultMediator::ArenaResultMediator;
  void enterWithData(const ArenaResult& data);

 private:
  void showTips();
  void onClickAgain();
};

}  // namespace qel
