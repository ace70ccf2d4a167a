#include "qel/gameplay/autochess/controller/AutoChessSystem.h"

#include <utility>

#include "common/Fields.h"
#include "engine/Stage.h"
#include "qel/gameplay/autochess/service/AutoChessService.h"
#include "qel/gameplay/autochess/view/AutoChessViews.h"

namespace qel {

using namespace protocol::autochess;

namespace {
constexpr float kShortTip = 0.35f;
}

void AutoChessSystem::request(Opcode opcode, Value params, std::function<void(const Value& data)> done) {
  get<AutoChessService>().send(opcode, std::move(params), bind([this, done = std::move(done)](const Value& answer) {
                                 if (!Service::succeeded(answer)) return refreshAllData();
                                 if (done) done(answer["data"]);
                               }));
}

void AutoChessSystem::buyFightCard(int bottle) {
  request(kBuyFightCard, Value::map({{"cardIndex", bottle - 1}}), [this](const Value& data) {
    showTip(text("AutoChessTips_16"), kShortTip);
    if (data["compound"].integer() == 1)
      _secondTip =
          client().stage().scheduler().after(1, bind([this] { showTip(text("AutoChessTips_22"), kShortTip); }));
  });
}
void AutoChessSystem::joinFightCard(int trayPosition) {
  request(kJoinFightCard, Value::map({{"cardIndex", trayPosition - 1}}));
}
void AutoChessSystem::sellFightCard(int place) {
  request(kSellFightCard, Value::map({{"cardIndex", std::to_string(place)}}));
}
void AutoChessSystem::levelupShop() {
  request(kLevelupShop, Value::map(), [this](const Value&) { showTip(text("AutoChessTips_17")); });
}
void AutoChessSystem::refreshShop() {
  request(kRefreshShop, Value::map(), [this](const Value&) { showTip(text("AutoChessTips_20")); });
}
void AutoChessSystem::lockShop(int flag) {
  request(kLockShop, Value::map({{"isLock", flag == 1 ? 0 : 1}}),
          [this, flag](const Value&) { dispatch(EVT_AUTOCHESS_READYLOCK_SUCC, flag); });
}
void AutoChessSystem::flopCard(int position) {
  request(kFlopCard, Value::map(), [this, position](const Value& data) {
    auto flopped = readFields<CardFlopped>(data);
    flopped.posIndex = position;
    dispatch(EVT_AUTOCHESS_FLOPCARD_SUCC, flopped);
  });
}
void AutoChessSystem::refreshAllData() { get<AutoChessService>().ask(kRefreshAllData, Value::map()); }

void AutoChessSystem::goFight() {
  const AutoChessFight& table = getAutoChessFight();
  BattleChessFight fight{.stageId = table.getStageId(), .power = table.getPower(), .fightCards = table.getRow()};
  request(kFinishAccounts, Value::map(), [this, fight = std::move(fight)](const Value& data) mutable {
    fight.serverData = readFields<AccountsFinished>(data);
    dispatch(EVT_AUTOCHESS_GOFIGHT_SUCC, fight.serverData);
    push(kBattleChessFightView, std::move(fight));
  });
}

void AutoChessSystem::requestComposeCard(const ChessCard& card, const ComposeMaterials& materials) {
  Value sent = Value::map();
  for (const auto& [type, material] : materials)
    sent.set(std::to_string(static_cast<int>(type)),
             Value::map({{"consumeCardId", material.id}, {"consumeCardQuality", material.quality}}));
  const ChessCard made{card.id, card.quality + 1};
  request(kComposeCard, Value::map({{"cardId", made.id}, {"quality", made.quality}, {"materials", std::move(sent)}}),
          [this, made](const Value&) { dispatch(EVT_AUTO_COMPOSE_CARD_SUC, made); });
}

}  // namespace qel
