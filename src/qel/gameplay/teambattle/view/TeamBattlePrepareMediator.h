#pragma once

#include <array>
#include <string>

#include "qel/base/BaseViewMediator.h"
#include "qel/gameplay/heritage/api.h"
#include "qel/gameplay/teambattle/controller/TeamBattleSystem.h"

namespace qel {

/// The team: four hands, four sticks, one giant. Empty places say who is missing.
class TeamBattlePrepareMediator : public BaseViewMediator {
 public:
  using BaseViewMediator::BaseViewMediator;
  void enterWithData();
  void refreshView() override;

 private:
  const TeamBattle& team() const { return get<TeamBattleSystem>().getTeamBattle(); }
  void showPlaces();
  void showMember(Node& place, int slot, const TeamBattleMember& member);
  void showTrail(Node& buff, const Picture& picture);
  void showFree(Node& place, const std::string& wanted);
  void showChallenge();
  void showHint();
  /// Which skills of the player's halls help the four.
  HeritageTeam hallsForTeam() const;
  // The team as it stands there.
  std::string _shown;
  std::array<std::string, TeamBattle::kPlaces> _members;
  // What the player gives it.
  std::string _buff;
  bool _entered = false;
};

}  // namespace qel
