#pragma once

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/stage/api.h"

namespace qel {

/// The screen where the player arranges the two teams for a hard point, each on a tab. No hero can be in both teams.
class HardStageEmbattleMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const HardStageEmbattle& data);
  Value linkParameters() const override { return writeFields(_data); }

 private:
  void showTab(int team);
  void fight();

  HardStageEmbattle _data;
};

}  // namespace qel
