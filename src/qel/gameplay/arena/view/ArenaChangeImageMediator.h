#pragma once

#include <vector>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/arena/keys.h"
#include "qel/gameplay/setting/model/PlayerLooks.h"

namespace qel {

/// The player chooses the figure that stands for him in an arena, and writes his motto.
class ArenaChangeImageMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const ChooseArenaImage& data);

 private:
  void onClickHeadIcon(int row);
  void onClickDeclaration();
  void showDeclaration();
  ArenaSystemType _type = ArenaSystemType::kArena;
  std::vector<LookChoice> _heads;
};

}  // namespace qel
