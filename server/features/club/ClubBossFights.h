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

/// Fights with the Giant: each member alone, a few times a day, and all take off the same health. One that nobody ends
/// goes on by itself after half an hour.
class ClubBossFights {
 public:
  explicit ClubBossFights(Server& server);
  ClubBossFights(const ClubBossFights&) = delete;
  ClubBossFights& operator=(const ClubBossFights&) = delete;

  AnswerTo<protocol::BegunFight> begin(PlayerData& player, Club& club, const std::string& point);
  AnswerTo<protocol::club::ClubBossFight> end(PlayerData& player, const protocol::FightReport& report);
  /// All tries that are left, by the team alone.
  AnswerTo<protocol::club::ClubBossFight> fightAlone(PlayerData& player, Club& club, const std::string& point);
  /// As the player sees them: whoever was interrupted finds his try again, even if it was the last one.
  int triesOf(const PlayerData& player, const Club& club) const;
  void setTries(PlayerData& player, int tries) const;

 private:
  /// 0, or the ResultCode to refuse with.
  int whyNot(PlayerData& player, const Club& club) const;
  int timesLeft(const PlayerData& player) const;
  /// The open fight can still be fought to its end.
  bool stands(const PlayerData& player, const Club& club) const;
  Value battleOf(const PlayerData& player, const Club& club) const;
  /// What a battle took off, told and rewarded.
  protocol::club::ClubBossFight count(PlayerData& player, Club& club, BattleSimulator& battle, const Value& fight);
  /// Nobody pays for a fight with a Giant whom somebody else has felled: the try comes back.
  bool hasFallenMeanwhile(PlayerData& player, const Club& club, const Value& fight) const;
  /// Fights that nobody has ended.
  void endOld();
  /// One of them, fought to its end or dropped without a result.
  void expire(std::string_view rid, bool goesOn);
  /// Lets the team end a fight that the player has left. False when it was for another club than his.
  bool fightOn(PlayerData& player, Club& club, const Value& fight);

  Server& _server;
  ClubBossHouse& _giants;
};

}  // namespace qel
