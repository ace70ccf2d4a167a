#pragma once

#include <array>
#include <string>

#include "qel/base/BaseViewMediator.h"
#include "qel/gameplay/heritage/api.h"
#include "qel/gameplay/teambattle/controller/TeamBattleSystem.h"

namespace qel {

/// The page of the team: its four members and the rival. Free places name the hero type that is missing.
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
  /// The skills from the player's heritage that help the four heroes.
  HeritageTeam hallsForTeam() const;
  // The data of the team when the page was last filled, to notice changes.
  std::string _shown;
  // The role id that each place shows.
  std::array<std::string, TeamBattle::kPlaces> _members;
  // The buff that the player brings.
  std::string _buff;
  // Whether the page was filled once, so that changes are animated from now on.
  bool _entered = false;
};

}  // namespace qel
