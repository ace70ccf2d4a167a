#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "common/Fields.h"
#include "common/Number.h"

namespace qel {

struct BattleGuessPlayer {
  std::string rid, nickname, headImg, headFrame;
  // Of all that was staked, from 0 to 1.
  double supportRate = 0;
  // What a right guess pays for each Hunch.
  double odds = 0;
  FIELDS(rid, nickname, headImg, headFrame, supportRate, odds)
  /// As signs say them, in tenths: never more than what is paid.
  double oddsShown() const { return floorFixed(odds * 10) / 10; }
};

/// A fight that two will have, or have had, and that others guess about.
struct BattleGuessRecord {
  std::string betNumId;
  // a GameEnvType: where it is fought.
  std::string sceneType;
  // Of the Derby
  std::string themeId;
  // Server ms: until then a side can be chosen, then it is fought.
  std::int64_t recordTime = 0;
  // "" until then
  std::string winRid;
  BattleGuessPlayer attBattlePlayer, defBattlePlayer;
  FIELDS(betNumId, sceneType, themeId, recordTime, winRid, attBattlePlayer, defBattlePlayer)
  const BattleGuessPlayer* sideOf(std::string_view rid) const {
    if (attBattlePlayer.rid == rid) return &attBattlePlayer;
    return defBattlePlayer.rid == rid ? &defBattlePlayer : nullptr;
  }
};

/// What the player has said of one.
struct BattleGuessBet {
  // The winner, once it was paid.
  std::string betRid, winRid;
  int coins = 0;
  FIELDS(betRid, winRid, coins)
};

}  // namespace qel
