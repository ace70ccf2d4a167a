/*
 * Runs the popup before a fight: it compares both sides, lets the player change the team, and
 * starts either a battle or a sweep. The shown team lives in the BattleTeamWidget; edits only set
 * _changed, and saveMythTeam sends them later, at the latest on closing. A sweep starts an
 * animation and a server request side by side, and tryToShowSweep goes on once both are done. The
 * result then waits until confirm sends the player's answer. A sweep that was left unanswered is
 * found in the run's status and shown again when the popup opens.
 */
#include "qel/gameplay/myth/view/MythSingleBattleMediator.h"

#include <algorithm>
#include <utility>

#include "common/Fields.h"
#include "common/Number.h"
#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/Layout.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/FillBar.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/gameplay/common/CombatChangeWidget.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/grid/BattleTeamWidget.h"
#include "qel/gameplay/common/grid/SweepResultWidget.h"
#include "qel/gameplay/grid/model/GridElement.h"
#include "qel/gameplay/myth/model/MythEnemyRow.h"
#include "qel/gameplay/myth/model/MythStageRow.h"
#include "qel/gameplay/myth/view/MythFaces.h"
#include "qel/utils/Audio.h"
#include "story/StoryAgent.h"
#include "story/StoryDirector.h"

namespace qel {
namespace {

// Pixels from the middle of the rope to the ribbon when one side has no strength at all.
constexpr float kRopeHalf = 180;
// Tags the ribbon's move towards the stronger side, so that the next one can stop it.
constexpr int kRibbonMoves = 7;

/// The average share of health of all units that are not defeated.
double livingShare(const Value& units) {
  // Health of 50/100, 0/100 and 30/40 gives (0.5 + 0.75) / 2 = 0.625: the defeated unit doesn't
  // lower the average. With no living unit, or no list at all, the result is 1, a full bar.
  double sum = 0;
  int count = 0;
  for (const Value& unit : units.items())
    if (unit["hp"].number() > 0) sum += unit["hp"].number() / std::max(unit["hpMax"].number(), 1.0), ++count;
  return count > 0 ? sum / count : 1;
}

}  // namespace

void MythSingleBattleMediator::enterWithData(const OpenMythFight& data) {
  _data = data;
  const GridElement* enemy = element();
  if (!enemy || !enemy->isEnemy()) return close();
  // The callback marks the team as unsaved. It also clears _isArranging, so that a later
  // EVT_MYTH_CHANGETEAM_SUCC doesn't replace the places on show with the saved ones.
  _team = &bindWidget<BattleTeamWidget>(view(), mythTeam(world(), [this] {
                                          _changed = true;
                                          _isArranging = false;
                                          refreshFighterInfo();
                                        }));
  const Value party = enemyData();
  _team->showEnemies(mythParty(world(), party));

  const MythStageRow& stage = world().config().row<MythStageRow>(party["stageId"].view());
  setText("main.enemy_node.name", text(stage.enemyName));
  setText("main.enemy_combat_bg.enemy_combat", GameStyle::amountText(party["combat"].integer()));
  const VictoryRewards rewards = _game.getVictoryRewards(party);
  child("main.wins.coin").setVisible(rewards.moths > 0);
  setText("main.wins.coin.num", std::to_string(rewards.moths));
  setText("main.wins.perk_num", std::to_string(rewards.dust));
  setText("main.wins.whole",
          text("Myth_WholeBonus", Value::map({{"num", world().config().constant("Myth_Perks")["whole"]}})));
  _mine = &child("main.tug.my_leader").make<Figure>(_game.getMythPlayer().getFighterBook().getMainHeroId(), 1.12f);
  _theirs = &child("main.tug.enemy_leader").make<Figure>(stage.pointHead, 1.12f);
  // Mirrored, so that the two leaders face opposite ways.
  _theirs->setScale(Vec2{-1, 1});
  for (Figure* figure : {_mine, _theirs}) {
    figure->setTouchable(false);
    figure->play("stand", true);
  }
  _mine->setRotation(7);
  _theirs->setRotation(4);

  const bool boss = enemy->getStateModel()["holo"].view() == "B", swept = enemy->record()["sweepDone"].boolean();
  if (boss) {
    view().child<Button>("edges.bottom.button_battle").setStyle(Button::Style::Main);
    view().child<Button>("edges.bottom.button_sweep").setStyle(Button::Style::Plain);
  }
  child("edges.warning").setVisible(boss && !swept);
  view().child<Button>("edges.bottom.button_sweep").setEnabled(!swept);
  onTap("edges.bottom.button_auto", [this] { _system.requestAutoTeamUp(); });
  onTap("edges.bottom.button_battle", &MythSingleBattleMediator::onClickBattle);
  onTap("edges.bottom.button_sweep", &MythSingleBattleMediator::onClickSweep);
  mapEvent(EVT_MYTH_AUTO_TEAM_UP, &MythSingleBattleMediator::refreshTeamView);

  mapEvent(EVT_MYTH_REFRESH_MAIN_VIEW, &MythSingleBattleMediator::onRunRefreshed);
  // The player may have opened this popup while the next floor was already coming.
  mapEvent(EVT_MYTH_GO_NEXT_FLOOR_START, [this](const None&) { close(); });

  onTap("teams.button_stage", &MythSingleBattleMediator::openTeamScreen);
  mapEvent(EVT_MYTH_CHANGETEAM_SUCC, [this](const Value&) {
    // Reloads only for a team arranged on the other screen; the places saved from this popup are
    // already on show.
    if (_isArranging) showTeam();
  });

  showTeam();
  // showTeam has to come first: the sweep's faces are looked up through places(), and showTeam
  // also sets the health bars, which a waiting sweep then overwrites with its own result.
  sweepWaits() ? showWaitingSweep() : _team->slideIn();
}

void MythSingleBattleMediator::onBack() {
  // A sweep that is shown has to be accepted or refused first.
  if (child("edges").visible()) close();
}

/// Called after a lost connection or play on another device. The enemies may be gone, or a sweep was answered there:
/// then the popup closes. If a sweep waits for its answer, it is shown here.
void MythSingleBattleMediator::onRunRefreshed() {
  // A result that is on show but no longer waits was answered elsewhere.
  if (!element() || !element()->isEnemy() || (_result && !sweepWaits())) return close();
  if (!_result) showWaitingSweep();
}

// Compares only the cell, not the index of the party chosen in it.
bool MythSingleBattleMediator::sweepWaits() const { return _game.getStatus()["pos"]["xy"].integer() == _data.pos; }

void MythSingleBattleMediator::showWaitingSweep() {
  if (!sweepWaits()) return;
  const Value& status = _game.getStatus();
  refreshTotalHp(healthOf(status["result"]["playerUnitStatus"]), healthOf(status["result"]["enemyUnitStatus"]), false);
  showSweep(status);
}

const GridElement* MythSingleBattleMediator::element() const {
  const GridCell* cell = _game.getFloor().getGrid(pos());
  return cell ? cell->getElement() : nullptr;
}

Value MythSingleBattleMediator::enemyData() const {
  if (!element()) return {};
  // A choice cell holds several parties, and the index picks one; any other enemy has a single
  // party in its record.
  if (const auto* choice = dynamic_cast<const GridEnemyChoice*>(element()))
    return choice->getEnemyDataByIndex(_data.index);
  return element()->record()["robotPlayer"];
}

// --- the team

MythSystem::Places MythSingleBattleMediator::places() const {
  // Only the first wave is used. Without a wave the team counts as empty.
  return _team->team().getWaveCount() > 0 ? _team->team().getWaves().front() : MythSystem::Places();
}

void MythSingleBattleMediator::showTeam() {
  Team team;
  // Takes the places from the run, not from the widget, so changes that haven't reached the run
  // are dropped here.
  team.setWaves({_game.getMythPlayer().getTeam().getPlaces()});
  _team->setTeam(team);
  _team->sortList();
  refreshFighterInfo();
}

void MythSingleBattleMediator::showControls(bool shown) {
  for (const char* part : {"edges", "teams.button_stage"}) child(part).setVisible(shown);
}

void MythSingleBattleMediator::refreshFighterInfo() {
  MythFighterBook& book = _game.getMythPlayer().getFighterBook();
  const double combat = book.getCombat(places());
  double hp = 0, all = 0;
  // Weighs the fighters by their maximum health, unlike livingShare: 50/100 and 300/300 give
  // 350/400 = 0.875. Defeated fighters count in the total, and ids without a fighter are skipped.
  for (const auto& [place, id] : places())
    if (const MythFighter* fighter = book.getFighterById(id)) {
      hp += fighter->getHp();
      all += fighter->getMaxHp();
    }
  const auto whole = static_cast<std::int64_t>(combat);
  // Above the rope, because in its usual place the change would hide both combat values.
  constexpr float kAboveMiddle = 80;
  // _combat is 0 until the first refresh, so opening the popup shows no change. Losses aren't
  // announced either.
  if (_combat > 0 && whole > _combat)
    placeAt(showCombatChange(*this, {.curCombat = _combat, .targetCombat = whole}).view(),
            {view().size().width / 2, view().size().height / 2 + kAboveMiddle});
  _combat = whole;
  setText("main.combat.my_combat", GameStyle::amountText(whole));
  constexpr int kAll = 6;
  setText("teams.button_stage", text("MYTH_Embattle_Title") + " " +
                                    text("MYTH_ENEMY_ONFIGHT", Value::map({{"cur", places().size()}, {"all", kAll}})));
  const Value party = enemyData();
  refreshTotalHp(all > 0 ? hp / all : 0, livingShare(party["enemyStatus"]), false);

  // The ribbon moves towards the stronger side.
  const double theirs = party["combat"].number();
  // The result runs from -1, all strength on the player's side, to 1. With 300 against 100 it is
  // (100 - 300) / 400 = -0.5, which puts the ribbon at 336 - 90 = 246, left of the middle. If
  // neither side has strength it stays in the middle.
  const double pull = combat + theirs > 0 ? (theirs - combat) / (combat + theirs) : 0;
  Node& ribbon = child("main.tug.tugRibbon");
  // An earlier move that is still running would compete with the new one for the ribbon's
  // position.
  ribbon.stopActionsByTag(kRibbonMoves);
  constexpr float kMiddle = 336, kHigh = 90;
  ribbon.run(moveTo(0.45f, {kMiddle + kRopeHalf * static_cast<float>(pull), kHigh})
                 .eased(Ease::outBack)
                 .tagWith(kRibbonMoves));
}

void MythSingleBattleMediator::refreshTotalHp(double mine, double theirs, bool animated) {
  const std::pair<const char*, double> bars[] = {{"main.xuetiao.my_hp", mine}, {"main.xuetiao.enemy_hp", theirs}};
  for (const auto& [path, rate] : bars) {
    Bar& bar = view().child<Bar>(path);
    // Rounding down the missing part rounds the health up: a share of 0.001 gives 100 - 99 = 1, so
    // a side that is barely alive doesn't show an empty bar.
    const auto target = static_cast<float>(100 - floorFixed(100 - 100 * rate));
    // Only a loss is animated; an equal or higher value is set at once.
    if (!animated || target >= bar.percent()) {
      bar.setPercent(target);
      continue;
    }
    bar.run(fillBar(0.6f, bar.percent(), target));
  }
}

void MythSingleBattleMediator::refreshTeamView(const Value& proposal) {
  // kMythEmbattleView has asked for this proposal, and shows it.
  if (client().scene().getTopViewName() == kMythEmbattleView.name) return;
  Team team;
  team.sync(proposal["team"]);
  // An identical proposal leaves the team alone, so nothing is marked as unsaved.
  if (team.getWaves() == _team->team().getWaves()) return showTip(text("MYTH_BestAlready"));
  _team->setTeam(team);
  _team->sortList();
  _changed = true;
  refreshFighterInfo();
}

/// Defeated fighters lose their places, except for the chief.
void MythSingleBattleMediator::saveMythTeam() {
  if (!_changed) return;
  // Cleared at once, so the call from willBeClosed doesn't send the same team again.
  _changed = false;
  MythSystem::Places team = places();
  // Filters a copy; the widget still shows everyone. An id without a fighter is dropped as well.
  std::erase_if(team, [this](const auto& place) {
    const MythFighter* fighter = _game.getMythPlayer().getFighterBook().getFighterById(place.second);
    return !fighter || (fighter->getHp() <= 0 && !fighter->getIsChief());
  });
  _system.saveTeam(team);
}

/// Opens the screen to arrange the team, with the enemies opposite. The battle may begin there, too.
void MythSingleBattleMediator::openTeamScreen() {
  // Unsaved changes are sent before the other screen opens, because showTeam takes the team from
  // the run again on return.
  saveMythTeam();
  _isArranging = true;
  const Value party = enemyData();
  const VictoryRewards rewards = _game.getVictoryRewards(party);
  // The callback captures the system, the cell and the index instead of this popup, so it doesn't
  // depend on the popup still being there when the battle begins.
  push(kMythEmbattleView,
       {.enemyData = party,
        .robotInfo = Value::map(
            {{"combat", party["combat"]}, {"score", rewards.score}, {"perks", rewards.dust}, {"coin", rewards.moths}}),
        .battleCallback = [&system = _system, pos = pos(), index = _data.index](const MythSystem::Places& team) {
          system.fight(pos, index, team);
        }});
}

void MythSingleBattleMediator::onClickBattle() {
  constexpr std::size_t kWholeTeam = 6;
  // During a guide the tap does nothing while fewer than six are placed and getIsHaveUnTeamHero
  // reports true.
  if (get<StoryDirector>().getGuideAgent().isGuiding() && places().size() < kWholeTeam &&
      _game.getIsHaveUnTeamHero(places()))
    return;
  // The team is empty, or everybody in it is defeated.
  if (_combat == 0) return showTip(text("Team_TEXT_5"));
  get<Audio>().play("Se_Click_Battle");
  // The team is sent here as it stands, without the filter of saveMythTeam. Clearing the flag
  // keeps closing from sending a filtered one afterwards.
  _changed = false;
  _system.saveTeam(places());
  _system.fight(pos(), _data.index, places());
}

// --- the sweep

void MythSingleBattleMediator::onClickSweep() {
  // The team is empty, or everybody in it is defeated.
  if (_combat == 0) return showTip(text("Team_TEXT_5"));
  saveMythTeam();
  showControls(false);
  // Both conditions of tryToShowSweep are reset, or a second attempt would show the answer to the
  // first.
  _sweep = {};
  _clashed = false;
  _system.actions().add(ActionType::kSweepType, pos(),
                        Value::map({{"index", _data.index}, {"team", MythSystem::writeTeam(places())}}));
  // The answer may come during the animation; tryToShowSweep then returns, and runClash calls it
  // again at the end.
  _system.actions().syncActions(bind([this](const Value& data) {
                                  _sweep = data["res"];
                                  tryToShowSweep();
                                }),
                                Service::Waiting::Shown);
  runClash();
}

void MythSingleBattleMediator::runClash() {
  get<Audio>().play("Se_Alert_Fengshen_Hit");
  constexpr float kPull = 0.28f;
  // Each pull goes 14 to the left and back, so rope and ribbon end where they began. Two rounds of
  // two moves last 4 * 0.28 = 1.12 seconds, the delay used below.
  const Action pulls = repeat(sequence({moveBy(kPull, {-14, 0}), moveBy(kPull, {14, 0})}), 2);
  child("main.tug.tugRope").run(pulls);
  for (Figure* figure : {_mine, _theirs}) figure->play("skill1");
  child("main.tug.tugRibbon").run(pulls);
  after(4 * kPull, [this] {
    child("main").run(rock());
    _clashed = true;
    tryToShowSweep();
    // Returns at once if the answer is already there.
    waitForSweep();
  });
}

/// When no answer comes any more, the player may try again.
void MythSingleBattleMediator::waitForSweep() {
  if (!_sweep.isNull()) return;
  // Looks again every second while actions are still under way. Once they have ended without an
  // answer, the controls come back.
  if (!_system.actions().busy()) return showStartAgain();
  after(1, [this] { waitForSweep(); });
}

void MythSingleBattleMediator::showStartAgain() {
  showControls(true);
  for (Figure* figure : {_mine, _theirs}) figure->play("stand", true);
  // A shown result has moved one leader by 150, so both are put back. refreshFighterInfo then does
  // the same for the ribbon and returns the bars to the current health.
  child("main.tug.my_leader").setPosition(112, 34);
  child("main.tug.enemy_leader").setPosition(560, 34);
  refreshFighterInfo();
}

/// Shows a sweep's result once its animation has ended and the server has answered, in any order.
void MythSingleBattleMediator::tryToShowSweep() {
  if (!_clashed || _sweep.isNull()) return;
  const Value& result = _sweep["result"];
  const bool win = result["win"].boolean();
  refreshTotalHp(healthOf(result["playerUnitStatus"]), healthOf(result["enemyUnitStatus"]), true);
  Figure &winner = win ? *_mine : *_theirs, &loser = win ? *_theirs : *_mine;
  winner.play("win");
  loser.play("down");
  // The loser is pulled over the middle.
  loser.parent()->run(moveBy(0.3f, {win ? -150.0f : 150.0f, 0}));
  // Relative to where the comparison of strength left the ribbon: a win pulls it 180 further to
  // the left.
  child("main.tug.tugRibbon").run(moveBy(0.3f, {win ? -kRopeHalf : kRopeHalf, 0}));
  // Gives the bars, the figures and the pull time to play before the result covers them.
  after(1.2f, [this] { showSweep(_sweep); });
}

void MythSingleBattleMediator::showSweep(const Value& res) {
  showControls(false);
  const Value result = res["result"];
  const auto faces = [this](const Value& units, bool ours) {
    std::map<int, BattleFace> shown;
    for (const Value& unit : units.items()) {
      BattleFace face{unit["heroId"].text()};
      // The answer names heroes, while places() holds fighter ids, so the placed fighter is found
      // through inheritFlags. Without a match the face made from the hero id stays.
      if (ours)
        for (const auto& [place, id] : places())
          if (world().config().row<MythEnemyRow>(id).inheritFlags == unit["heroId"].view())
            face = mythFace(world(), id);
      // Set after the lookup, so the face shows the health after the sweep: 30 of 120 gives 0.25.
      // A dead unit shows 0 whatever its hp says.
      face.hp = unit["dead"].boolean() ? 0 : unit["hp"].number() / std::max(unit["hpMax"].number(), 1.0);
      shown[unit["pos"].asInt()] = std::move(face);
    }
    return shown;
  };
  SweepResultWidget& shown = addWidget<SweepResultWidget>(view(), {.win = result["win"].boolean(),
                                                                   .heroes = faces(result["playerUnitStatus"], true),
                                                                   .enemies = faces(result["enemyUnitStatus"], false),
                                                                   .rewards = readFields<Rewards>(res["reward"]),
                                                                   .sure = [this] { confirm(true); },
                                                                   .refight = [this] { confirm(false); },
                                                                   .tip = text("Myth_SweepLost")});
  // Marks that a result is on show; onRunRefreshed relies on it to decide between closing and
  // showing a waiting sweep.
  _result = &shown.view();
}

/// Accepts or refuses a sweep's result. After a refusal the player can't sweep this party again.
void MythSingleBattleMediator::confirm(bool accept) {
  _system.actions().add(ActionType::kSweepConfirmType, pos(), Value::map({{"accept", accept ? 1 : 0}}));
  _system.actions().syncActions(bind([this, accept](const Value&) {
                                  // Nothing changes on screen until the server has taken the
                                  // answer.
                                  if (accept) return close();
                                  // Clears the pointer before the node goes, so that
                                  // onRunRefreshed no longer takes a result to be on show.
                                  std::exchange(_result, nullptr)->remove();
                                  child("edges.warning").setVisible(false);
                                  view().child<Button>("edges.bottom.button_sweep").setEnabled(false);
                                  showStartAgain();
                                }),
                                Service::Waiting::Shown);
}

}  // namespace qel
