/*
 * Shows the next boss and the progress of the run, all read afresh from AutoChessFight. refresh()
 * runs once on entry and again after each player synchronization, so it must be repeatable and set
 * both states of what it shows or hides. The tap handlers change no game data; they open other
 * views.
 */
#include "qel/gameplay/autochess/view/AutoChessChallengeMediator.h"

#include "config/ConfigReader.h"
#include "qel/base/Events.h"
#include "qel/gameplay/autochess/view/ChessPieces.h"
#include "qel/gameplay/stage/api.h"
#include "qel/utils/Audio.h"

namespace qel {

void AutoChessChallengeMediator::enterWithData() {
  onTap("edges.bottom.btn_rule", &AutoChessChallengeMediator::onClickRule);
  onTap("edges.bottom.btn_reward", [this] { popup(kAutoChessRewardTipsView); });
  onTap("edges.bottom.btn_challenge", &AutoChessChallengeMediator::onClickChallenge);
  redPoint("edges.bottom.btn_challenge", [this] { return get<AutoChessSystem>().battleChessHasRedPoint(); });
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &AutoChessChallengeMediator::refresh);
  refresh();
}

void AutoChessChallengeMediator::refresh() {
  const AutoChessFight& game = get<AutoChessSystem>().getAutoChessFight();
  const int now = game.getStageId();
  const auto stage = game.getStage(now);
  const AutoChess& cards = get<AutoChessSystem>().getAutoChess();
  const std::string boss = stage["BossID"].text();
  showCork(child("main.boss.piece"), cards, {boss}, true);
  setText("main.power.num", stage["TargetCombat"].text());
  setText("main.next.text",
          text("AutoChess_Next", Value::map({{"boss", cards.getName(boss)}, {"num", stage["TargetCombat"]}})));
  showBossProgress(now, game.getStageCount());

  // The stage alone can't tell that the day is over, because the next run is prepared even when no
  // runs are left. So the remaining runs decide between the button and the finished note.
  const bool done = game.getChallengeTimes() <= 0;
  child("edges.bottom.btn_challenge").setVisible(!done);
  child("edges.bottom.finished").setVisible(done);
  child("main.next").setVisible(!done);
  // Boss 1 is next as long as none has been beaten in this run, so the button offers a start; from
  // boss 2 on it offers to go on.
  child("edges.bottom.btn_challenge.start").setVisible(now == 1);
  child("edges.bottom.btn_challenge.goOn").setVisible(now != 1);
}

/// Shows one glass for each boss: empty for a beaten boss, lit for the next one.
void AutoChessChallengeMediator::showBossProgress(int now, int all) {
  Node& row = child("main.glasses");
  // The glasses of the last refresh go first, or each synchronization would add another set.
  row.removeChildren();
  for (int stage = 1; stage <= all; ++stage) {
    Node& glass = row.add(child(stage == now ? "nextGlass" : "glass").clone());
    glass.setName("glass" + std::to_string(stage));
    // With `now` 3 and `all` 5, glasses 1 and 2 lose their drink and fade, 3 is the lit one, and 4
    // and 5 stay full.
    if (stage >= now) continue;
    glass.child("drink").setVisible(false);
    glass.setOpacity(170);
  }
}

void AutoChessChallengeMediator::onClickRule() {
  std::string rules;
  // Each config item is a text key. The separator goes before a rule and is left out while `rules`
  // is empty, so no blank lines open or end the text.
  for (const Value& rule : world().config().constant("AutoChessGame_GameRule").items())
    rules += (rules.empty() ? "" : "\n\n") + text(rule.view());
  popup(kHardStageRuleView, {text("AutoChessUI73"), rules});
}

// No fight begins here and no request is sent; the tap leads to the screen where the player gets
// ready.
void AutoChessChallengeMediator::onClickChallenge() {
  get<Audio>().play("Se_Click_VS");
  push(kBattleChessReadyView);
}

}  // namespace qel
