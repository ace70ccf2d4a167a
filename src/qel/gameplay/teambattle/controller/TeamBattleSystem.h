#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "common/Value.h"
#include "protocol/teambattle.h"
#include "qel/base/Actor.h"
#include "qel/base/Service.h"
#include "qel/battle/view/ServerFight.h"
#include "qel/gameplay/teambattle/model/TeamBattle.h"
#include "qel/gameplay/teambattle/service/TeamBattleService.h"

namespace qel {

/// Four Hands for the screens: the requests, invitations from others, and the fights.
class TeamBattleSystem : public Actor {
 public:
  explicit TeamBattleSystem(Client& client);

  const TeamBattle& getTeamBattle() const { return _team; }

  /// Sends a request. `done` is only called for a success, when the player's data have the changes already. After a
  /// refusal, a tip was shown.
  template <class Params, class Reply>
  void ask(const Ask<Params, Reply>& ask, const std::type_identity_t<Params>& params = {},
           std::type_identity_t<std::function<void(const Reply&)>> done = {}) {
    std::function<void(const Reply&)> accepted;
    if (done) accepted = bind(std::move(done));
    get<TeamBattleService>().ask(ask, params, std::move(accepted));
  }

  /// Founds a team against a rival, or joins one, as `ask` says. If the player lacks the hero for it, a tip names the
  /// hero.
  void requestTeam(const Ask<protocol::teambattle::ChosenRival>& ask, const std::string& rivalId);
  /// Joins the team of a link in the chat. A player who has another team stays there.
  void requestJoin(const std::string& teamId);
  /// Leaves the team, if the player confirms it.
  void requestLeaveTeam();
  /// Opens the screen for the next of the three fights. If the team has free places, the player has to confirm it.
  void requestBattle();
  /// Begins the fight with each hero in his place.
  void requestEnter(const TeamBattle::Places& places);

 private:
  void begin(const Value& battle);
  void showResult(const protocol::teambattle::FinishedTeamBattle& end, std::function<void()> leave);
  void showVictory(const protocol::teambattle::FinishedTeamBattle& end, std::function<void()> leave);
  void onInvited(const Value& invitation);
  void forgetInvitation(std::string_view team);
  void dropOldInvitations();
  bool mayShowInvitation() const;
  std::string invitationText() const;
  void showInvitation();

  TeamBattle _team;
  ServerFight _fight;
  // What the player hasn't answered yet, the latest invitation last, and one for each team.
  std::vector<Value> _invitations;
  // The team about which the player is being asked. Expires with the popup.
  std::weak_ptr<std::string> _question;
};

}  // namespace qel
