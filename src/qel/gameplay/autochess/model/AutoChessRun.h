#pragma once

#include <string>
#include <vector>

#include "common/Fields.h"

namespace qel {

/// A cork that the player has bought. An empty place has no id.
struct CorkPiece {
  // A row of "AutoChessLib"
  std::string id;
  // 1 for a gold cork. Three plain corks of the same kind merge into one.
  int gold = 0;
  // Fights won while this cork had a seat.
  int wins = 0;
  FIELDS(id, gold, wins)
  bool isPlain(std::string_view card) const { return id == card && !gold; }
};

/// The state of a run, as the server keeps it and sends it to the client. When a run ends, the next one is prepared at
/// once, even if the player has no runs left today; `count` and `beaten` then still belong to the ended run.
struct AutoChessRun {
  // The boss who is fought next, from 1.
  int stageId = 1;
  // Runs left today.
  int challengeTimes = 0;
  int coins = 0;
  // The shop's level.
  int level = 1;
  // 1 while the shop is locked. A locked shop keeps its corks after the next fight.
  int isLock = 0;
  // The ids of the cards whose corks the shop sells, by place; "" for a cork that was sold.
  std::vector<std::string> shop;
  // By place: seats first, then the tray.
  std::vector<CorkPiece> pieces;
  // Reward cards turned since the last run ended; 0 once the next run has begun.
  int count = 0;
  // Bosses beaten in the last run.
  int beaten = 0;
  FIELDS(stageId, challengeTimes, coins, level, isLock, shop, pieces, count, beaten)
};

}  // namespace qel
