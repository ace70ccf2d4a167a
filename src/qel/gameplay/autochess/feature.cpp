/*
 * Registers the chess feature with the client: its entrance on the home screen, and the views with
 * their layouts. The same unlock key guards the entrance, the main view and the view that prepares
 * a fight. The other views are registered here without a key of their own.
 */
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/autochess/view/AutoChessChallengeMediator.h"
#include "qel/gameplay/autochess/view/AutoChessComposeCheckMediator.h"
#include "qel/gameplay/autochess/view/AutoChessComposeMediator.h"
#include "qel/gameplay/autochess/view/AutoChessComposePopupMediator.h"
#include "qel/gameplay/autochess/view/AutoChessMainMediator.h"
#include "qel/gameplay/autochess/view/AutoChessRewardTipsMediator.h"
#include "qel/gameplay/autochess/view/BattleChessBuyCardTipMediator.h"
#include "qel/gameplay/autochess/view/BattleChessFightMediator.h"
#include "qel/gameplay/autochess/view/BattleChessReadyMediator.h"
#include "qel/gameplay/home/api.h"

namespace qel::features {

void autochess(Client& client) {
  constexpr const char* kFunction = "AutoChess";
  // The callbacks hold the client by reference, so it must outlive the entrance.
  client.get<HomeEntrances>().add(
      {.id = "autoChess",
       .place = HomeEntrance::Place::Right,
       .order = 314,
       .icon = "corkChess",
       .name = "AutoChessUI73",
       .unlock = kFunction,
       .open = [&client] { client.open(Route::to(kAutoChessMainView)); },
       .hasNew = [&client] { return client.get<AutoChessSystem>().battleChessHasRedPoint(); },
       .subtitle = {}});
  ViewRegistry& views = client.views();
  // add returns the new entry, which is why the key can be set on the result.
  views.add<AutoChessMainMediator>(kAutoChessMainView, "asset/ui/AutoChessMainView.csb").unlock = kFunction;
  views.add<AutoChessChallengeMediator>(kAutoChessChallengeView, "asset/ui/AutoChessChallengeView.csb");
  views.add<AutoChessComposeMediator>(kAutoChessComposeView, "asset/ui/AutoChessComposeView.csb");
  views.add<BattleChessReadyMediator>(kBattleChessReadyView, "asset/ui/BattleChessReadyView.csb").unlock = kFunction;
  // Registered together with a filled set of data. Fields that are not named keep their defaults,
  // so in `serverData` `win` is 0 and `rewards` is empty, while the last reward card has quality
  // 2.
  views.add<BattleChessFightMediator>(
      kBattleChessFightView, "asset/ui/BattleChessFightView.csb",
      {.stageId = 2,
       .power = 60,
       .fightCards = {{"AutoChessH012_2"}, {"AutoChessH007_4", 1}, {"AutoChessH026_2"}},
       .serverData = {.getRewards = {{"AutoChessH012_2"}, {"AutoChessH011_1"}, {"AutoChessH035_4", 2}}}});
  views.add<AutoChessRewardTipsMediator>(kAutoChessRewardTipsView, "asset/ui/AutoChessRewardTipsView.csb");
  views.add<AutoChessComposeCheckMediator>(kAutoChessComposeCheckView, "asset/ui/AutoChessComposeCheckView.csb");
  // The card is given by its id alone, so its quality is the default of ChessCard.
  views.add<AutoChessComposePopupMediator>(kAutoChessComposePopupView, "asset/ui/AutoChessComposePopupView.csb",
                                           {.cardData = {"AutoChessH012_2"}});
  // `posIndex` is a position like the one flopCard takes, which counts from 1.
  views.add<BattleChessBuyCardTipMediator>(kBattleChessBuyCardTipView, "asset/ui/BattleChessBuyCardTipView.csb",
                                           {.costNum = 20, .posIndex = 4});
}

}  // namespace qel::features
