#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "common/Value.h"
#include "protocol/club.h"
#include "server/core/Server.h"
#include "server/features/club/Club.h"

namespace qel {

class BattleSimulator;
class ClubBossHouse;

/// Fights with the club boss. Each member fights alone, a few times a day, and all take off the same health. When a
/// player leaves a fight open for half an hour, the team ends it by itself.
class ClubBossFights {
 public:
  explicit ClubBossFights(Server& server);
  ClubBossFights(const ClubBossFights&) = delete;
  ClubBossFights& operator=(const ClubBossFights&) = delete;

  AnswerTo<protocol::BegunFight> begin(PlayerData& player, Club& club, const std::string& point);
  AnswerTo<protocol::club::ClubBossFight> end(PlayerData& player, const protocol::FightReport& report);
  /// Uses up all tries that are left: the team fights by itself.
  AnswerTo<protocol::club::ClubBossFight> quickFight(PlayerData& player, Club& club, const std::string& point);
  /// Tries left, as the player sees them: a fight that was interrupted and can go on counts as one.
  int triesOf(const PlayerData& player, const Club& club) const;
  void setTries(PlayerData& player, int tries) const;

 private:
  /// 0, or the ResultCode to refuse with.
  int whyNot(PlayerData& player, const Club& club) const;
  int storedTries(const PlayerData& player) const;
  /// The open fight can still be fought to its end.
  bool canGoOn(const PlayerData& player, const Club& club) const;
  Value battleOf(const PlayerData& player, const Club& club) const;
  /// Takes what a battle has dealt off the boss's health, and gives the rewards.
  protocol::club::ClubBossFight countBattle(PlayerData& player, Club& club, BattleSimulator& battle,
                                            const Value& fight);
  /// True when somebody else has felled the boss since the fight began. The player then gets the try back.
  bool isBossGone(PlayerData& player, const Club& club, const Value& fight) const;
  /// Ends all fights that players have left open for too long.
  void endAbandonedFights();
  /// Ends one such fight. With `goesOn` the team fights it to its end, else it has no result.
  void endAbandoned(std::string_view rid, bool goesOn);
  /// Lets the team end a fight that the player has left. False when the player has changed clubs since.
  bool finishAbandoned(PlayerData& player, Club& club, const Value& fight);

  Server& _server;
  ClubBossHouse& _bosses;
};

}  // namespace qel
