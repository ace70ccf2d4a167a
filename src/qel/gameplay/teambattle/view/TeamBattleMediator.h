#pragma once

#include <cstdint>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/teambattle/api.h"

namespace qel {

/// The screen of Four Hands, with one page for players without a team and another one for the team.
class TeamBattleMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const OpenTeamBattle& data);
  void didFinishLaunching() override;
  void resumeWithData(const Payload&) override { refresh(); }

 private:
  void refresh();
  bool _inTeam = false;
  // Whether the popup for the buff has to open as soon as the team's page shows.
  bool _showsBuff = false;
  // The game day on which the player joined his team.
  std::int64_t _joined = 0;
};

}  // namespace qel
