#pragma once

#include <string_view>
#include <vector>

#include "config/RowOf.h"
#include "legs/World.h"
#include "qel/gameplay/autochess/model/AutoChessRun.h"

namespace qel {

/// The run that is being played, and what may be done in it now. The screen asks here before it sends a request, and
/// the server asks again.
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

  // --- corks. Places: seats first, then the tray
  int getSeats() const;
  int getTray() const;
  /// Null for an empty place.
  const CorkPiece* getPiece(int place) const;
  /// The first place without a cork, or -1.
  int getFreePlace(int from, int count) const;
  /// Who sits at the table, from left to right.
  std::vector<CorkPiece> getRow() const;
  /// What each of them is worth now, and all together.
  std::vector<int> getPowers() const;
  int getPower() const;

  // --- prices, in coins
  int getPrice(std::string_view cardId) const;
  int getSellPrice(const CorkPiece& piece) const;
  int getRefreshPrice() const;
  /// 0 when the shelf is as good as can be.
  int getLevelPrice() const;
  /// Reward cards that a run's end turns for nothing.
  static constexpr int kFreeTurns = 3;
  /// Of the next reward card, in Prisms; 0 for a free one, when all are turned, or once another run has begun.
  int getTurnPrice(int turned) const;

  /// Why something can't be done: a text and its words. Empty when it can.
  struct WhyNot {
    std::string_view text = {};
    Value words = {};
    bool poor = false;
    explicit operator bool() const { return !text.empty(); }
  };
  WhyNot whyNotBuy(int bottle) const;
  WhyNot whyNotJoin(int trayPlace) const;
  WhyNot whyNotPay(int coins) const;
  /// The bottle holds the third of its kind.
  bool completes(std::string_view cardId) const;

 private:
  void synchronize();
  const Value& rules() const;

  World& _world;
  AutoChessRun _run;
  std::vector<Connection> _connections;
};

}  // namespace qel
