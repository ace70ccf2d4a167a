/*
 * Runs the list of players one can bet on, from loading the odds to the stamp on the chosen row.
 * Opening the view asks for the odds, and the answer redraws the table from the list kept in
 * RuxFightSystem, which the rows, taps and title also read. A tap on a bet button passes a cost
 * check and a question before the request goes out; success leads to stamp(), the other callback
 * loads the odds again. While a stamp is falling, _stampedRow blocks further bets. The view closes
 * itself when betting ends.
 */
#include "qel/gameplay/ruxfight/view/RuxFightGuessMediator.h"

#include <algorithm>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "engine/widgets/TableView.h"
#include "legs/TimeUtil.h"
#include "qel/base/AlertView.h"
#include "qel/base/Events.h"
#include "qel/gameplay/common/CostWidget.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/PlaceMedal.h"
#include "qel/gameplay/common/PlayerHeadWidget.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/BagSystem.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/bag/Item.h"

namespace qel {

namespace {

constexpr const char* kButtons[] = {"button_small", "button_big"};

}  // namespace

void RuxFightGuessMediator::enterWithData() {
  showTopInfo(*this, text("RuxFight_Gamble_Title"),
              {CurrencyIdKind::kDiamond, CurrencyIdKind::kGold, CurrencyIdKind::kRux});
  mapEvent(EVT_RUXFIGHT_UPDATEMATCH_SUCC, [this](const None&) {
    if (!_system.getIsBetOpen()) closeBets();
  });
  mapEvent(EVT_RECONNECTION_SUCC, [this](const None&) {
    // After a lost connection the stage may have moved on unnoticed, so any status other than
    // kApply ends the betting here too.
    if (_system.getRuxFight().getStatus() != RuxStatus::kApply) closeBets();
  });
  mapEvent(EVT_RUXFIGHT_RESET, [this](const None&) { dismiss(); });
  auto& table = view().child<TableView>("main.tableview");
  // The number 0 or 1 picks the button's name and is also the bet type handed to stakeOfBet() and
  // requestBets(), so the order of kButtons must match those types.
  for (const int type : {0, 1}) table.onTap(kButtons[type], [this, type](int row) { onClickBet(row, type); });
  table.onTap("icon_bg", [this](int row) {
    const auto& odds = _system.getRuxFight().getOddPLayerList();
    dispatch(EVT_SHOW_PLAYER_INFO,
             {.rid = odds[static_cast<std::size_t>(row - 1)].rid, .showType = {}, .extraData = {}});
  });
  const auto showTime = [this] {
    // An end time of 0 counts as unknown: the text then shows no time left, but the view stays
    // open. With an end of 1000 and a clock of 1003, left is -3, so the text shows 0 and the view
    // closes.
    const std::int64_t ends = _system.getRuxFight().getBetEndTime(), left = ends - world().get<TimeUtil>().now();
    setText("main.info_panel.Text_time",
            text("RuxFight_Gamble_Until",
                 Value::map({{"time", RuxFightSystem::timeText(std::max<std::int64_t>(left, 0))}})));
    if (ends && left <= 0) closeBets();
  };
  every(1, showTime);
  showTime();
  askOdds();
}

void RuxFightGuessMediator::askOdds() {
  _system.requestOddPlayerList(bind([this] {
    refresh();
    view().child<TableView>("main.tableview").raiseRows();
  }));
}

void RuxFightGuessMediator::closeBets() {
  showTip(text("RuxFight_Gamble_EndTip"));
  dismiss();
}

void RuxFightGuessMediator::refresh() {
  const std::vector<RuxFightOddPlayer>& odds = _system.getRuxFight().getOddPLayerList();
  const bool listed = std::ranges::count(odds, client().roleId(), &RuxFightOddPlayer::rid) > 0;
  setText("main.title_bg.text", text(listed ? "RuxFight_Gamble_OnYou" : "RuxFight_Gamble_Promote"));
  view()
      .child<TableView>("main.tableview")
      .show(
          odds.size(),
          [this](Node& cell, int row) {
            // The list is fetched again for each row instead of being captured, because a later
            // answer may have replaced it. Rows count from 1 and the vector from 0, so row 3 reads
            // element 2.
            fillRow(cell, _system.getRuxFight().getOddPLayerList()[static_cast<std::size_t>(row - 1)]);
          },
          true);
}

void RuxFightGuessMediator::fillRow(Node& cell, const RuxFightOddPlayer& player) {
  showPlace(cell.child("rank"), player.rank);
  cell.child("me").setVisible(player.rid == world().get<Player>().getRid());
  cell.child<Label>("name").setText(player.nickName);
  cell.child<Label>("level").setText(text("RuxFight_Level", Value::map({{"level", player.level}})));
  get<IconFactory>().showPlayer(cell.child("icon_bg"), player.headId, player.frameId);
  cell.child<Label>("odds_text").setText(oddsText(player.odd));
  const bool finished = _system.isBettingFinished();
  for (const int type : {0, 1}) {
    const Value& cost = stakeOfBet(world(), type);
    auto& button = cell.child<Button>(kButtons[type]);
    // The two buttons and the "why" text exclude each other: positive odds allow a bet, odds of 0
    // or less give the reason instead. Once betting is finished, both are hidden.
    button.setVisible(!finished && player.odd > 0);
    CostWidget::show(client(), button.child("cost"),
                     {.id = cost["item"].text(), .amount = cost["Cost"].integer(), .hasOwnConfirmation = true});
  }
  cell.child("why").setVisible(!finished && player.odd <= 0);
  cell.child<Label>("why").setText(text(player.isNew ? "RuxFight_Gamble_New" : "RuxFight_Gamble_Decided"));
  Node& stamp = cell.child("img_result");
  // A negative bettingType means that there is no bet on this player. Otherwise it is the type of
  // the bet made, and the stake shown on the stamp is looked up with it.
  stamp.setVisible(finished && player.bettingType >= 0);
  if (!stamp.visible()) return;
  const Value& paid = stakeOfBet(world(), player.bettingType);
  stamp.child<Sprite>("cost_icon").setPicture(get<IconFactory>().createPic(paid["item"].view()));
  stamp.child<Label>("cost").setText(GameStyle::amountText(paid["Cost"].integer()));
}

std::string RuxFightGuessMediator::oddsText(double odd) const {
  // Odds of 0 or less give the text for no odds, 2.5 gives the number itself, and anything above 0
  // up to 1 gives the text about the stake.
  if (odd <= 0) return text("RuxFight_Gamble_None");
  return odd > 1 ? text("RuxFight_Gamble_Odds", Value::map({{"num", odd}})) : text("RuxFight_Gamble_StakeBack");
}

void RuxFightGuessMediator::onClickBet(int row, int type) {
  if (_stampedRow) return;
  const Value& cost = stakeOfBet(world(), type);
  if (!get<BagSystem>().checkCostEnough(cost["item"].text(), cost["Cost"].integer(), Shortage::Tip)) return;
  // Taken as a copy, since the player may answer the question much later, when the list behind a
  // reference could have been replaced.
  const RuxFightOddPlayer on = _system.getRuxFight().getOddPLayerList()[static_cast<std::size_t>(row - 1)];
  // The stake is part of this amount: 100 at odds of 1.5 gives 150, and at odds of 1 it gives just
  // the 100 that were paid.
  const auto won = static_cast<std::int64_t>(floorFixed(cost["Cost"].number() * on.odd));
  // Asks first, because there is only one bet a day and nobody can take it back.
  const bool onSelf = on.rid == client().roleId();
  const Value words = Value::map({{"name", onSelf ? text("RuxFight_Gamble_You") : on.nickName},
                                  {"num", GameStyle::amountText(cost["Cost"].integer())},
                                  {"won", GameStyle::amountText(won)},
                                  {"what", Item(world(), cost["item"].text()).getName()}});
  const char* question = on.odd > 1 ? "RuxFight_Gamble_Sure" : "RuxFight_Gamble_SureBack";
  popup(kAlertView, {.content = text(question, words), .sureBtn = true, .cancelBtn = true, .pays = true},
        [this, on, type](const AlertAnswer& answer) {
          // The lock is tested again because time has passed between the tap and the answer.
          if (answer.response != AlertResponse::kOK || _stampedRow) return;
          _system.requestBets(on, type, bind([this, rid = on.rid] { stamp(rid); }), bind([this] { askOdds(); }));
        });
}

/// A stamp comes down on the row of the player on whom the bet was made.
void RuxFightGuessMediator::stamp(const std::string& rid) {
  // The redraw has to come first: it makes the new bet's stamp visible and fills its texts, and
  // only then is there something to animate.
  refresh();
  const std::vector<RuxFightOddPlayer>& odds = _system.getRuxFight().getOddPLayerList();
  const auto found = std::ranges::find_if(odds, [&](const RuxFightOddPlayer& one) { return one.rid == rid; });
  _stampedRow = static_cast<int>(found - odds.begin()) + 1;
  constexpr float kFall = 0.25f;
  // The row may have no cell at the moment. Then the animation is left out, but the lock below is
  // still released after the same time.
  if (Node* cell = view().child<TableView>("main.tableview").cell(_stampedRow)) {
    Node& stamp = cell->child("img_result");
    // The stamp starts at 2.4 times its size and fully transparent, and reaches normal size and
    // full opacity together after a quarter of a second.
    stamp.setScale(2.4f).setOpacity(0);
    stamp.run(together({scaleTo(kFall, 1), fadeTo(kFall, 255)}));
  }
  after(kFall, [this] { _stampedRow = 0; });
}

}  // namespace qel
