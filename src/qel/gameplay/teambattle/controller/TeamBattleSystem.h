#pragma once

#include <functional>
#include <string>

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

  /// Tells of success alone; refusals have shown their tip. What it changed is in the player's data by then.
  template <class Params, class Reply>
  void ask(const Ask<Params, Reply>& ask, const std::type_identity_t<Params>& params = {},
           std::type_identity_t<std::function<void(const Reply&)>> done = {}) {
    std::function<void(const Reply&)> accepted;
    if (done) accepted = bind(std::move(done));
    get<TeamBattleService>().ask(ask, params, std::move(accepted));
  }

  /// Against a rival, as captain or with whoever waits there. Says which hero is missing for it.
  void requestTeam(const Ask<protocol::teambattle::Against>& ask, const std::string& rivalId);
  /// Into the team of a call. Whoever has one stays there.
  void requestJoin(const std::string& teamId);
  /// Asks first: the others stay behind.
  void requestLeaveTeam();
  /// The next of the three fights; with free places only if the player wants it so.
  void requestBattle();
  /// With everybody on his place.
  void requestEnter(const TeamBattle::Places& places);

 private:
  void begin(const Value& battle);
  void showResult(const protocol::teambattle::FinishedTeamBattle& end, std::function<void()> leave);
  void showVictory(const protocol::teambattle::FinishedTeamBattle& end, std::function<void()> leave);
  void onInvited(const Value& invitation);
  bool mayBeAsked() const;
  std::string question() const;
  void askWhetherToCome();

  TeamBattle _team;
  ServerFight _fight;
  // The latest that the player was not asked about yet.
  Value _invitation;
  // A game day
  std::int64_t _invitedOn = 0;
  // Server milliseconds
  std::int64_t _askedUntil = 0;
};

}  // namespace qel
