/*
 * Lists the fights of the activity, where each row offers either the two bets or the result and
 * its replay. On entering, the ids of the fights are stored; every later tap or redraw turns a row
 * number back into a record through at(). Bets and replays are handed to BattleGuessSystem, and
 * refresh() only redraws the rows.
 */
#include "qel/gameplay/battleguess/view/BattleGuessReportMediator.h"

#include "common/Number.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/TableView.h"
#include "legs/DateText.h"
#include "legs/TimeUtil.h"
#include "qel/gameplay/battleguess/api.h"
#include "qel/gameplay/battleguess/controller/BattleGuessSystem.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/TopInfoWidget.h"

namespace qel {

void BattleGuessReportMediator::enterWithData(const OpenActivity& data) {
  if (!begin<BattleGuessActivity>(data)) return;
  mapEvent(EVT_BATTLE_GUESS_RESET, [this](const None&) { leave(); });
  showTopInfo(*this, text("Bet_button_1"),
              {CurrencyIdKind::kPower, CurrencyIdKind::kDiamond, CurrencyIdKind::kGold, CurrencyIdKind::kBattleGuess});
  for (const BattleGuessRecord* battle : guessing().getHisBetBattleList()) _battles.push_back(battle->betNumId);
  auto& list = view().child<TableView>("main.list");
  // The tap handlers below copy this lambda, since it is a local that ends with the method. The
  // record is looked up at the tap, not when the handler is set.
  const auto choose = [this](int row, bool attacker) {
    const BattleGuessRecord& battle = *at(row);
    get<BattleGuessSystem>().choose(guessing(), battle, attacker ? battle.attBattlePlayer : battle.defBattlePlayer);
  };
  list.onTap("bets.btn_blue", [choose](int row) { choose(row, true); });
  list.onTap("bets.btn_red", [choose](int row) { choose(row, false); });
  list.onTap("result.btn_watch", [this](int row) { get<BattleGuessSystem>().watch(_id, *at(row)); });
  list.show(_battles.size(), [this](Node& cell, int row) { fillRow(cell, *at(row)); });
  child("main.empty").setVisible(_battles.empty());
}

// Rows count from 1, so row 3 reads _battles[2]. Callers dereference the result without a check,
// so a listed id must stay known to the activity.
const BattleGuessRecord* BattleGuessReportMediator::at(int row) const {
  return guessing().getBattleById(_battles[static_cast<std::size_t>(row - 1)]);
}

// The ids are not collected again here, so a row number keeps meaning the same fight.
void BattleGuessReportMediator::refresh() { view().child<TableView>("main.list").reload(); }

void BattleGuessReportMediator::fillRow(Node& row, const BattleGuessRecord& battle) {
  const BattleGuessBet* bet = guessing().getHisBattleTimesById(battle.betNumId);
  const bool decided = guessing().isDecided(battle);
  // Fills one half of the row. While winRid is empty, neither the win nor the lose mark shows,
  // even for a decided fight. Without a bet both buttons keep their colour; with one, the other
  // side's button turns grey.
  const auto showSide = [&](const std::string& side, const BattleGuessPlayer& player, const std::string& button) {
    get<IconFactory>().showPlayer(row.child("head_" + side), player.headImg, player.headFrame);
    row.child<Label>("side_" + side + ".name").setText(player.nickname);
    row.child<Label>("side_" + side + ".support").setText(numberText(player.supportRate * 100) + "%");
    row.child("win_" + side).setVisible(decided && battle.winRid == player.rid);
    row.child("lose_" + side).setVisible(decided && !battle.winRid.empty() && battle.winRid != player.rid);
    row.child<Label>("bets." + button + ".odds")
        .setText(text("Battle_Bet_UI17", Value::map({{"num", player.oddsShown()}})));
    row.child("bets." + button).setGray(bet && bet->betRid != player.rid);
  };
  showSide("1", battle.attBattlePlayer, "btn_blue");
  showSide("2", battle.defBattlePlayer, "btn_red");
  // The rate is a fraction: 0.62 for the attacker sets the bar to 62.
  row.child<Bar>("middle.support").setPercent(static_cast<float>(battle.attBattlePlayer.supportRate * 100));
  row.child<Label>("middle.time").setText(TimeUtil::localDate(dates::kMoment, battle.recordTime / 1000));
  row.child("bets").setVisible(!decided);
  row.child("result").setVisible(decided);
  row.child("result.no_bet").setVisible(!bet);
  // A fight that has just begun has no winner yet.
  const bool known = bet && !battle.winRid.empty();
  row.child("result.right").setVisible(known && bet->betRid == battle.winRid);
  row.child("result.wrong").setVisible(known && bet->betRid != battle.winRid);
}

}  // namespace qel
