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
class ClubBossHost;

/// Fights against club bosses. Each member fights alone, a few times a day, and all take health off the same boss. When
/// a player doesn't end a fight within half an hour, the server plays it to its end with his team.
class ClubBossFights {
 public:
  explicit ClubBossFights(Server& server);
  ClubBossFights(const ClubBossFights&) = delete;
  ClubBossFights& operator=(const ClubBossFights&) = delete;

  AnswerTo<protocol::BegunFight> begin(PlayerData& player, Club& club, const std::string& point);
  AnswerTo<protocol::club::ClubBossFight> end(PlayerData& player, const protocol::FightReport& report);
  /// Plays all fights that the player has left today, with his team.
  AnswerTo<protocol::club::ClubBossFight> quickFight(PlayerData& player, Club& club, const std::string& point);
  /// How many fights the player has left today. An interrupted fight that can go on counts as one.
  int triesOf(const PlayerData& player, const Club& club) const;
  void setTries(PlayerData& player, int tries) const;

 private:
  /// 0, or the ResultCode to refuse with.
  int whyNot(PlayerData& player, const Club& club) const;
  /// How many fights the player can still begin today.
  int storedTries(const PlayerData& player) const;
  /// Whether the player has an interrupted fight that can go on.
  bool canGoOn(const PlayerData& player, const Club& club) const;
  Value battleOf(const PlayerData& player, const Club& club) const;
  /// Takes the damage of a battle off the boss's health, and gives the player the rewards for a fight.
  protocol::club::ClubBossFight countBattle(PlayerData& player, Club& club, BattleSimulator& battle,
                                            const Value& fight);
  /// Whether others have defeated the boss since the fight began. Then the player gets the fight back.
  bool isBossGone(PlayerData& player, const Club& club, const Value& fight) const;
  /// Ends all fights that players have not ended within half an hour.
  void endAbandonedFights();
  /// Ends a fight that the player has not ended in time. With `goesOn` the server plays it to its end, else it doesn't
  /// count.
  void endAbandoned(std::string_view rid, bool goesOn);
  /// Plays a fight that the player has not ended, with his team. False when he has changed clubs since.
  bool finishAbandoned(PlayerData& player, Club& club, const Value& fight);

  Server& _server;
  ClubBossHost& _bosses;
};

}  // namespace qel
