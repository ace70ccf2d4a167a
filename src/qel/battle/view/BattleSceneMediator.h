#pragma once

#include "qel/base/QelSceneMediator.h"
#include "qel/battle/view/api.h"

namespace qel {

/// The scene of battles. A mode that shows something before there is a battle derives a scene of its own.
class BattleSceneMediator : public QelSceneMediator {
 public:
  using QelSceneMediator::QelSceneMediator;
  std::string getDefaultMusicId() const override { return "Mus_Battle_1"; }
  void onEmpty() override { leaveBattle(client()); }
};

}  // namespace qel
