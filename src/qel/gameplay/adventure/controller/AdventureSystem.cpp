/*
 * Carries the player's wishes in the Road Show to the server and shows what comes back. Purchases
 * all go through offer(), which asks, checks the diamonds and then sends the request. A fight
 * passes from requestEnterAdventureBattle(), which checks what the player can still change, to
 * enter(), which gets the battle data from the server, and to begin(), which builds the screen and
 * hands it to _fight. The outcome returns through showResult(), or through showLateWin() by the
 * `late` callback.
 */
#include "qel/gameplay/adventure/controller/AdventureSystem.h"

#include "config/ConfigReader.h"
#include "legs/GameConfigs.h"
#include "qel/base/AlertView.h"
#include "qel/base/Events.h"
#include "qel/battle/extensions/BossBattle.h"
#include "qel/battle/view/LeaveQuestion.h"
#include "qel/gameplay/adventure/api.h"
#include "qel/gameplay/common/DailySilence.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/common/LostFightView.h"
#include "qel/gameplay/develop/BagSystem.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/reward/model/Reward.h"
#include "qel/gameplay/stage/api.h"
#include "qel/utils/LocalStorage.h"

namespace qel {

using namespace protocol::adventure;

namespace {

constexpr const char* kNewOpenKey = "AdventureShowNewOpen";

}  // namespace

AdventureSystem::AdventureSystem(Client& client)
    : Actor(client),
      _stage(client.world()),
      _fight(client, {.name = "AdventureResult",
                      .finish = ServerFight::by<Service>(client, kFinishAdventureBattle),
                      .late = [this](const auto& outcome) { showLateWin(readFields<FinishedBoss>(outcome.data)); }}) {}

void AdventureSystem::showGiven(const Given& given) {
  // An answer without rewards opens no popup.
  if (const Rewards rewards = given.rewards.read(); !rewards.empty())
    popup(kGetRewardView, {.rewards = RewardSystem::mergeRewards({rewards})});
}

// --- purchases

template <class Reply>
void AdventureSystem::offer(const std::optional<AdventureStage::Offer>& offer, const char* question,
                            const Ask<Nothing, Reply>& ask, const char* thanks) {
  if (!offer) return showTip(text("Adventure_NoMore"));
  // All three numbers go along, so that each question can use those it needs; an amount of 7200
  // gives 2 hours.
  const Value numbers = Value::map({{"price", offer->price}, {"num", offer->amount}, {"hours", offer->amount / 3600}});
  popup(kAlertView, {.content = text(question, numbers), .sureBtn = true, .cancelBtn = true, .pays = true},
        [this, ask, thanks, price = offer->price](const AlertAnswer& answer) {
          if (answer.response != AlertResponse::kOK) return;
          // The diamonds are checked only after the player has agreed, against the price that the
          // question named. The request itself carries no price.
          if (!get<BagSystem>().checkCostEnough(CurrencyIdKind::kDiamond, price, Shortage::Source)) return;
          get<Service>().ask(ask, {}, [this, thanks](const Reply&) { showTip(text(thanks)); });
        });
}

void AdventureSystem::offerVigour() { offer(_stage.vigourOffer(), "Adventure_BuyVigour", kBuyVigour); }
void AdventureSystem::offerVitality() { offer(_stage.vitalityOffer(), "Adventure_BuyVitality", kBuyVitality); }
void AdventureSystem::offerRoof() {
  // Without an offer, the cart has the largest roof already. Vigour and vitality can be bought again the next day, so
  // their tip is another one.
  if (!_stage.loadLimitOffer()) return showTip(text("Adventure_LastRoof"));
  offer(_stage.loadLimitOffer(), "Adventure_BuyRoof", kBuyAdventureRewardMax, "AdventureStage_Tip9");
}

std::string AdventureSystem::takeNewOpenPoint() {
  const std::string point = _stage.getStageNewOpenPointId();
  LocalStorage notes = notesOf(client());
  const std::string told = kNewOpenKey + point;
  // A stop where the heroes are already isn't returned, and isn't noted as told either. Any other
  // new stop is noted before it is returned, so the caller has to show it now: the next call gives
  // "" for it.
  if (point.empty() || point == _stage.getAdventurePoint() || notes.boolean(told)) return {};
  notes.set(told, true);
  return point;
}

// --- the bosses

void AdventureSystem::requestEnterAdventureBattle(const std::string& pointId) {
  const int index = _stage.getBattleIndex(pointId);
  // The checks run in a fixed order: a team, then enough vitality, then the warning about
  // weakness. Without a team the player is sent to the screen for teams with this stop's id, so
  // that the fight can begin from there.
  if (_stage.getTeam(index).empty()) {
    showTip(text("Adventure_NoTeam", Value::map({{"num", index}})));
    return push(kAdventureEmbattleView, {index, pointId});
  }
  const std::int64_t price = world().config().constant("Adventure_BattleVitality").integer();
  // Buying vitality doesn't lead on to the fight; the player has to start it again. The price is
  // only compared here, not taken from the bag.
  if (world().get<Bag>().count(CurrencyIdKind::kVitality) < price) return offerVitality();
  if (_stage.getWeakness() <= 0 || isSilentToday(client(), DailyWarning().key)) return enter(pointId);
  popup(kAdventureWeakTipView, {.okText = text("Adventure_GoAnyway"), .cancelText = text("Adventure_MoreVitality")},
        [this, pointId](const AlertAnswer& answer) {
          // A response other than these two neither begins the fight nor offers vitality.
          if (answer.response == AlertResponse::kOK) enter(pointId);
          if (answer.response == AlertResponse::kCancel) offerVitality();
        });
}

void AdventureSystem::enter(const std::string& pointId) {
  // Asked before the request, so that the server isn't told of a fight that can't begin here.
  if (!_fight.mayBegin()) return;
  get<Service>().ask(kEnterAdventureBattle, {pointId},
                     [this, pointId](const Value& battle) { begin(pointId, battle); });
}

void AdventureSystem::begin(const std::string& pointId, const Value& battle) {
  const auto point = _stage.getPointConfig(pointId);
  const auto boss = world().config().row<"StageAdventureBoss">(point["Boss"].view());
  const std::string stop = text("Adventure_Stop", Value::map({{"num", _stage.getNumber(pointId)}}));
  BattlePlay screen = _fight.screen("SB_Adventure", boss["Background"].view());
  screen.options.title = stop + " \u00B7 " + text(boss["Name"].view());
  // The button goes when the config has closeStageSkip or the player's level is too low. The check
  // of mode 2 below uses &=, so it can only take the button away: one that is hidden for the level
  // stays hidden even when isAllPass() is true.
  if (world().get<GameConfigs>().has("closeStageSkip") ||
      world().get<Player>().getLevel() < world().config().constant("Adventure_SkipCondition")["level"].number())
    screen.options.skipButton.shown = false;
  // In mode 2 a fight can be skipped only where no star is left to win.
  if (world().config().row<"BattleConfig">("SB_Adventure")["IsSkip"]["SkipMode"].integer() == 2)
    screen.options.skipButton.shown &= _stage.isAllPass(pointId);
  screen.back = Route::to(kAdventureStageView);
  screen.leaving = askBeforeLeaving(*this, text("Adventure_Leave"));
  // `screen` is moved away here, so all its options must be set before. The setup takes the
  // player's data and the weakness from the server's answer and not from _stage.
  _fight.play({.screen = std::move(screen),
               .setup = adventureBattle(world(), point, _stage.getBattleIndex(pointId), battle["playerData"],
                                        battle["weakness"].number()),
               .battle = battle,
               .params = Value::map({{"pointId", pointId}}),
               .done = [this](const Value& data, auto leave) {
                 showResult(readFields<FinishedBoss>(data), std::move(leave));
               }});
}

void AdventureSystem::showLateWin(const FinishedBoss& end) {
  // A late result without stars shows nothing. There is no `leave` to call here, unlike in
  // showResult().
  if (end.stars > 0) popup(kGetRewardView, {.rewards = end.rewards.read(), .title = text("Adventure_Won")});
}

void AdventureSystem::showResult(const FinishedBoss& end, std::function<void()> leave) {
  // One star is enough for a win. `leave` is handed to the popup in both outcomes, so it runs from
  // the popup's callback and not while the result is still to be read.
  if (end.stars > 0) {
    std::string won = text(end.stars < AdventureStage::kStars ? "Adventure_WonStar" : "Adventure_WonAll",
                           Value::map({{"num", end.stars}}));
    // A reason why the road ends is added as a second line below the text about the stars.
    if (const std::string why = _stage.whyRoadEnds(); !why.empty())
      won += "\n" + text("Adventure_RoadEnds", Value::map({{"why", why}}));
    return popup(kGetRewardView, {.rewards = end.rewards.read(), .title = text("Adventure_Won"), .desc = won},
                 [leave](const auto&) { leave(); });
  }
  popup(kNewStageLoseView,
        {.hp = end.hp, .hpTotal = end.hpTotal, .teamType = std::string(TeamType::kAdventure), .closed = leave});
}

}  // namespace qel
