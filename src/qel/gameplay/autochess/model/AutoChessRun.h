#pragma once

#include <string>
#include <vector>

#include "common/Fields.h"

namespace qel {

/// A cork that somebody bought, or an empty place without an id.
struct CorkPiece {
  // A row of "AutoChessLib"
  std::string id;
  // Three alike have become this one: it has a golden cap.
  int gold = 0;
  // That it sat through.
  int wins = 0;
  FIELDS(id, gold, wins)
  bool isPlain(std::string_view card) const { return id == card && !gold; }
};

/// All that stands on the table, as the server keeps it and the client learns it. After a run the next one is laid out
/// at once, whether it may be played today or not; `count` and `beaten` still tell of the last one then.
struct AutoChessRun {
  // The boss who sits there.
  int stageId = 1;
  int challengeTimes = 0;
  int coins = 0;
  // Of the shelf
  int level = 1;
  // The shelf waits for the next boss.
  int isLock = 0;
  // Card ids; "" for an empty bottle.
  std::vector<std::string> shop;
  // By place: seats first, then the tray.
  std::vector<CorkPiece> pieces;
  // Cards turned since the last run ended; 0 once the next one has begun.
  int count = 0;
  // Bosses of that run.
  int beaten = 0;
  FIELDS(stageId, challengeTimes, coins, level, isLock, shop, pieces, count, beaten)
};

}  // namespace qel
