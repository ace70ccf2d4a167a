#pragma once

#include <string>
#include <vector>

#include "engine/Picture.h"
#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/teambattle/controller/TeamBattleSystem.h"

namespace qel {

/// Four Hands: a page for those without a team, another for those who have one.
class TeamBattleMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData();
  void didFinishLaunching() override;
  void resumeWithData(const Payload&) override { refresh(); }
  std::string getMusicId() const override { return "Mus_Active_Pata_2"; }

 private:
  void refresh();
  bool _played = false;
};

/// Four rivals, each as hard as it looks. A tap on one offers to call a team, or to join one that waits.
class TeamBattleDifficultyMediator : public BaseViewMediator {
 public:
  using BaseViewMediator::BaseViewMediator;
  void enterWithData();

 private:
  void addRival(const std::string& rival);
  void choose(std::size_t place);
  void speak(std::size_t place);
  void speakUp(std::int64_t count);
  bool _chosen = false;
};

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
  std::string _shown;  // the team as it stands there
  std::string _buff;   // what the player gives it
  bool _entered = false;
};

/// The four heroes on their field. A tap on one and on another place lets them change.
class TeamBattleEmbattleMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData();

 private:
  void onClickCell(int cell);
  void refresh();
  void refreshTeam();
  int slotAt(int cell) const;
  TeamBattle::Places _places;
  std::string _shown;  // the team as it stands there
  int _lifted = 0;     // the cell whose hero goes elsewhere
};

}  // namespace qel
