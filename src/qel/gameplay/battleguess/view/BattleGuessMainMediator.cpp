#include "qel/gameplay/battleguess/view/BattleGuessMainMediator.h"

#include <algorithm>
#include <cmath>
#include <utility>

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
  if (!begin(data)) return;
  mapEvent(EVT_BATTLE_GUESS_RESET, [this](const None&) { leave(); });
  showTopInfo(*this, text("Battle_Bet_Main_Title"), {CurrencyIdKind::kBattleGuess});
  onTap("edges.btn_buy", [this] { popup(kBattleGuessBuyView, {_id}); });
  onTap("edges.prizes", [this] { popup(kBattleGuessRewardView, {_id}); });
  onTap("edges.btn_report", [this] { push(kBattleGuessReportView, {_id}); });
  constexpr std::size_t kRoom = 3;
  for (const BattleGuessRecord* battle : guessing().getFightsOfDay()) {
    if (_scales.size() == kRoom) break;
    Node& scale = child("main").add(child("scale").clone()).setVisible(true);
    constexpr float kApart = 344, kFirst = 224;
    placeAt(scale, {kFirst + kApart * static_cast<float>(_scales.size()), 320});
    scale.child("mode." + battle->sceneType).setVisible(true);
    onTap(scale.child("side_1"), [this, id = battle->betNumId] { onClickSide(id, true); });
    onTap(scale.child("side_2"), [this, id = battle->betNumId] { onClickSide(id, false); });
    _scales.push_back(&scale);
  }
  child("main.empty").setVisible(_scales.empty());
  refresh();
  // Loads what other players have bet meanwhile.
  _system.requestActicityById(_id);
  if (get<BattleGuessSystem>().takeEnterReport()) push(kBattleGuessReportView, {_id});
}

void BattleGuessMainMediator::refresh() {
  const auto tonight = guessing().getFightsOfDay();
  for (std::size_t i = 0; i < std::min(_scales.size(), tonight.size()); ++i) showScale(*_scales[i], *tonight[i]);
  // After a fight, its loser lies where the text with the question is, so the question is hidden then.
  const auto isOver = [](const BattleGuessRecord* battle) { return !battle->winRid.empty(); };
  child("main.ask").setVisible(!tonight.empty() && std::ranges::none_of(tonight, isOver));
  const auto rewards = guessing().getRewardInfo();
  const int most = rewards.empty() ? 1 : std::max(rewards.front().times, 1);
  view()
      .child<Bar>("edges.prizes.bar")
      .setPercent(static_cast<float>(guessing().getRightTimes() * 100) / static_cast<float>(most));
  child("edges.btn_buy").setVisible(guessing().canStillGuess());
  showYesterday();
  showTime();
}

void BattleGuessMainMediator::showScale(Node& scale, const BattleGuessRecord& battle) {
  constexpr float kHalf = 72, kCenter = 172, kSteepest = 14, kDegrees = 32, kMiddle = 458, kFloor = 190;
  const BattleGuessBet* bet = guessing().getHisBattleTimesById(battle.betNumId);
  const bool over = !battle.winRid.empty();
  // The player with more support hangs lower. After the fight, the winner does.
  const double pull = over ? (battle.winRid == battle.attBattlePlayer.rid ? 1 : -1)
                           : battle.attBattlePlayer.supportRate - battle.defBattlePlayer.supportRate;
  const float turn = std::clamp(static_cast<float>(pull) * kDegrees, -kSteepest, kSteepest);
  scale.child("rod").setRotation(-turn);
  const float drop = kHalf * std::tan(turn * 3.14159f / 180);
  for (const auto& [number, side, low] :
       {std::tuple("1", &battle.attBattlePlayer, drop), std::tuple("2", &battle.defBattlePlayer, -drop)}) {
    const std::string name(number);
    const bool lost = over && side->rid != battle.winRid, chosen = bet && bet->betRid == side->rid;
    const float x = number[0] == '1' ? kCenter - kHalf : kCenter + kHalf, end = kMiddle - low;
    Node& person = scale.child("side_" + name);
    placeAt(person, {x, lost ? kFloor : end - 138});
    for (const auto& [thread, shown] : {std::pair("thread_", !chosen && !lost), std::pair("lit_", chosen && !lost)}) {
      Node& node = scale.child(thread + name);
      placeAt(node, {x, end - 24});
      node.setVisible(shown);
    }
    get<IconFactory>().showPlayer(person.child("head"), side->headImg, side->headFrame);
    person.child("head").setRotation(lost ? 64.f : 0.f);
    person.child("chosen").setVisible(chosen && !lost);
    person.child<Label>("who").setText(side->nickname);
    // Once the fight is over or the player has bet on the other side, these odds are only a reminder.
    const bool open = !over && (!bet || chosen);
    person.child("odds").setVisible(open);
    person.child("past").setVisible(!open && !lost);
    const std::string odds = text("Battle_Bet_UI17", Value::map({{"num", side->oddsShown()}}));
    person.child<Label>("odds.num").setText(odds);
    person.child<Label>("past.num").setText(odds);
    person.setOpacity(open || (over && !lost) ? 255 : 170);
  }
}

void BattleGuessMainMediator::showYesterday() {
  const auto before = guessing().getFightsOfDay(1);
  child("edges.yesterday").setVisible(!before.empty());
  bool guessed = false;
  for (std::size_t i = 0; i < 3; ++i) {
    const BattleGuessBet* bet = i < before.size() ? guessing().getHisBattleTimesById(before[i]->betNumId) : nullptr;
    const std::string mark = "edges.yesterday.marks.mark_" + std::to_string(i + 1);
    child(mark).setVisible(bet);
    guessed |= bet != nullptr;
    if (!bet) continue;
    child(mark + ".right").setVisible(bet->betRid == before[i]->winRid);
    child(mark + ".wrong").setVisible(bet->betRid != before[i]->winRid);
  }
  child("edges.yesterday.none").setVisible(!guessed);
}

void BattleGuessMainMediator::showTime() {
  const auto tonight = guessing().getFightsOfDay();
  const double left =
      tonight.empty() ? 0 : static_cast<double>(tonight.front()->recordTime - world().serverMillis()) / 1000;
  child("edges.time").setVisible(left > 0);
  setText("edges.time.left",
          text("Bet_Curtain", Value::map({{"time", TimeUtil::formatTime("${H}:${MM}:${SS}", std::max(left, 0.0))}})));
}

void BattleGuessMainMediator::onClickSide(const std::string& battleId, bool attacker) {
  const BattleGuessRecord* battle = guessing().getBattleById(battleId);
  if (!battle) return;
  auto& system = get<BattleGuessSystem>();
  if (guessing().isDecided(*battle)) return system.watch(_id, *battle);
  system.choose(guessing(), *battle, attacker ? battle->attBattlePlayer : battle->defBattlePlayer);
}

}  // namespace qel
