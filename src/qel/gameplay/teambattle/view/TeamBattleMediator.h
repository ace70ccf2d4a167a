#pragma once

#include <cstdint>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/teambattle/api.h"

namespace qel {

/// Four Hands: a page for those without a team, another for those who have one.
class TeamBattleMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const OpenTeamBattle& data);
  void didFinishLaunching() override;
  void resumeWithData(const Payload&) override { refresh(); }

 private:
  void refresh();
  bool _inTeam = false;
  // Until the page of the team stands there
  bool _showsBuff = false;
  // On this game day
  std::int64_t _joined = 0;
};

}  // namespace qel
