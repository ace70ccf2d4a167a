#pragma once

#include <functional>
#include <string>

#include "common/Value.h"
#include "protocol/teambattle.h"
#include "qel/base/Actor.h"
#include "qel/base/Service.h"
#include "qel/battle/view/ServerFight.h"
#include "qel/gameplay/teambattle/model/TeamBattle.h"

namespace qel {

/// Four Hands for the screens: the requests, invitations from others, and the fights.
class TeamBattleSystem : public Actor {
 public:
  explicit TeamBattleSystem(Client& client);

  const TeamBattle& getTeamBattle() const { return _team; }

  using Done = std::function<void(const Value& data)>;
  /// Tells of success alone; refusals have shown their tip. What it changed is in the player's data by then.
  void ask(protocol::teambattle::Opcode opcode, Value params = Value::map(), Done done = {});
  /// The same, and shows the rewards.
  void claim(protocol::teambattle::Opcode opcode, Value params = Value::map());

  /// Against a rival, as captain or with whoever waits there. Says which hero is missing for it.
  void requestTeam(protocol::teambattle::Opcode opcode, const std::string& rivalId);
  /// Asks first: the others stay behind.
  void requestLeaveTeam();
  /// The next of the three fights; with free places only if the player wants it so.
  void requestBattle();
  /// With everybody on his place.
  void requestEnter(const TeamBattle::Places& places);

 private:
  void begin(const Value& battle);
  void showResult(const Value& data, std::function<void()> leave);
  void showVictory(const Value& data, std::function<void()> leave);
  void onInvited(const Value& invitation);
  bool mayBeAsked() const;
  std::string question() const;
  void askWhetherToCome();

  TeamBattle _team;
  ServerFight _fight;
  Value _invitation;             // the latest that the player was not asked about yet
  std::int64_t _askedUntil = 0;  // server milliseconds
};

}  // namespace qel
