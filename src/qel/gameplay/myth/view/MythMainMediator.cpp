/*
 * Runs the map screen of a run: it draws the floor and the counters around it, turns taps on cells
 * into actions and shows what the answers bring. A tap goes through onTouchCell and, once the hero
 * has arrived, touchElement, which either opens a popup or calls act to queue and sync an action.
 * Answers come back as events: refreshInfoView updates the cells, starts hidden fights and checks
 * for the end of the run. Bubbles and the clip for a cleared floor call checkDisplayList when they
 * finish, so that the next effect can follow.
 */
#include "qel/gameplay/myth/view/MythMainMediator.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Clip.h"
#include "engine/Pictures.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "qel/base/AlertView.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/base/StatisticSystem.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/common/grid/GoodsFlight.h"
#include "qel/gameplay/common/grid/GridLayer.h"
#include "qel/gameplay/common/grid/GridPanels.h"
#include "qel/gameplay/condition/model/Conditionkeeper.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/myth/api.h"
#include "qel/gameplay/myth/view/MythFaces.h"
#include "qel/gameplay/myth/view/MythPlayerInfoWidget.h"
#include "qel/gameplay/rank/api.h"
#include "qel/gameplay/shop/api.h"
#include "qel/utils/Audio.h"

namespace qel {
namespace {

// The shop that the button on this screen opens, a row of "Shop".
constexpr const char* kShop = "Shop10";
/// The cells that the tutorial points at, and the events that it waits for there.
constexpr struct {
  GridPos at;
  // setGuideTargets registers the cell under the name in ground. notifyGuide sends opened once the
  // cell is uncovered and taken once its state is kNone.
  const char *ground, *opened, *taken;
} kGuidedCells[] = {{{2, 1}, "grid.ground_1", "get_myth_grid_1_succ", "get_myth_reward_1_succ"},
                    {{1, 2}, "grid.ground_2", "get_myth_grid_2_succ", "get_myth_reward_2_succ"}};

}  // namespace

// Without an open run no map is looked up, and MM01 is the fallback. The music, the look of the
// grid and the slow opening all depend on this result.
std::string MythMainMediator::sceneId() const {
  return _game.isOpen() ? MythMap(world(), _game.getMapId()).getSceneId() : "MM01";
}

std::string MythMainMediator::getMusicId() const {
  const std::string scene = sceneId();
  return scene == "MM03" ? "Mus_Active_Pata_4" : scene == "MM02" ? "Mus_Active_Pata_3" : "Mus_Active_Pata_2";
}

void MythMainMediator::enterWithData(const OpenMythMain& data) {
  _data = data;
  _top = &showTopInfo(*this, text("Myth_Map_Title"),
                      {CurrencyIdKind::kMyth, CurrencyIdKind::kDiamond, CurrencyIdKind::kGold});
  GridLook look;
  // The map MM02 has larger cells, and wine-red covers.
  if (sceneId() == "MM02") look = {.coverColor = Color::hex(0xFFC4D8), .first = {-46, -463}, .factor = 2};
  // On the map MM03 it is night.
  if (sceneId() == "MM03") look.coverColor = Color::hex(0xB4E6FF);
  // The number of keys is passed as a function, so the layer can ask for the current count, while
  // the hero's id is read once, here. The layer must exist before setGuideTargets, which asks it
  // for the views of the guided cells.
  _layer = &bindWidget<GridLayer>("main.map_node.grid_layer_node",
                                  {.floor = &_game.getFloor(),
                                   .look = look,
                                   .hero = _game.getMythPlayer().getFighterBook().getMainHeroId(),
                                   .keys = [this] { return _game.getKeys(); },
                                   .touched = [this](GridPos pos) { onTouchCell(pos); },
                                   .passed = [this](GridPos pos) { act(ActionType::kPickType, pos); },
                                   .background = &child("main.map_node.cloth").setScale(look.factor)});
  _info = &bindWidget<MythPlayerInfoWidget>("info");
  mapButtons();

  mapEvent(EVT_MYTH_NEWGAME_SUCC, &MythMainMediator::refresh);
  mapEvent(EVT_MYTH_FIRST_ENTER_SUCC, &MythMainMediator::refresh);
  mapEvent(EVT_MYTH_CHANGETEAM_SUCC, &MythMainMediator::refreshInfoView);
  // Answers to a team change, to synced actions and to a revival share one handler, because
  // refreshInfoView reads the picked goods and the changes from the same fields in each of them.
  mapEvent(EVT_MYTH_SYNC_ACTIONS_SUCC, &MythMainMediator::refreshInfoView);
  mapEvent(EVT_MYTH_REVIVE_SUCC, &MythMainMediator::refreshInfoView);
  mapEvent(EVT_MYTH_DATA_DIFF, &MythMainMediator::refreshMainLayer);
  mapEvent(EVT_MYTH_REFRESH_MAIN_VIEW, &MythMainMediator::refreshMainLayer);
  mapEvent(EVT_MYTH_GET_GROW_SUSS, [this](const None&) { refresh(); });
  mapEvent(EVT_MYTH_GO_NEXT_FLOOR_START, &MythMainMediator::hideMainInfoView);
  mapEvent(EVT_MYTH_GO_NEXT_FLOOR_END, &MythMainMediator::showMainInfoView);
  mapEvent(EVT_CLOSE_MYTH_GAME, [this](const None&) {
    _game.resetGameData();
    leave();
  });
  mapEvent(EVT_MYTH_SHOW_LOSE_VIEW, &MythMainMediator::showMythLose);
  mapEvent(EVT_MYTH_SHOW_BUBBLE_TIP, &MythMainMediator::showBubbleTip);
  mapEvent(EVT_MYTH_ADD_REWARD, &MythMainMediator::showRewardTip);
  mapEvent(EVT_MYTH_PERFECT_FINISH, &MythMainMediator::showPerfectFinishAni);
  mapEvent(EVT_MYTH_DP_COMPLETE, &MythMainMediator::showCompleteDpTask);
  setGuideTargets();
  refresh();
  slideIn();
  // An effect that was being shown when the player left the map has ended, so the next one can follow.
  _system.checkDisplayList();
}

/// Lets the parts around the map appear. When a run begins on the wide map MM02, the map is shown alone first.
void MythMainMediator::slideIn() {
  const bool slow = _data.bNewGame && sceneId() == "MM02";
  slideAndFadeIn(_top->view(), {0, 57}, 0.12f, slow ? 1 : 0.16f);
  slideAndFadeIn(child("right"), {0, -7}, slow ? 1 : 0.28f, 0.16f);
  if (slow) slideAndFadeIn(child("info"), {0, -7}, 1, 0.16f);
  // The sweep bubble needs goGame as well as bFromSweep, since this return comes before it.
  if (!_data.goGame) return;
  _info->animateBegin();
  constexpr float kPerks = 23.0f / 24;
  growIn(child("right.btn_grow"), kPerks);
  if (_data.bFromSweep) showSweepBubble();
}

/// Tells the player that he can spend the Moth Dust from skipped floors at once.
void MythMainMediator::showSweepBubble() {
  if (!_game.getGrowCanActive() && !_game.getGrowCanUpLv()) return;
  Node& bubble = child("bubble");
  constexpr float kComes = 1.2f, kStays = 5;
  // The bubble appears after 1.2 seconds, grows for 0.2 and stays for 5, so it is hidden about 6.4
  // seconds after the start.
  bubble.run(sequence(
      {delay(kComes), show(), scaleTo(0, 0), scaleTo(0.2f, Vec2{1, 1}).eased(Ease::outBack), delay(kStays), hide()}));
}

void MythMainMediator::openGrow() {
  // The actions are stopped first, because a bubble that is still in its opening delay would
  // otherwise show itself again after being hidden here.
  child("bubble").stopActions();
  child("bubble").setVisible(false);
  _system.actions().syncActions();
  push(kMythGrowView);
}

void MythMainMediator::didFinishLaunching() {
  notifyWaiting("enter_myth_grid_view");
  // A won run is finished before a defeat is looked at, and a pending sweep is asked about when
  // the run is neither won nor lost.
  if (_game.getWin()) return finishWon();
  if (_game.getDie()) return showMythLose();
  checkPendingSweep();
}

void MythMainMediator::resumeWithData(const Payload&) {
  // An item's source may have opened the map a second time, and the run has ended there.
  if (!_game.isOpen()) return dismiss();
  refresh();
  // The hint comes only once, and an open popup would hide it.
  if (client().scene().popups().getViewCount() == 0) showHint();
}

void MythMainMediator::mapButtons() {
  onTap("btn_rule", [this] { popup(kMythRuleView); });
  onTap("btn_accounts", [this] { popup(kMythWinGame); });
  onTap("right.btn_grow", &MythMainMediator::openGrow);
  onTap("right.btn_dp", [this] { _system.openAchievements(_game.getMapId()); });
  onTap("right.btn_rank", [this] {
    get<StatisticSystem>().send("rank_click", "clickpoint");
    get<RankSystem>().tryEnterMyth();
  });
  onTap("right.btn_shop", [this] {
    // The unlock condition comes from the shop's own config row. While it isn't met, the tap ends
    // with the tip, before the sound and the shop.
    const std::string key = world().config().row<"Shop">(kShop)["UnlockSystem"].text();
    if (const auto unlock = SystemKeeper(world()).isUnlock(key); !unlock) return showTip(unlock.tip);
    get<Audio>().play("Se_Click_Shop");
    get<ShopSystem>().tryEnter({.shopId = kShop});
  });
  redPoint("right.btn_dp", [this] { return _game.checkCanGetReward(); });
  redPoint("right.btn_grow", [this] { return _game.getGrowCanActive(); });
  // The green point gives way to the red one: if one perk can be activated and another can be
  // raised, the red point alone is due.
  greenPoint("right.btn_grow", [this] { return _game.getGrowCanUpLv() && !_game.getGrowCanActive(); });
}

void MythMainMediator::setGuideTargets() {
  setClickEnv("myth.guide_panel", child("info.team"), [] {});
  setClickEnv("myth.bg_panel", child("main.guide_panel"), [] {});
  // A guided cell that the current floor doesn't have is skipped. The position is copied into the
  // handler, which then acts like a normal tap on that cell.
  for (const auto& lesson : kGuidedCells)
    if (_game.getFloor().getGrid(lesson.at))
      setClickEnv(lesson.ground, _layer->cell(lesson.at).view(), [this, at = lesson.at] { onTouchCell(at); });
}

// --- what is shown

void MythMainMediator::refresh() {
  // Without an open run the list of rooms stays empty, and the title falls back to the general
  // one. In infinite mode there is no last floor to show, so level 12 appears as plain "12" rather
  // than as a current and a highest floor.
  const Value rooms = _game.isOpen() ? MythPoint(world(), _game.getPointId()).getRoom() : Value();
  const std::string floor =
      _game.getInfiniteMode()
          ? std::to_string(_game.getFloorLevel())
          : text("Myth_Show_Floor_Num_Text", Value::map({{"cur", _game.getFloorLevel()}, {"max", rooms.size()}}));
  const std::string map = _game.isOpen() ? MythMap(world(), _game.getMapId()).getTitle() : text("Myth_Map_Title");
  _top->updateTitle(map + " \u00B7 " + floor);
  setText("perks.num", GameStyle::amountText(_game.getPerks()));
  _info->updateView();
  refreshBagInfo();
  refreshRedPoints();
}

/// Lists the items of the run.
void MythMainMediator::refreshBagInfo() {
  // The list is rebuilt from clones of bag_item each time, so the old rows must go first. Items
  // that aren't meant for the bag are skipped, and if no row is left the whole list is hidden.
  Node& rows = child("bag_info");
  rows.removeChildren();
  for (const auto& [key, item] : _game.getMythPlayer().getBag().getItems()) {
    if (!item.getBShowInBag()) continue;
    Node& row = rows.add(child("bag_item").clone());
    row.child<Sprite>("icon").setPicture(Pictures::icon(item.getConfig()["Icon"].view(), 24));
    row.child<Label>("show_text").setText(item.getItemName());
    row.child<Label>("show_num").setText("\u00D7 " + std::to_string(item.getAmount()));
  }
  rows.setVisible(!rows.children().empty());
}

void MythMainMediator::refreshMainLayer() {
  _layer->refreshLayer();
  refresh();
  // The question about a sweep is put when the map is the top view and no popup is open, so that
  // it doesn't come up over another screen.
  if (client().scene().getTopViewName() == kMythMainView.name && client().scene().popups().getViewCount() == 0)
    checkPendingSweep();
}

void MythMainMediator::refreshInfoView(const Value& data) {
  // This comes before the layer changes, because the goods fly from the positions of the cells
  // they were picked up on.
  showPicked(data["res"]["picked"]);
  const Value& changes = data["d"];
  // A list under "floor" means that a whole new floor has come. Otherwise the changed cells alone
  // are redrawn.
  if (changes["floor"].isList()) {
    get<Audio>().play("Se_Alert_Card_Success");
    _layer->showNewFloor();
    // Brings back the parts that hideMainInfoView made transparent when the move to the next floor
    // began.
    dispatch(EVT_MYTH_GO_NEXT_FLOOR_END);
  } else {
    _layer->refreshCells(changes["cells"]);
  }
  refresh();
  notifyGuide();
  fightHiddenEnemy();
  // What this answer brings is shown first.
  if (_game.getWin()) return after(0.5f, [this] { finishWon(); });
  // Leads to showMythLose through the event. A won run has already returned above, so winning
  // takes precedence if both are set.
  if (changes["gameInfo"]["die"].boolean()) dispatch(EVT_MYTH_SHOW_LOSE_VIEW);
}

void MythMainMediator::hideMainInfoView() {
  for (const char* part : {"right", "perks", "info", "btn_rule"}) {
    // A fade that is still running would raise the opacity again after it was set to 0, so it is
    // stopped first.
    child(part).stopActions();
    child(part).setOpacity(0);
  }
}

void MythMainMediator::showMainInfoView() {
  // The parts return in two steps: info and btn_rule are fully visible after 0.18 + 0.16 = 0.34
  // seconds, right and perks after 0.44.
  for (const auto& [part, later] :
       {std::pair{"right", 0.28f}, std::pair{"perks", 0.28f}, std::pair{"info", 0.18f}, std::pair{"btn_rule", 0.18f}})
    child(part).run(sequence({delay(later), fadeIn(0.16f)}));
  slideAndFadeIn(_top->view(), {0, 57}, 0.12f, 0.28f);
}

void MythMainMediator::notifyGuide() {
  // This looks at the state of the cells, not at what has changed, so an event is sent again after
  // each further answer while its condition holds.
  for (const auto& lesson : kGuidedCells) {
    const GridCell* cell = _game.getFloor().getGrid(lesson.at);
    if (cell && !cell->isCovered()) notifyWaiting(lesson.opened);
    if (cell && cell->getState() == GridState::kNone) notifyWaiting(lesson.taken);
  }
}

// --- touches

void MythMainMediator::onTouchCell(GridPos pos) {
  // The run is won, and its prizes come after the last effect.
  if (_game.getWin()) return;
  const GridFloor& floor = _game.getFloor();
  // There are three outcomes: null means that the cell can't be reached, an empty string that the
  // hero just walks there, and other text names the action to carry out.
  const char* action = floor.actionAt(pos);
  if (!action) {
    _layer->cell(pos).shake();
    return showTip(text("Myth_Out_Of_Reach"));
  }
  if (!*action) return _layer->walkTo(pos);
  const GridCell* cell = floor.getGrid(pos);
  if (cell->isCovered()) {
    // A covered cell is opened at once, not only when the hero has walked there.
    act(action, pos);
    return _layer->walkTo(pos);
  }
  // A player who taps several heaps one after another wants them all, so a later tap doesn't cancel this one.
  const bool errand = action == std::string_view(ActionType::kPickType);
  // The element is touched when the hero arrives. For a heap, errand skips the check for an open
  // screen, since picking up opens no popup, and it also tells walkTo to treat this walk as one to
  // keep.
  _layer->walkTo(pos, bind([this, pos, errand] {
                   // If the player has opened another screen meanwhile, nothing opens above it.
                   if (!errand && !_system.isMapShown()) return;
                   // The cell may have been emptied on the way.
                   if (const GridCell* there = _game.getFloor().getGrid(pos); there && there->getElement())
                     touchElement(pos, *there->getElement());
                 }),
                 errand);
}

void MythMainMediator::touchElement(GridPos pos, const GridElement& element) {
  // The action is asked for anew instead of being handed over by onTouchCell, because the floor
  // may have changed during the walk.
  const char* action = _game.getFloor().actionAt(pos);
  // Builds the callback for a popup, with name as the key for the chosen place: choose("index")
  // called with 2 sends index 2 together with the action and the cell. Everything is captured by
  // value, as the popup answers after this method has returned.
  const auto choose = [this, action, pos](const char* name) {
    return [this, action, pos, name](int place) { act(action, pos, Value::map({{name, place}})); };
  };
  switch (element.getType()) {
    case ElementType::kElementEnemySel:
      return popup(kMythChooseEnemyView, {pos.code(), [this, pos](int index) { _system.showFight(pos, index); }});
    case ElementType::kElementNpcSel:
    case ElementType::KElementNpcCownedSel:
      return popup(kMythChooseHeroView, {pos.code(), choose("index")});
    case ElementType::kElementBoxs:
      return popup(kMythGetRewardBoxView, {.pos = pos.code()});
    case ElementType::kElementItemSel: {
      // The element names a row of "MythMapEvent", whose "Factor" describes the request. The
      // position is added so that the answer can name its cell, and "select" makes the view send
      // kSelectType instead of kOptionSelectType.
      const std::string id = element.getStateEffect()["panel"].text();
      Value panel = world().config().row<"MythMapEvent">(id)["Factor"];
      panel.set("pos", pos.code());
      panel.set("select", true);
      return popup(kMythInteractiveView, {panel, &_system.actions()});
    }
    case ElementType::kElementDoor:
      // With 2 keys held and 3 needed, the tip shows 2 of 3 and the door stays closed. The keys
      // are checked before the question about gifts that are left.
      if (const auto needed = element.record()["needKeys"].integer(1); _game.getKeys() < needed)
        return showTip(text("Myth_Door_Keys", Value::map({{"cur", _game.getKeys()}, {"max", needed}})));
      if (!_game.getFloor().hasGiftLeft()) return goUp(pos);
      return popup(kAlertView,
                   {.content = text("Myth_ChestLeft"),
                    .okText = text("Myth_ChestStay"),
                    .cancelText = text("Myth_ChestLeave"),
                    .sureBtn = true,
                    .cancelBtn = true},
                   [this, pos](const AlertAnswer& answer) {
                     // Leaving is on the cancel button, so any other response keeps the hero on
                     // this floor.
                     if (answer.response == AlertResponse::kCancel) goUp(pos);
                   });
    default:
      act(action, pos);
  }
}

// If the cell shows a door, the action is sent when its animation has ended, so the new floor
// doesn't replace the door while it is still disappearing. Without a door view it is sent at once.
void MythMainMediator::goUp(GridPos pos) {
  if (GridDoorView* door = _layer->cell(pos).door())
    return door->runDoorDisappearAni(bind([this, pos] { act(ActionType::kFloorUpType, pos); }));
  act(ActionType::kFloorUpType, pos);
}

// Queues the action and syncs straight away. The result arrives later as an event, so callers
// can't expect the floor to have changed when this returns.
void MythMainMediator::act(const char* action, GridPos pos, Value params) {
  _system.actions().add(action, pos, std::move(params));
  _system.actions().syncActions();
}

/// Enemies that hide on a cell attack as soon as the cell is opened.
void MythMainMediator::fightHiddenEnemy() {
  // Nothing is lost by returning here, as refreshInfoView calls this method again after the next
  // answer.
  if (_system.actions().busy()) return;
  for (const auto& cell : _game.getFloor().getGrids()) {
    // An empty cell gives a null element, for which dynamic_cast also returns null, so the check
    // below covers both empty cells and elements that aren't enemies.
    const auto* enemy = dynamic_cast<const GridEnemy*>(cell->getElement());
    if (!enemy || cell->isCovered() || !enemy->getIsAutoEnemy() || enemy->record()["fought"].boolean()) continue;
    // The enemy attacks only once. If he wins, the player can tap him to fight again.
    cell->getElement()->set("fought", true);
    showTip(text(enemy->getShowAutoText()));
    // The enemy is marked as fought before this is sent, because the answer leads back to this
    // method, which would otherwise pick the same enemy again. Returning here starts one fight at
    // a time, and a second hidden enemy has its turn after a later answer.
    return act(ActionType::kFightAutoType, cell->getLogicPos());
  }
}

// --- what the server shows

void MythMainMediator::showBubbleTip(const Value& effect) {
  // The position is copied, since the callback may run after the effect has gone. The cell is
  // looked up again at that point, and an element marked as disposable is cleared before the next
  // effect is asked for.
  _layer->showGridsBubbleTip(effect, [this, pos = GridPos::of(effect["pos"].asInt())] {
    const GridCell* cell = _game.getFloor().getGrid(pos);
    if (cell && cell->getElement() && cell->getElement()->getStateEffect()["disposable"].integer() == 1)
      act(ActionType::kClearElmType, pos);
    _system.checkDisplayList();
  });
}

void MythMainMediator::showRewardTip(const Value& reward) {
  constexpr const char* kTold = "told";
  // Pixels between two tips, when an earlier one is still visible.
  constexpr float kBelow = 52;
  Node& tip = view().add(child("tip").clone(), 950);
  // The tips are counted before the new one gets its name, so it doesn't count itself although it
  // is already among the children.
  const auto others =
      std::ranges::count_if(tip.parent()->children(), [](const auto& one) { return one->name() == kTold; });
  tip.setName(kTold);
  // Perks come as a map with "perksAdd", goods as a list whose first entry is shown.
  const bool perks = reward.isMap();
  const Value& goods = reward.at(0);
  const Reward one = readFields<Reward>(goods);
  tip.child("before").setVisible(perks);
  tip.child<Label>("before").setText(text("MYTH_PERFECT_KILL"));
  tip.child<Sprite>("icon").setPicture(
      Pictures::icon(perks ? std::string(CurrencyIdKind::kMythGrow) : RewardSystem(world()).getPicture(one), 30));
  tip.child<Label>("text").setText(
      perks ? text("MYTH_ADD_PERKS_TIP", Value::map({{"count", reward["perksAdd"]}}))
            : text("MYTH_ADD_NUM_TIP_NEW",
                   Value::map({{"rewardName", RewardSystem(world()).getName(one)}, {"count", goods["amount"]}})));
  tip.setOpacity(0);
  // The first tip moves by 80, a second by 80 - 52 = 28 and a third by -24, so they end up 52
  // apart. A tip counts until it removes itself after 1 + 1 + 0.5 = 2.5 seconds.
  const float rise = 80 - kBelow * static_cast<float>(others);
  tip.run(sequence({together({moveBy(1, {0, rise}), fadeIn(0.4f)}), delay(1), fadeOut(0.5f), removeSelf()}));
}

void MythMainMediator::showPicked(const Value& picked) {
  for (const Value& one : picked.items()) {
    const GridPos pos = GridPos::of(one["pos"].asInt());
    // The layer gives a world position, which is converted because the flight takes place in this
    // view. The first reward of each pick flies, the same one that the tip names.
    showCurrencyAnim(view().fromWorld(_layer->worldPosition(pos)), readFields<Reward>(one["rewards"].at(0)));
    dispatch(EVT_MYTH_ADD_REWARD, one["rewards"]);
  }
}

void MythMainMediator::showCurrencyAnim(Vec2 from, const Reward& goods) {
  // Perks have their own counter, and other goods may have one in the top bar. Gold with a counter
  // flies as coins. Goods without a counter fly to the bag button if "MythItem" lists them, and
  // otherwise have no target.
  Node* bar = goods.code == CurrencyIdKind::kMythGrow ? &child("perks") : _top->getBarNode(goods.code);
  if (bar && goods.code == CurrencyIdKind::kGold) return flyCoinsToCounter(view(), from, *bar, world().random());
  const auto item = world().config().row<"MythItem">(goods.code);
  Node* home = bar ? bar : item.isMap() ? &child("info.bag_btn") : nullptr;
  flyToCounter(view(), from, item.isMap() ? item["Icon"].text() : RewardSystem(world()).getPicture(goods), home,
               bar != nullptr);
}

void MythMainMediator::showPerfectFinishAni(const Value& effect) {
  get<Audio>().play("Se_Alert_Pass");
  Clip& clip = view().add(std::make_unique<Clip>("mainAnim_tongguandonghua"), 960);
  clip.setTouchable(false).setPosition(view().size().width / 2, view().size().height / 2);
  clip.child<Label>("title.text").setText(text("Myth_Floor_Clean"));
  clip.child<Label>("dust.num").setText("+" + std::to_string(effect["perksAdd"].integer()));
  // The clip is removed at its end, not by a timer, and the next effect is requested after that,
  // so the two don't overlap.
  clip.atEnd(bind([this, &clip] {
    clip.remove();
    _system.checkDisplayList();
  }));
  clip.playOnce();
}

void MythMainMediator::showCompleteDpTask(const Value& find) {
  const Value& response = find["response"];
  const MythDpTask* task = _game.getMythAchieveMent().getTaskById(response["id"].view());
  // A task that isn't known here is passed over without a message.
  if (!task) return;
  setText("achieve_node.achieve_text",
          text("MYTH_ACHIEVE_MAIN_CONDITION_NEW",
               Value::map({{"desc", world().get<Conditionkeeper>().getConditionDesc(task->getCondition().at(0))},
                           {"cur", response["currentValue"]},
                           {"need", response["targetValue"]}})));
  setText("achieve_node.achieve_num", text("MYTH_ACHIEVE_MAIN_COUNT", Value::map({{"count", task->getScore()}})));
  Node& node = child("achieve_node");
  // If an earlier message is still showing, its pending hide() would cut the new one short. Each
  // message lasts 1 + 4.5 = 5.5 seconds from its start.
  node.stopActions();
  node.setVisible(true).setOpacity(0);
  // Tapping the message acts as a tap on the button, so both open the achievements in the same
  // way.
  onTap(node, [this] { child("right.btn_dp").tap(); });
  node.run(sequence({fadeIn(1), delay(4.5f), hide()}));
}

// --- the end of the run

/// Until a sweep is answered the server takes nothing else, so the question comes back.
void MythMainMediator::checkPendingSweep() {
  const Value& status = _game.getStatus();
  const GridCell* cell = _game.getFloor().getGrid(GridPos::of(status["pos"]["xy"].asInt()));
  // If there is no element at the stored position, there is nothing to fight and no question is
  // shown.
  if (cell && cell->getElement()) _system.showFight(cell->getLogicPos(), status["index"].asInt(1));
}

void MythMainMediator::showMythLose() {
  if (!_game.getDie()) return;
  // With a limit of 2, a hero who was revived once is offered another revival, and one who was
  // revived twice ends the run.
  if (_game.getMythPlayer().getReviveTimes() >= _game.getMaxReviveCount()) return _system.quitGame();
  popup(kMythChooseReviveView);
}

/// Ends the run after its last floor, once all effects were shown.
void MythMainMediator::finishWon() {
  if (!_system.effects().busy() && !_system.effects().waiting()) return _system.quitGame();
  // Looks again every half second until no effect is running or waiting.
  after(0.5f, [this] { finishWon(); });
}

void MythMainMediator::onBack() {
  // Actions that are still queued are sent before the screen goes. After a win nothing more is
  // sent from here.
  if (!_game.getWin()) _system.actions().syncActions();
  leave();
}

void MythMainMediator::leave() {
  // The flag is passed on, so that the map view also knows it was entered this way. Otherwise
  // closing this view is enough.
  if (_data.isBackEntrance) return switchView(kMythMapView, {.isBackEntrance = true});
  dismiss();
}

/// Shown when the player comes back to the map for the first time.
void MythMainMediator::showHint() { showMythHint(*this, "myth_main_guide", "NewbieGuide_Text_229", {190, 170}); }

}  // namespace qel
