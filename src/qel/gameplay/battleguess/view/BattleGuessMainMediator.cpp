/*
 * Draws today's fights as scales, along with the progress towards rewards, yesterday's guesses and
 * the time left for betting. enterWithData() clones a scale for each fight and binds its taps;
 * refresh() fills the clones from the activity and can run again whenever the data changes.
 * showScale() works out the tilt of the rod, and showSide() hangs one player from each end. A tap
 * goes to BattleGuessSystem, to bet or to watch.
 */
#include "qel/gameplay/battleguess/view/BattleGuessMainMediator.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/Action.h"
#include "engine/Layout.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Label.h"
#include "legs/TimeUtil.h"
#include "qel/gameplay/battleguess/api.h"
#include "qel/gameplay/battleguess/controller/BattleGuessSystem.h"
#include "qel/gameplay/battleguess/view/BattleGuessBuyMediator.h"
#include "qel/gameplay/battleguess/view/BattleGuessReportMediator.h"
#include "qel/gameplay/battleguess/view/BattleGuessRewardMediator.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/TopInfoWidget.h"

namespace qel {

void BattleGuessMainMediator::enterWithData(const OpenActivity& data) {
  if (!begin<BattleGuessActivity>(data)) return;
  // The scales are made only once, on entering, so the fights of a new day need a newly opened
  // screen.
  mapEvent(EVT_BATTLE_GUESS_RESET, [this](const None&) { leave(); });
  showTopInfo(*this, text("Battle_Bet_Main_Title"), {CurrencyIdKind::kBattleGuess});
  onTap("edges.btn_buy", [this] { popup(kBattleGuessBuyView, {_id}); });
  onTap("edges.prizes", [this] { popup(kBattleGuessRewardView, {_id}); });
  onTap("edges.btn_report", [this] { push(kBattleGuessReportView, {_id}); });
  constexpr std::size_t kRoom = 3;
  for (const BattleGuessRecord* battle : guessing().getFightsOfDay()) {
    // Further fights of the day get no scale.
    if (_scales.size() == kRoom) break;
    Node& scale = child("main").add(child("scale").clone()).setVisible(true);
    constexpr float kApart = 344, kFirst = 224;
    // The scales stand at x = 224, 568 and 912.
    placeAt(scale, {kFirst + kApart * static_cast<float>(_scales.size()), 320});
    // The layout needs a child of `mode` for each mode that a fight can come from, named exactly
    // like its sceneType.
    scale.child("mode." + battle->sceneType).setVisible(true);
    // The taps capture the id and not the record, so onClickSide() sees the fight as it is at that
    // moment. True stands for the attacker, who hangs on the left.
    onTap(scale.child("side_1"), [this, id = battle->betNumId] { onClickSide(id, true); });
    onTap(scale.child("side_2"), [this, id = battle->betNumId] { onClickSide(id, false); });
    _scales.push_back(&scale);
  }
  child("main.empty").setVisible(_scales.empty());
  refresh();
  // Loads what other players have bet meanwhile.
  _system.requestActicityById(_id);
  // The route back from a replay leads to this screen. Asking clears the flag, so the list opens
  // on top once, and returning from the list does not open it again.
  if (get<BattleGuessSystem>().takeEnterReport()) push(kBattleGuessReportView, {_id});
}

void BattleGuessMainMediator::refresh() {
  const auto tonight = guessing().getFightsOfDay();
  // The two numbers can differ: there may be more fights than room for scales, or an update may
  // have changed how many fights today has.
  for (std::size_t i = 0; i < std::min(_scales.size(), tonight.size()); ++i) showScale(*_scales[i], *tonight[i]);
  child("main.ask").setVisible(guessing().hasOpenFight());
  const auto rewards = guessing().getRewardInfo();
  // The bar is full at the number of right guesses that the first reward needs: 4 of 10 give 40
  // percent. The lower limit of 1 avoids a division by zero when that entry has 0 times, as the
  // one for wrong guesses does.
  const int most = rewards.empty() ? 1 : std::max(rewards.front().times, 1);
  view()
      .child<Bar>("edges.prizes.bar")
      .setPercent(static_cast<float>(guessing().getRightTimes() * 100) / static_cast<float>(most));
  child("edges.btn_buy").setVisible(guessing().canStillGuess());
  showYesterday();
  showTime();
}

/// Tilts the rod on which both players hang: the one with more support hangs lower. After the fight, the winner does.
void BattleGuessMainMediator::showScale(Node& scale, const BattleGuessRecord& battle) {
  // The rod turns by so many degrees for the whole difference in support, but never further than kSteepest.
  constexpr float kFullPull = 32, kSteepest = 14;
  // Where the middle of the rod is, and how far from it the players hang
  constexpr Vec2 kMiddle{172, 458};
  constexpr float kAside = 72;
  const BattleGuessPlayer& left = battle.attBattlePlayer;
  const BattleGuessPlayer& right = battle.defBattlePlayer;
  // Positive when the left player has more support. Shares of 0.6 and 0.4 give a pull of 0.2 and a
  // turn of 6.4 degrees; 0.8 and 0.2 give 0.6, and the 19.2 degrees are cut to 14.
  double pull = left.supportRate - right.supportRate;
  // A winner replaces the support with a full pull, which always ends at the steepest turn.
  if (!battle.winRid.empty()) pull = battle.winRid == left.rid ? 1 : -1;
  const float turn = std::clamp(static_cast<float>(pull) * kFullPull, -kSteepest, kSteepest);
  // The offset from the middle to the right end; the left end is its mirror image. At 14 degrees
  // the height is 72 * 0.249, about 18, so the left player hangs from 440 and the right one from
  // 476.
  const Vec2 end{kAside, kAside * std::tan(turn * std::numbers::pi_v<float> / 180)};
  // The rotation and `end` describe the same tilt. Changing the sign of one without the other
  // would take the players off the rod.
  scale.child("rod").setRotation(-turn);
  showSide(scale, "1", battle, left, kMiddle - end);
  showSide(scale, "2", battle, right, kMiddle + end);
}

void BattleGuessMainMediator::showSide(Node& scale, const std::string& number, const BattleGuessRecord& battle,
                                       const BattleGuessPlayer& player, Vec2 rodEnd) {
  const BattleGuessBet* bet = guessing().getHisBattleTimesById(battle.betNumId);
  const bool isOver = !battle.winRid.empty(), hasLost = isOver && player.rid != battle.winRid;
  const bool isChosen = bet && bet->betRid == player.rid;
  // Once the fight is over or the player has bet on the other side, these odds are only a reminder.
  const bool isOpen = !isOver && (!bet || isChosen);

  // The thread of the player on whom the bet was made is lit. The loser has fallen to the floor.
  constexpr float kFloor = 190, kThread = 24, kPerson = 138;
  Node& thread = scale.child("thread_" + number);
  Node& lit = scale.child("lit_" + number);
  placeAt(thread, rodEnd - Vec2{0, kThread});
  placeAt(lit, rodEnd - Vec2{0, kThread});
  // At most one of the two threads is visible, and a loser has none.
  thread.setVisible(!isChosen && !hasLost);
  lit.setVisible(isChosen && !hasLost);
  Node& person = scale.child("side_" + number);
  // Only the height depends on the result; the player stays below his end of the rod. With a level
  // rod that height is 458 - 138 = 320.
  placeAt(person, {rodEnd.x, hasLost ? kFloor : rodEnd.y - kPerson});
  person.child("head").setRotation(hasLost ? 64.f : 0.f);

  get<IconFactory>().showPlayer(person.child("head"), player.headImg, player.headFrame);
  person.child<Label>("who").setText(player.nickname);
  person.child("chosen").setVisible(isChosen && !hasLost);
  person.child("odds").setVisible(isOpen);
  // A loser shows neither kind of odds; a winner always shows the past ones, since a decided fight
  // is no longer open.
  person.child("past").setVisible(!isOpen && !hasLost);
  const std::string odds = text("Battle_Bet_UI17", Value::map({{"num", player.oddsShown()}}));
  person.child<Label>("odds.num").setText(odds);
  person.child<Label>("past.num").setText(odds);
  // The condition covers the whole `||`: sides still open and winners are fully opaque, while
  // losers and the side against the player's bet are dimmed.
  person.setOpacity(isOpen || (isOver && !hasLost) ? 255 : 170);
}

void BattleGuessMainMediator::showYesterday() {
  const auto before = guessing().getFightsOfDay(1);
  child("edges.yesterday").setVisible(!before.empty());
  bool guessed = false;
  for (std::size_t i = 0; i < 3; ++i) {
    // There can be fewer than three fights, so the index is checked before the lookup. A place
    // without a fight is treated like a fight without a bet, and its mark is hidden.
    const BattleGuessBet* bet = i < before.size() ? guessing().getHisBattleTimesById(before[i]->betNumId) : nullptr;
    const std::string mark = "edges.yesterday.marks.mark_" + std::to_string(i + 1);
    child(mark).setVisible(bet);
    guessed |= bet != nullptr;
    if (!bet) continue;
    child(mark + ".right").setVisible(bet->betRid == before[i]->winRid);
    child(mark + ".wrong").setVisible(bet->betRid != before[i]->winRid);
  }
  // Shown only if the player bet on none of these fights.
  child("edges.yesterday.none").setVisible(!guessed);
}

void BattleGuessMainMediator::showTime() {
  const auto tonight = guessing().getFightsOfDay();
  // The front of the list is the latest fight of today, so the countdown runs until betting on the
  // last one ends. The difference is in milliseconds; 90,000 become 90 seconds.
  const double left =
      tonight.empty() ? 0 : static_cast<double>(tonight.front()->recordTime - world().serverMillis()) / 1000;
  // Once the last fight has begun, the line stays only if a later day can still bring a fight, and
  // then it announces that one instead of a countdown. Without fights today it is hidden.
  child("edges.time").setVisible(left > 0 || (!tonight.empty() && guessing().canStillGuess()));
  setText("edges.time.left",
          left > 0 ? text("Bet_Curtain", Value::map({{"time", TimeUtil::formatTime("${H}:${MM}:${SS}", left)}}))
                   : text("Bet_Next"));
}

void BattleGuessMainMediator::onClickSide(const std::string& battleId, bool attacker) {
  const BattleGuessRecord* battle = guessing().getBattleById(battleId);
  if (!battle) return;
  auto& system = get<BattleGuessSystem>();
  // Decided at the tap and not when the scale was drawn, so a scale that still looks open leads to
  // the replay once its fight has begun.
  if (guessing().isDecided(*battle)) return system.watch(_id, *battle);
  system.choose(guessing(), *battle, attacker ? battle->attBattlePlayer : battle->defBattlePlayer);
}

}  // namespace qel
