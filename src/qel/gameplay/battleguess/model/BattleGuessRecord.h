#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "common/Fields.h"

namespace qel {

struct BattleGuessPlayer {
  std::string rid, nickname, headImg, headFrame;
  double supportRate = 0;  // of all that was staked, from 0 to 1
  double odds = 0;         // what a right guess pays for each Hunch
  FIELDS(rid, nickname, headImg, headFrame, supportRate, odds)
};

/// A fight that two will have, or have had, and that others guess about.
struct BattleGuessRecord {
  std::string betNumId;
  std::string sceneType;        // a GameEnvType: where it is fought
  std::string themeId;          // of the Derby
  std::int64_t recordTime = 0;  // server ms: until then a side can be chosen, then it is fought
  std::string winRid;           // "" until then
  BattleGuessPlayer attBattlePlayer, defBattlePlayer;
  FIELDS(betNumId, sceneType, themeId, recordTime, winRid, attBattlePlayer, defBattlePlayer)
  const BattleGuessPlayer* sideOf(std::string_view rid) const {
    if (attBattlePlayer.rid == rid) return &attBattlePlayer;
    return defBattlePlayer.rid == rid ? &defBattlePlayer : nullptr;
  }
};

/// What the player has said of one.
struct BattleGuessBet {
  std::string betRid, winRid;  // the winner, once it was paid
  int coins = 0;
  FIELDS(betRid, winRid, coins)
};

}  // namespace qel
