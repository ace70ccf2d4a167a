#include "qel/gameplay/tower/view/InfiniteTowerMediator.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/Pictures.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "qel/base/Events.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/base/ResetSystem.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/common/grid/GoodsFlight.h"
#include "qel/gameplay/common/grid/GridLayer.h"
#include "qel/gameplay/common/grid/HeadSlots.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/sect/api.h"
#include "qel/gameplay/stage/api.h"
#include "qel/gameplay/tower/view/TowerTeam.h"
#include "qel/gameplay/tower/view/TowerViews.h"
#include "qel/utils/Audio.h"
#include "story/widgets/WeakGuideWidget.h"

namespace qel {
namespace {

constexpr const char* kHats[] = {"hatSmall", "hatMiddle", "hatTall"};

const Color kFloorColors[] = {Color::hex(0xFFFFFF), Color::hex(0xFFEFD2), Color::hex(0xDCEEFF), Color::hex(0xE6FADD),
                              Color::hex(0xFFE0DA)};

const GridLook kLook{
    .art = "hatCell", .size = 122, .mark = "", .holes = false, .combat = false, .first = {-9.6f, -171}};

}  // namespace

void InfiniteTowerMediator::enterWithData() {
  _top = &showTopInfo(*this, text("Infinite_Tower_UI_2"), {CurrencyIdKind::kDiamond, CurrencyIdKind::kGold});
  onTap("team.buttons.btn_team", [this] {
    get<Audio>().play("Se_Click_Open_1");
    push(kInfiniteTowerEmbattleView, {_wave});
  });
  onTap("team.buttons.btn_wave", [this] {
    _wave = 3 - _wave;
    showTeam();
  });
  onTap("team.buttons.btn_rule", &InfiniteTowerMediator::onClickRule);
  showWhileHeld("team.buttons.btn_buff", "note");
  // The note shows only while the button is held. A short tap shows the same text as a tip.
  onTap("team.buttons.btn_buff", [this] { showTip(describeBuff(world(), _tower.getTeam())); });
  onTap("choice.btn_fight", &InfiniteTowerMediator::onClickFight);
  _heads = &bindWidget<HeadSlots>(
      view(), {[this](int slot) -> Node& { return child("team.slots.slot" + std::to_string(slot)); },
               [this](int from, int to) { swapSlots(from, to); }});
  _layer = &bindWidget<GridLayer>("tower.grid", {.floor = &_system.getFloor(),
                                                 .look = kLook,
                                                 .hero = towerLeader(world()),
                                                 .keys = [this] { return _tower.getKeys(); },
                                                 .touched = [this](GridPos pos) { onTouchCell(pos); },
                                                 .passed = [this](GridPos pos) { act(ActionType::kPickType, pos); }});
  _system.effects().on(MythEffectType::kBubble, bind([this](const Value& effect, const EffectPlayback::Next& next) {
                         const GridPos pos = GridPos::of(effect["pos"].asInt());
                         // The bubble may end when the screen is already gone, so this function must not use `this`.
                         _layer->showGridsBubbleTip(effect, [&actions = _system.actions(), pos, next] {
                           // After two taps on an element its bubble shows twice, and the element may be gone the
                           // second time.
                           if (const GridCell* cell = actions.getFloor().getGrid(pos); cell && cell->getElement()) {
                             actions.add(ActionType::kClearElmType, pos);
                             actions.syncActions();
                           }
                           next();
                         });
                       }));
  mapEvent(EVT_INFINITETOWER_SYNC_ACTIONS_SUCC, &InfiniteTowerMediator::onSynced);
  mapEvent(EVT_INFINITETOWER_CHANGETEAM_SUCC, &InfiniteTowerMediator::showTeam);
  // An effect that was on the screen when the player left it will never call `next`.
  _system.effects().checkDisplayList();
  _system.markVisit();
  showFloor();
  mapEvent(EVT_RESET_DONE, &InfiniteTowerMediator::beginDay);
  // After a fight the screen opens without asking the server, so a new day may still have to begin.
  beginDay();
}

/// Loads the floor of a new day, if one has begun.
void InfiniteTowerMediator::beginDay() {
  if (!_tower.hasBegunToday()) _system.requestEnter({});
}

void InfiniteTowerMediator::didFinishLaunching() {
  showPendingSweep();
  showHowToBegin();
}

/// Shows players on their first visit how to begin.
void InfiniteTowerMediator::showHowToBegin() {
  const auto& cells = _system.getFloor().getGrids();
  const auto first =
      std::ranges::find_if(cells, [this](const auto& cell) { return _system.getFloor().canOpen(cell->getLogicPos()); });
  if (first == cells.end()) return;
  // The text stands below the tower, where it covers no cell.
  constexpr float kFoot = 44;
  WeakGuideWidget::showOnce(client(), "towerHowToBegin", view(), _layer->cell((*first)->getLogicPos()).view(),
                            {.text = text("Tower_First"), .textFoot = kFoot});
}

void InfiniteTowerMediator::onSynced(const Value& data) {
  onPicked(data["res"]["picked"]);
  if (data["d"].has("floor")) {
    if (_floor != _tower.getFloorLevel()) dropNextFloor();
    _layer->showNewFloor();
    showFloor();
    if (client().scene().getTopViewName() == kInfiniteTowerView.name) showPendingSweep();
  } else {
    _layer->refreshCells(data["d"]["cells"]);
    showTeam();
  }
}

/// Lets the next floor fall onto the last one. Floors are drawn as hatboxes.
void InfiniteTowerMediator::dropNextFloor() {
  // The sound is made for a fall of this length.
  constexpr float kHigh = 520, kFall = 0.7f;
  Node& tower = child("tower");
  tower.run(sequence({moveBy(0, {0, kHigh}), moveBy(kFall, {0, -kHigh}).eased(Ease::outBounce)}));
  get<Audio>().play("Se_hatbox");
}

void InfiniteTowerMediator::showFloor() {
  const TowerFloor floor = _tower.getFloor();
  if (_floor != floor.level) _wave = 1;
  // The text is added to the effects, so that it comes after the reward of the last floor.
  const auto say = [this](const std::string& words) {
    _system.effects().add(Value::list({Value::map({{"type", MythEffectType::kTip}, {"text", words}})}));
  };
  if (_floor > 0 && _tower.getBest() > _best) say(text("Tower_NewBest", Value::map({{"floor", floor.level}})));
  if (_floor != floor.level && towerLayout(world(), floor).waves() > 1) say(text("Tower_TwoTeams"));
  _floor = floor.level;
  _best = _tower.getBest();
  _top->updateTitle(text("Infinite_Tower_UI_2") + " \u00B7 " +
                    text("Tower_Floor", Value::map({{"floor", floor.level}})));
  setText("team.best", text("Tower_Best", Value::map({{"floor", _best}})));
  setText("team.paid", text("Tower_Paid", Value::map({{"num", _tower.getPaidLeft()}})));
  child("team.buttons.btn_wave").setVisible(towerLayout(world(), floor).waves() > 1);
  const Value& restrain = floor.point["Restrain"];
  child("team.buttons.btn_buff").setVisible(restrain.isList());
  if (restrain.isList()) {
    view().child<Sprite>("team.buttons.btn_buff.sect").setPicture(Pictures::icon(sectIcon(restrain.at(0).view()), 32));
  }
  // Each floor has a colour of its own. That of the last floor shows below it.
  child("tower.lid").setColor(kFloorColors[static_cast<std::size_t>(floor.level + 4) % std::size(kFloorColors)]);
  child("tower.below").setColor(kFloorColors[static_cast<std::size_t>(floor.level + 3) % std::size(kFloorColors)]);
  child("tower.boss").setVisible(floor.isBoss());
  child("choice").setVisible(false);
  showTeam();
}

void InfiniteTowerMediator::showTeam() {
  for (int slot = 1; slot <= HeadSlots::kSlots; ++slot) {
    Node& node = child("team.slots.slot" + std::to_string(slot));
    node.removeChildren();
    const std::string& hero = _tower.getTeam().getMemberHeroId(slot, _wave);
    Node& head = hero.empty() ? node.make<Node>() : node.add(makePortrait(hero, 50));
    head.setSize(node.size()).setPosition(node.size().width / 2, node.size().height / 2);
    if (const std::string sign = hero.empty() ? "" : towerFace(world(), hero).sign; !sign.empty()) {
      constexpr float kSign = 20;
      head.make<Sprite>(Pictures::icon(sign, kSign)).setPosition(node.size().width - 6, 8);
    }
    _heads->add(slot, head);
  }
  const BattleMatrixRow& layout = towerLayout(world(), _tower.getFloor());
  const std::string team =
      layout.waves() > 1 ? text("Infinite_Tower_UI_5", Value::map({{"index", _wave}})) : text("Tower_OnStage");
  setText("team.wave",
          team + " " +
              text("MYTH_ENEMY_ONFIGHT",
                   Value::map({{"cur", _tower.getTeam().getOccupiedMemberCount(_wave)}, {"all", layout.room(_wave)}})));
  const double mine = _tower.getCombat(_tower.getTeam());
  const double suits = _tower.getNeededCombat(_tower.getTeam());
  setText("team.combat.mine", GameStyle::amountText(static_cast<std::int64_t>(mine)));
  GameStyle::setTrendText(label("team.combat.mine"), mine >= suits);
  setText("team.combat.suits", "/ " + GameStyle::amountText(static_cast<std::int64_t>(suits)));
  const int all = world().get<HeroList>().getHeroCount();
  setText("team.standing", text("Tower_Standing", Value::map({{"cur", all - _tower.getBeatenCount()}, {"all", all}})));
  child("over").setVisible(_tower.isOver());
  child("key").setVisible(_tower.getKeys() > 0);
  setText("note.text", describeBuff(world(), _tower.getTeam()));
  if (child("choice").visible()) showHats();
}

// --- the floor

void InfiniteTowerMediator::onTouchCell(GridPos pos) {
  child("choice").setVisible(false);
  const char* action = _system.getFloor().actionAt(pos);
  if (!action) return _layer->cell(pos).shake();
  const std::string_view wanted = action;
  // When all heroes are beaten, the player can still take what lies open, because it may heal one of them.
  if (_tower.isOver() && wanted != ActionType::kPickType) return showTip(text("Tower_AllFolded"));
  if (wanted.empty()) return _layer->walkTo(pos);
  const GridElement* element = _system.getFloor().getGrid(pos)->getElement();
  if (wanted == ActionType::kFloorUpType && _tower.getKeys() < element->record()["needKeys"].integer())
    return showTip(text("Tower_NoKey"));
  const bool errand = wanted == ActionType::kOpenType || wanted == ActionType::kPickType;
  _layer->walkTo(pos,
                 bind([this, wanted, pos, choice = element && element->getType() == ElementType::kElementEnemySel] {
                   const char* now = _system.getFloor().actionAt(pos);
                   // Nothing is left to do if an earlier tap has done the same.
                   if (!now || now != wanted) return;
                   choice ? offerDifficulties(pos) : act(now, pos);
                 }),
                 errand);
}

void InfiniteTowerMediator::act(const char* action, GridPos pos) {
  _system.actions().add(action, pos);
  _system.actions().syncActions();
}

/// Lets goods that the player has picked up fly to the node that shows how many of them he has.
void InfiniteTowerMediator::onPicked(const Value& picked) {
  for (const Value& one : picked.items()) {
    const auto goods = readFields<Reward>(one["rewards"].at(0));
    const GridPos pos = GridPos::of(one["pos"].asInt());
    Node* bar = _top->getBarNode(goods.code);
    const bool key = goods.type == RewardType::kMythGrow;
    flyToCounter(view(), view().fromWorld(_layer->worldPosition(pos)), key ? "mothKey" : goods.code,
                 key ? &child("key") : bar, bar != nullptr);
  }
}

// --- difficulties to choose from, shown as hats

void InfiniteTowerMediator::offerDifficulties(GridPos pos) {
  _choice = pos;
  const Team& team = _tower.getTeam();
  _difficulty = safeDifficulty(world(), _tower.getFloor(), _tower.getCombat(team), team.getOccupiedMemberCount());
  child("choice").setVisible(true);
  showHats();
}

void InfiniteTowerMediator::showHats() {
  const auto* choice = dynamic_cast<const GridEnemyChoice*>(_system.getFloor().getGrid(_choice)->getElement());
  if (!choice) return child("choice").setVisible(false), void();
  Node& hats = child("choice.hats");
  hats.removeChildren();
  for (const auto& [index, party] : choice->getEnemysList()) {
    Node& card = hats.add(child(index == _difficulty ? "chosenHat" : "hat").clone());
    card.setName("hat" + std::to_string(index));
    card.child<Sprite>("picture").setPicture(Pictures::icon(kHats[std::clamp(index, 1, 3) - 1], 58));
    card.child<Label>("name").setText(text("Tower_Hat_" + std::to_string(index)));
    const auto needs = static_cast<std::int64_t>(_tower.getNeededCombat(_tower.getTeam(), index));
    card.child<Label>("needs").setText(
        text("Infinite_Tower_UI_6", Value::map({{"power", GameStyle::amountText(needs)}})));
    const Rewards pay = RewardSystem(world()).getContent(party.getConfig()["Reward"].view());
    card.child("pay").setVisible(!pay.empty());
    if (!pay.empty()) {
      card.child<Sprite>("pay.icon").setPicture(Pictures::icon(RewardSystem(world()).getPicture(pay.front()), 26));
      card.child<Label>("pay.num").setText(GameStyle::amountText(pay.front().amount));
    }
    onTap(card, [this, index = index] {
      _difficulty = index;
      showHats();
    });
  }
}

void InfiniteTowerMediator::onClickFight() {
  child("choice").setVisible(false);
  popup(kInfiniteTowerSingleBattleView, {.pos = _choice.code(), .index = _difficulty});
}

/// Shows a sweep again that the player had not confirmed when he left the screen.
void InfiniteTowerMediator::showPendingSweep() {
  const Value& status = _system.getSweepStatus();
  if (!status.isMap()) return;
  const GridCell* cell = _system.getFloor().getGrid(GridPos::of(status["pos"]["xy"].asInt()));
  if (cell && cell->getElement())
    popup(kInfiniteTowerSingleBattleView, {.pos = cell->getLogicPos().code(), .index = status["index"].asInt(1)});
}

// --- the team at the side

void InfiniteTowerMediator::swapSlots(int from, int to) {
  std::vector<Team::Places> waves = _tower.getTeam().getWaves();
  if (_wave > static_cast<int>(waves.size())) return;
  Team::Places& places = waves[static_cast<std::size_t>(_wave) - 1];
  std::swap(places[from], places[to]);
  std::erase_if(places, [](const auto& place) { return place.second.empty(); });
  Team team;
  team.setWaves(std::move(waves));
  _system.requestTeamUp(team, true);
}

void InfiniteTowerMediator::onClickRule() {
  std::string rules;
  for (const Value& rule : world().config().constant("Infinite_Tower_Rule").items())
    rules += (rules.empty() ? "" : "\n\n") + text(rule.view());
  popup(kHardStageRuleView, {text("Infinite_Tower_UI_2"), rules});
}

}  // namespace qel
