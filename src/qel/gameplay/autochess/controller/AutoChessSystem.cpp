/*
 * Turns the actions of the chess screens into requests and announces the results by tips and
 * events. Positions that count from 1 on the screens are shifted to count from 0 before they are
 * sent. Each request goes through the private request template, whose failure handler loads the
 * run again.
 */
#include "qel/gameplay/autochess/controller/AutoChessSystem.h"

#include <utility>

#include "common/Fields.h"
#include "engine/Stage.h"
#include "qel/gameplay/autochess/service/AutoChessService.h"
#include "qel/gameplay/autochess/view/AutoChessViews.h"

namespace qel {

using namespace protocol::autochess;

namespace {
constexpr float kShortTipSeconds = 0.35f;
}

void AutoChessSystem::buyFightCard(int shopPlace) {
  request(kBuyFightCard, {shopPlace - 1}, [this](const Bought& bought) {
    showTip(text("AutoChessTips_16"), kShortTipSeconds);
    // The second tip waits a second, so that it does not appear together with the first.
    if (bought.compound == 1)
      _secondTip =
          client().stage().scheduler().after(1, bind([this] { showTip(text("AutoChessTips_22"), kShortTipSeconds); }));
  });
}
void AutoChessSystem::joinFightCard(int trayPosition) { request(kJoinFightCard, {trayPosition - 1}); }
// Sent unshifted, since `place` is already an index from 0, and as text.
void AutoChessSystem::sellFightCard(int place) { request(kSellFightCard, {std::to_string(place)}); }
void AutoChessSystem::levelupShop() {
  request(kLevelupShop, {}, [this](const Nothing&) { showTip(text("AutoChessTips_17")); });
}
void AutoChessSystem::refreshShop() {
  request(kRefreshShop, {}, [this](const Nothing&) { showTip(text("AutoChessTips_20")); });
}
void AutoChessSystem::lockShop(int flag) {
  // Sends the opposite of the present lock, so 1 sends 0. The event still carries the old value.
  request(kLockShop, {flag == 1 ? 0 : 1},
          [this, flag](const Nothing&) { dispatch(EVT_AUTOCHESS_READYLOCK_SUCC, flag); });
}
void AutoChessSystem::flopCard(int position) {
  // The position is not sent. It just travels on to the event, so that the view knows which card
  // to turn.
  request(kFlopCard, {}, [this, position](const CardTurned& turned) {
    dispatch(EVT_AUTOCHESS_FLOPCARD_SUCC, {turned.count, turned.reward.read(), position});
  });
}
void AutoChessSystem::refreshAllData() { get<AutoChessService>().ask(kRefreshAllData); }

void AutoChessSystem::goFight() {
  const AutoChessFight& game = getAutoChessFight();
  // Copied before the request, so the fight shows the row as it stood when the player started it.
  BattleChessFight fight{.stageId = game.getStageId(), .power = game.getPower(), .fightCards = game.getRow()};
  request(kFinishAccounts, {}, [this, fight = std::move(fight)](const FightDecided& decided) mutable {
    fight.serverData = {decided.win, decided.rewards.read(), decided.getRewards.read()};
    // Has to come before the push, which moves `fight` away.
    dispatch(EVT_AUTOCHESS_GOFIGHT_SUCC, fight.serverData);
    push(kBattleChessFightView, std::move(fight));
  });
}

void AutoChessSystem::requestComposeCard(const ChessCard& card, const ComposeMaterials& materials) {
  // The request names the result, not the start: composing from quality 2 sends quality 3.
  const ChessCard made{card.id, card.quality + 1};
  CardToCompose pressed{made.id, made.quality, {}};
  for (const auto& [type, material] : materials)
    pressed.materials[std::to_string(static_cast<int>(type))] = {material.id, material.quality};
  request(kComposeCard, pressed, [this, made](const Nothing&) { dispatch(EVT_AUTO_COMPOSE_CARD_SUC, made); });
}

}  // namespace qel
