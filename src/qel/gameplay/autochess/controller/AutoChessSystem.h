#pragma once

#include <functional>
#include <string>
#include <vector>

#include "protocol/autochess.h"
#include "qel/base/Actor.h"
#include "qel/gameplay/autochess/model/AutoChess.h"
#include "qel/gameplay/autochess/model/AutoChessFight.h"
#include "qel/gameplay/autochess/service/AutoChessService.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

/// The result of a fight against a boss, as the server has decided it. `win` is 1 when the player has won.
struct ChessFightResult {
  int win = 0;
  // What the player gets for beating the boss.
  Rewards rewards;
  // The reward cards that the free turns reveal, in their order. Empty until the run is over.
  std::vector<ChessCard> getRewards;
  FIELDS(win, rewards, getRewards)
};
/// A reward card that the player has turned after a run.
struct CardFlopped {
  // Reward cards turned so far.
  int count = 0;
  ChessCard reward;
  // The turned card's position, from 1.
  int posIndex = 0;
};

/// The shop's lock before the request: 1 when it was locked, 0 when it was open.
inline constexpr Event<int> EVT_AUTOCHESS_READYLOCK_SUCC{"EVT_AUTOCHESS_READYLOCK_SUCC"};
inline constexpr Event<CardFlopped> EVT_AUTOCHESS_FLOPCARD_SUCC{"EVT_AUTOCHESS_FLOPCARD_SUCC"};
inline constexpr Event<ChessFightResult> EVT_AUTOCHESS_GOFIGHT_SUCC{"EVT_AUTOCHESS_GOFIGHT_SUCC"};
/// The card that was composed.
inline constexpr Event<ChessCard> EVT_AUTO_COMPOSE_CARD_SUC{"EVT_AUTO_COMPOSE_CARD_SUC"};

/// Sends the requests of all Cork Chess screens. After a refused request it loads the whole run again, so that the
/// screens show what the server has.
class AutoChessSystem : public Actor {
 public:
  using Actor::Actor;

  AutoChess& getAutoChess() const { return world().get<AutoChess>(); }
  AutoChessFight& getAutoChessFight() const { return world().get<AutoChessFight>(); }
  bool battleChessHasRedPoint() const { return getAutoChessFight().getChallengeTimes() != 0; }

  /// Buys a cork; `shopPlace` counts from 1.
  void buyFightCard(int shopPlace);
  /// Moves a cork from the tray to a seat; `trayPosition` counts from 1.
  void joinFightCard(int trayPosition);
  /// `place` is an index into AutoChessRun::pieces.
  void sellFightCard(int place);
  void levelupShop();
  void refreshShop();
  /// `flag` is the shop's present lock: 1 unlocks the shop, 0 locks it.
  void lockShop(int flag);
  /// Turns one more reward card for diamonds. `position` is the card that the player has tapped, from 1.
  void flopCard(int position);
  /// Loads the whole run again.
  void refreshAllData();
  /// Lets the server decide the fight, then shows it.
  void goFight();
  /// Composes `materials` into a card like `card`, one quality better.
  void requestComposeCard(const ChessCard& card, const ComposeMaterials& materials);

 private:
  template <class Params, class Reply>
  void request(const Ask<Params, Reply>& ask, const std::type_identity_t<Params>& params = {},
               std::type_identity_t<std::function<void(const Reply&)>> done = {}) {
    get<AutoChessService>().ask(ask, params, done ? bind(std::move(done)) : done, bind([this] { refreshAllData(); }));
  }

  // The timer of the second tip after a purchase, which tells that corks have merged.
  Connection _secondTip;
};

}  // namespace qel
