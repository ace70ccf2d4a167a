#pragma once

#include <string_view>
#include <vector>

#include "config/RowOf.h"
#include "legs/World.h"
#include "qel/gameplay/autochess/model/AutoChessRun.h"

namespace qel {

/// The current run of Cork Chess, and what the player may do in it now. The screen asks here before it sends a request,
/// and the server checks again.
class AutoChessFight {
 public:
  explicit AutoChessFight(World& world);

  const AutoChessRun& run() const { return _run; }
  /// The boss who is fought next, from 1 to getStageCount().
  int getStageId() const { return _run.stageId; }
  int getStageCount() const;
  /// Runs left today.
  int getChallengeTimes() const { return _run.challengeTimes; }
  /// The row of "AutoChessGame".
  RowOf<"AutoChessGame"> getStage(int stageId) const;

  // --- corks. A place is an index into AutoChessRun::pieces: the seats come first, then the tray.
  /// How many corks can fight. All others wait in the tray.
  int getSeats() const;
  /// How many places the tray has.
  int getTray() const;
  /// Null for an empty place.
  const CorkPiece* getPiece(int place) const;
  /// The first empty place among `count` places from `from` on; -1 when all are taken.
  int getFreePlace(int from, int count) const;
  /// The corks on the seats, from left to right.
  std::vector<CorkPiece> getRow() const;
  /// The power of each cork in getRow(), with all tricks.
  std::vector<int> getPowers() const;
  /// The sum of getPowers().
  int getPower() const;

  // --- prices, in coins
  int getPrice(std::string_view cardId) const;
  int getSellPrice(const CorkPiece& piece) const;
  int getRefreshPrice() const;
  /// The price of the shop's next level; 0 at the last level.
  int getLevelPrice() const;
  /// How many reward cards the player may turn for free after a run.
  static constexpr int kFreeTurns = 3;
  /// The price in diamonds of the next reward card after `turned` cards; 0 for a free card, or when none is left.
  int getTurnPrice(int turned) const;

  /// Why something can't be done: a text key and the text's parameters. Empty when it can be done.
  struct WhyNot {
    std::string_view text = {};
    Value textParams = {};
    // The player has too few coins.
    bool poor = false;
    explicit operator bool() const { return !text.empty(); }
  };
  /// `shopPlace` counts from 0.
  WhyNot whyNotBuy(int shopPlace) const;
  /// Why the cork at a place of the tray, from 0, can't get a seat.
  WhyNot whyNotJoin(int trayPlace) const;
  WhyNot whyNotPay(int coins) const;
  /// Whether buying this cork makes three of its kind, which merge into a gold one.
  bool wouldMerge(std::string_view cardId) const;

 private:
  void synchronize();
  const Value& rules() const;

  World& _world;
  AutoChessRun _run;
  std::vector<Connection> _connections;
};

}  // namespace qel
