#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "common/Fields.h"
#include "common/Number.h"

namespace qel {

struct BattleGuessPlayer {
  std::string rid, nickname, headImg, headFrame;
  // This player's share of all bets on the fight, from 0 to 1.
  double supportRate = 0;
  // Coins that a right guess pays for each coin of the bet.
  double odds = 0;
  FIELDS(rid, nickname, headImg, headFrame, supportRate, odds)
  /// The odds as screens show them: rounded down to tenths, so that they never promise more than is paid.
  double oddsShown() const { return floorFixed(odds * 10) / 10; }
};

/// A fight between two players on which others can bet beforehand.
struct BattleGuessRecord {
  std::string betNumId;
  // A GameEnvType: the mode to which the fight belongs.
  std::string sceneType;
  // The theme of a club fight; "" in other modes.
  std::string themeId;
  // Server time in milliseconds when betting ends and the fight begins.
  std::int64_t recordTime = 0;
  // The id of the winner; "" until the fight is over.
  std::string winRid;
  BattleGuessPlayer attBattlePlayer, defBattlePlayer;
  FIELDS(betNumId, sceneType, themeId, recordTime, winRid, attBattlePlayer, defBattlePlayer)
  const BattleGuessPlayer* sideOf(std::string_view rid) const {
    if (attBattlePlayer.rid == rid) return &attBattlePlayer;
    return defBattlePlayer.rid == rid ? &defBattlePlayer : nullptr;
  }
};

/// The player's bet on a fight.
struct BattleGuessBet {
  // The player on whom the bet is, and the winner, once the bet was paid.
  std::string betRid, winRid;
  int coins = 0;
  FIELDS(betRid, winRid, coins)
};

}  // namespace qel
