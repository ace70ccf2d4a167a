#pragma once

#include <string>
#include <vector>

namespace qel {

/// A cork that somebody bought, or an empty place without an id.
struct CorkPiece {
  std::string id;  // a row of "AutoChessLib"
  int gold = 0;    // three alike have become this one: it has a golden cap
  int wins = 0;    // that it sat through
  FIELDS(id, gold, wins)
  bool isPlain(std::string_view card) const { return id == card && !gold; }
};

/// All that stands on the table, as the server keeps it and the client learns it. After a run the next one is laid out
/// at once, whether it may be played today or not; `count` and `beaten` still tell of the last one then.
struct AutoChessRun {
  int stageId = 1;  // the boss who sits there
  int challengeTimes = 0;
  int coins = 0;
  int level = 1;                  // of the shelf
  int isLock = 0;                 // the shelf waits for the next boss
  std::vector<std::string> shop;  // card ids; "" for an empty bottle
  std::vector<CorkPiece> pieces;  // by place: seats first, then the tray
  int count = 0;                  // cards turned since the last run ended; 0 once the next one has begun
  int beaten = 0;                 // bosses of that run
  FIELDS(stageId, challengeTimes, coins, level, isLock, shop, pieces, count, beaten)
};

}  // namespace qel
