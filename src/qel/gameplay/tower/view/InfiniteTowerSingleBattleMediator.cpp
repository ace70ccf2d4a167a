#include "qel/gameplay/tower/view/InfiniteTowerSingleBattleMediator.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "common/Fields.h"
#include "common/Number.h"
#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/Pictures.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/FillBar.h"
#include "engine/widgets/Sprite.h"
#include "qel/base/ResetSystem.h"
#include "qel/gameplay/common/CombatChangeWidget.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/grid/BattleTeamWidget.h"
#include "qel/gameplay/common/grid/SweepResultWidget.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/grid/model/GridElement.h"
#include "qel/gameplay/sect/api.h"
#include "qel/gameplay/tower/view/TowerTeam.h"
#include "qel/utils/Audio.h"

namespace qel {
namespace {

constexpr const char* kHatsHere[] = {"hatMiddle", "hatSmall", "hatTall"};
// The hats above a team's head show its strength: the enemies always have two, the player's team up to six.
constexpr int kTheirHats = 2, kMostHats = 6;
// Places of a wave.
constexpr int kPlaces = 6;
constexpr Vec2 kMyHead{462, 352}, kTheirHead{676, 362};

}  // namespace

void InfiniteTowerSingleBattleMediator::enterWithData(const TowerFight& data) {
  _data = data;
  _stage = data.stage.empty() ? &_system.getStage(GridPos::of(data.pos), data.index).record()
                              : &world().config().getRecordById("InfinitiTowerStage", data.stage);
  if (!stage().isMap()) return close();

  _team = &bindWidget<BattleTeamWidget>(view(), towerTeam(world(), [this] {
                                          _changed = true;
                                          refreshFighterInfo();
                                        }));
  _team->setTeam(_tower.getTeam());
  _team->sortList();
  mapEvent(EVT_INFINITETOWER_CHANGETEAM_SUCC, &InfiniteTowerSingleBattleMediator::onTeamChanged);
  mapEvent(EVT_INFINITETOWER_SYNC_ACTIONS_SUCC, [this](const Value& answer) {
    // The floor was loaded anew: the sweep was confirmed on another device, or the main screen shows it again.
    if (_isResultShown && answer["d"].has("floor")) close();
  });
  mapEvent(EVT_RESET_DONE, [this](const auto&) {
    // The enemies here are gone with yesterday's floor.
    if (!_tower.hasBegunToday()) close();
  });
  showWhileHeld("main.buff", "note");
  // The note shows only while the button is held. A short tap shows the same text as a tip.
  onTap("main.buff", [this] { showTip(describeBuff(world(), _team->team())); });
  onTap("edges.bottom.button_auto", [this] { _system.requestAutoTeamUp(); });
  onTap("edges.bottom.button_battle", &InfiniteTowerSingleBattleMediator::onClickBattle);
  onTap("edges.bottom.button_sweep", &InfiniteTowerSingleBattleMediator::onClickSweep);
  onTap("main.below_team.button_wave", [this] {
    _team->showWave(_team->wave() % towerLayout(world(), _tower.getFloor()).waves() + 1);
    showEnemies();
    refreshFighterInfo();
  });
  child("main.below_team.button_wave").setVisible(towerLayout(world(), _tower.getFloor()).waves() > 1);

  showParty();
  showEnemies();
  refreshFighterInfo();
  const Value& status = _system.getSweepStatus();
  if (!status.isMap() || status["pos"]["xy"].integer() != data.pos) return _team->slideIn();
  showHealth(status["result"], 0);
  showSweep(status);
}

/// Shows the leaders of both sides, the reward, and the floor's sect.
void InfiniteTowerSingleBattleMediator::showParty() {
  const TowerFloor floor = _tower.getFloor();
  // Where the player can choose a difficulty, all parties have the same leader. His name is in the row of the hardest
  // one.
  const Value& leader = element() ? _system.getStage(GridPos::of(_data.pos), kHardest).record() : stage();
  setText("main.enemy_node.name", text(leader["EnemyName"].view()));
  _mine = &child("main.my_leader").make<Figure>(towerLeader(world()), 1.02f);
  _theirs = &child("main.enemy_leader").make<Figure>(leader["PointHead"].view(), 1.02f);
  _theirs->setScale(Vec2{-1, 1});
  for (Figure* figure : {_mine, _theirs}) figure->play("stand", true);
  if (element() && element()->getIsBoss()) {
    view().child<Button>("edges.bottom.button_battle").setStyle(Button::Style::Main);
    view().child<Button>("edges.bottom.button_sweep").setStyle(Button::Style::Plain);
  }

  const Rewards pay = RewardSystem(world()).getContent(stage()["Reward"].view());
  child("main.wins").setVisible(!pay.empty());
  if (!pay.empty()) setText("main.wins.num", GameStyle::amountText(pay.front().amount));
  const Value& restrain = floor.point["Restrain"];
  child("main.buff").setVisible(restrain.isList());
  if (restrain.isList())
    view().child<Sprite>("main.buff.sect").setPicture(Pictures::icon(sectIcon(restrain.at(0).view()), 34));
}

const GridElement* InfiniteTowerSingleBattleMediator::element() const {
  const GridCell* cell = _system.getFloor().getGrid(GridPos::of(_data.pos));
  return cell ? cell->getElement() : nullptr;
}

/// The enemies by place. The places of a second wave follow those of the first, as in the results of fights.
std::map<int, BattleFace> InfiniteTowerSingleBattleMediator::enemies() const {
  std::map<int, BattleFace> faces;
  int before = 0;
  for (const Value& army : stage()["StageArmy"].items()) {
    for (const Value& enemy : world().config().row<"MythArmy">(army.view())["enemies"].items()) {
      const auto row = world().config().row<"InfiniteTowerEnemy">(enemy["id"].view());
      for (const Value& place : enemy["pos"].items())
        faces[before + place.asInt()] = {row["BattleModel"].text(), row["Quality"].asInt()};
    }
    before += kPlaces;
  }
  return faces;
}

/// Shows the enemies whom the shown wave of the team meets. Some parties have only one wave.
void InfiniteTowerSingleBattleMediator::showEnemies() {
  const int army = std::min(_team->wave(), static_cast<int>(stage()["StageArmy"].size()));
  std::map<int, BattleFace> shown;
  for (const auto& [place, face] : enemies())
    if (const int here = place - (army - 1) * kPlaces; here >= 1 && here <= kPlaces) shown[here] = face;
  _team->showEnemies(shown);
}

/// Updates what depends on the team: its combat value, the stacks of hats, and the bonus of the floor's sect.
void InfiniteTowerSingleBattleMediator::refreshFighterInfo() {
  const auto combat = static_cast<std::int64_t>(_tower.getCombat(_team->team()));
  if (_combat > 0 && combat > _combat) showCombatChange(*this, {.curCombat = _combat, .targetCombat = combat});
  _combat = combat;
  setText("main.combat.my_combat", GameStyle::amountText(combat));
  setText(
      "main.below_team.hero_num",
      text("MYTH_ENEMY_ONFIGHT", Value::map({{"cur", _team->team().getOccupiedMemberCount(_team->wave())},
                                             {"all", towerLayout(world(), _tower.getFloor()).room(_team->wave())}})));
  setText("note.text", describeBuff(world(), _team->team()));
  setText("main.buff.num", "+" + numberText(_tower.getTeamBuffNum(_team->team()) * 100) + "%");
  const bool picked = !element() || element()->getType() == ElementType::kElementEnemySel;
  const double needed = _tower.getNeededCombat(_team->team(), picked ? _data.index : difficultyOf(*element()));
  setText("main.enemy_combat_bg.enemy_combat", GameStyle::amountText(static_cast<std::int64_t>(needed)));
  // Teams with a smaller share of the needed combat value lose four fights in five, and then all their heroes are
  // beaten.
  constexpr double kHopeless = 0.7;
  const bool hopeless = static_cast<double>(combat) < kHopeless * needed;
  child("edges.hopeless").setVisible(hopeless);
  child("edges.warning").setVisible(!hopeless && element() && element()->getIsBoss());
  const double ahead = (static_cast<double>(combat) - needed) / needed;
  // Rounded towards 0, because only whole tenths count.
  const int tenths = static_cast<int>(std::copysign(floorFixed(std::abs(ahead) * 10), ahead));
  showHats("main.my_hats", kMyHead, std::clamp(kTheirHats + tenths, 0, kMostHats), -4);
  showHats("main.enemy_hats", kTheirHead, kTheirHats, 4);
}

/// Shows the strength of a side as a stack of hats. The enemies have two. The player has one more or less for each
/// tenth by which his combat value differs from what he needs. New hats drop onto the stack, the others fly off.
void InfiniteTowerSingleBattleMediator::showHats(const char* panel, Vec2 head, int count, float lean) {
  Node& stack = child(panel);
  const auto there = static_cast<int>(stack.children().size());
  for (int i = there; i > count; --i) {
    Node& hat = *stack.children()[static_cast<std::size_t>(i) - 1];
    hat.moveTo(view(), 5);
    hat.run(sequence({together({jumpBy(0.5f, {lean * -40, -60}, 120, 1), rotateBy(0.5f, lean * -60), fadeOut(0.5f)}),
                      removeSelf()}));
  }
  for (int i = there; i < count; ++i) {
    const float size = 84 - 6 * static_cast<float>(i);
    Node& hat = stack.make<Sprite>(Pictures::icon(kHatsHere[i % 3], size));
    const Vec2 at = head + Vec2{i % 2 ? 2.5f : -2.0f, 18 + 25 * static_cast<float>(i)};
    hat.setRotation(i % 2 ? lean : -lean);
    hat.setPosition(at + Vec2{0, 90}).setOpacity(0);
    hat.run(sequence({delay(0.06f * static_cast<float>(i - there)),
                      together({moveTo(0.22f, at).eased(Ease::outBounce), fadeIn(0.08f)})}));
  }
}

// --- the team

void InfiniteTowerSingleBattleMediator::onTeamChanged() {
  _changed = false;
  _team->setTeam(_tower.getTeam());
  refreshFighterInfo();
}

void InfiniteTowerSingleBattleMediator::saveTeam(std::function<void()> then) {
  if (_changed && _tower.allows(_team->team())) return _system.requestTeamUp(_team->team(), true, std::move(then));
  if (then) then();
}

void InfiniteTowerSingleBattleMediator::onClickBattle() {
  if (_team->team().getOccupiedMemberCount(1) == 0) return showTip(text("Team_TEXT_5"));
  get<Audio>().play("Se_Click_Battle");
  _system.fight(GridPos::of(_data.pos), _data.index, _team->team(), bind([this] { _begun = true; }));
  waitForBattle();
}

/// Hides the buttons until the battle begins, because other requests would disturb it. After a refusal they come back.
void InfiniteTowerSingleBattleMediator::waitForBattle() {
  child("edges").setVisible(!_begun && !_system.actions().busy());
  if (!child("edges").visible()) after(0.2f, [this] { waitForBattle(); });
}

// --- the sweep

void InfiniteTowerSingleBattleMediator::onClickSweep() {
  if (_team->team().getOccupiedMemberCount(1) == 0) return showTip(text("Team_TEXT_5"));
  child("edges").setVisible(false);
  _sweep = {};
  _clashed = false;
  _system.actions().add(ActionType::kSweepType, GridPos::of(_data.pos),
                        Value::map({{"index", _data.index}, {"team", _team->team().toValue()}}));
  _system.actions().syncActions(bind([this](const Value& data) {
                                  _sweep = data["res"];
                                  tryToShowSweep();
                                }),
                                Service::Waiting::Shown);
  runClash();
}

void InfiniteTowerSingleBattleMediator::runClash() {
  get<Audio>().play("Se_Alert_Fengshen_Hit");
  constexpr float kRun = 0.35f;
  for (Figure* figure : {_mine, _theirs}) figure->play("run", true);
  _mine->run(moveBy(kRun, {62, 0}));
  _theirs->run(sequence({moveBy(kRun, {-62, 0}), call(bind([this] {
                           child("main").run(rock());
                           _clashed = true;
                           tryToShowSweep();
                           waitForSweep();
                         }))}));
}

/// If no answer comes any more, the buttons come back, so that the player can try again.
void InfiniteTowerSingleBattleMediator::waitForSweep() {
  if (!_sweep.isNull()) return;
  if (_system.actions().busy()) return after(1, [this] { waitForSweep(); });
  for (Figure* figure : {_mine, _theirs}) {
    figure->setPosition(0, 0);
    figure->play("stand", true);
  }
  child("edges").setVisible(true);
}

/// Shows the result when both leaders have clashed and the server has answered.
void InfiniteTowerSingleBattleMediator::tryToShowSweep() {
  if (!_clashed || _sweep.isNull()) return;
  const bool win = _sweep["result"]["win"].boolean();
  showHealth(_sweep["result"], 0.6f);
  (win ? _mine : _theirs)->play("win");
  (win ? _theirs : _mine)->play("down");
  showHats(win ? "main.enemy_hats" : "main.my_hats", win ? kTheirHead : kMyHead, 0, win ? 4 : -4);
  after(1.1f, [this] { showSweep(_sweep); });
}

/// Shows how much health both sides have left.
void InfiniteTowerSingleBattleMediator::showHealth(const Value& result, float seconds) {
  const std::pair<const char*, const char*> bars[] = {{"main.xuetiao.my_hp", "playerUnitStatus"},
                                                      {"main.xuetiao.enemy_hp", "enemyUnitStatus"}};
  for (const auto& [path, units] : bars) {
    Bar& bar = view().child<Bar>(path);
    bar.run(fillBar(seconds, bar.percent(), static_cast<float>(100 * healthOf(result[units]))));
  }
}

void InfiniteTowerSingleBattleMediator::showSweep(const Value& res) {
  _isResultShown = true;
  child("edges").setVisible(false);
  const Value& result = res["result"];
  const bool win = result["win"].boolean();
  std::map<int, BattleFace> ours, theirs = enemies();
  for (const Value& unit : result["playerUnitStatus"].items()) {
    BattleFace& face = ours[unit["pos"].asInt()] = towerFace(world(), unit["heroId"].text());
    face.hp = unit["dead"].boolean() ? 0 : 1;
  }
  for (const Value& unit : result["enemyUnitStatus"].items())
    theirs[unit["pos"].asInt()].hp = unit["dead"].boolean() ? 0 : 1;
  // Heroes who have lost the sweep don't count as beaten until the player has confirmed it.
  const bool others = world().get<HeroList>().getHeroCount() - _tower.getBeatenCount() > std::ssize(ours);
  std::function<void()> again;
  if (others) again = [this] { confirm(true); };
  addWidget<SweepResultWidget>(view(), {.win = win,
                                        .heroes = std::move(ours),
                                        .enemies = std::move(theirs),
                                        .rewards = readFields<Rewards>(res["reward"]),
                                        .sure = [this] { confirm(false); },
                                        .refight = std::move(again),
                                        .refightText = text("Tower_SendOthers"),
                                        .tip = text(others ? "Tower_Lost" : "Tower_AllFolded"),
                                        .showHp = false});
}

/// Confirms the result of the sweep, which the player can't refuse. With `again`, the popup opens once more, to fight
/// with other heroes.
void InfiniteTowerSingleBattleMediator::confirm(bool again) {
  _system.actions().add(ActionType::kSweepConfirmType, GridPos::of(_data.pos), Value::map({{"accept", 1}}));
  _system.actions().syncActions(bind([this, again](const Value&) {
                                  _changed = false;
                                  close();
                                  if (again && !_tower.isOver()) _system.popup(kInfiniteTowerSingleBattleView, _data);
                                }),
                                Service::Waiting::Shown);
}

}  // namespace qel
