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

/// What the server says of a fight against a boss.
struct AccountsFinished {
  int win = 0;
  // Of the boss
  Rewards rewards;
  // What the free turns reveal, in their order, once the run is over.
  std::vector<ChessCard> getRewards;
  FIELDS(win, rewards, getRewards)
};
struct CardFlopped {
  // Cards turned so far.
  int count = 0;
  ChessCard reward;
  // From 1
  int posIndex = 0;
};

/// The shelf was locked (0) or open (1) before: as it was when the player asked.
inline constexpr Event<int> EVT_AUTOCHESS_READYLOCK_SUCC{"EVT_AUTOCHESS_READYLOCK_SUCC"};
inline constexpr Event<CardFlopped> EVT_AUTOCHESS_FLOPCARD_SUCC{"EVT_AUTOCHESS_FLOPCARD_SUCC"};
inline constexpr Event<AccountsFinished> EVT_AUTOCHESS_GOFIGHT_SUCC{"EVT_AUTOCHESS_GOFIGHT_SUCC"};
/// The card that came out of the press.
inline constexpr Event<ChessCard> EVT_AUTO_COMPOSE_CARD_SUC{"EVT_AUTO_COMPOSE_CARD_SUC"};

/// Cork Chess for its screens: every request goes through here. One that was refused asks for the whole table again, so
/// that the screen shows what the server has.
class AutoChessSystem : public Actor {
 public:
  using Actor::Actor;

  AutoChess& getAutoChess() const { return world().get<AutoChess>(); }
  AutoChessFight& getAutoChessFight() const { return world().get<AutoChessFight>(); }
  bool battleChessHasRedPoint() const { return getAutoChessFight().getChallengeTimes() != 0; }

  /// Positions count from 1.
  void buyFightCard(int bottle);
  void joinFightCard(int trayPosition);
  /// A place as the run numbers them: seats from 0, then the tray.
  void sellFightCard(int place);
  void levelupShop();
  void refreshShop();
  /// `flag` is 1 while the shelf is locked: it opens then.
  void lockShop(int flag);
  void flopCard(int position);
  void refreshAllData();
  /// Shows the fight that the server has decided.
  void goFight();
  /// Presses a card one better than `card`.
  void requestComposeCard(const ChessCard& card, const ComposeMaterials& materials);

 private:
  template <class Params, class Reply>
  void request(const Ask<Params, Reply>& ask, const std::type_identity_t<Params>& params = {},
               std::type_identity_t<std::function<void(const Reply&)>> done = {}) {
    get<AutoChessService>().ask(ask, params, done ? bind(std::move(done)) : done, bind([this] { refreshAllData(); }));
  }

  Connection _secondTip;
};

}  // namespace qel
