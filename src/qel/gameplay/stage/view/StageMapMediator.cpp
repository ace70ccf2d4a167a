/*
 * Runs the screen of one campaign map, with its points, boxes, buttons and the panel for the next
 * fight. enterWithData picks the map and builds the fixed parts; refresh then redraws what depends
 * on progress, on entering, on coming back and after a synchronization. Another map is opened by
 * switching views, not by changing `_map`. The panel shows either the next point, which `_way`
 * knows, or `_alternative`, and a tap on btn_fight follows the same choice.
 */
#include "qel/gameplay/stage/view/StageMapMediator.h"

#include <optional>
#include <utility>

#include "engine/Layout.h"
#include "engine/Pictures.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "qel/base/Events.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/gameplay/adventure/api.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/develop/BagSystem.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/home/api.h"
#include "qel/gameplay/stage/controller/MapWay.h"
#include "qel/gameplay/stage/controller/PointSummary.h"
#include "qel/gameplay/stage/controller/StageBadgeSystem.h"
#include "qel/gameplay/stage/controller/StageBoxes.h"
#include "qel/gameplay/stage/controller/StageSystem.h"
#include "qel/gameplay/stage/controller/Suggestion.h"
#include "qel/gameplay/stage/model/EliteStageMap.h"
#include "qel/gameplay/stage/model/EliteStagePoint.h"
#include "qel/gameplay/stage/model/HardStageMap.h"
#include "qel/gameplay/stage/model/ReadyBoxes.h"
#include "qel/gameplay/stage/view/HeroPresentWidget.h"
#include "qel/gameplay/stage/view/StageWayWidget.h"
#include "qel/gameplay/team/api.h"

namespace qel {

namespace {
// Seconds between two checks whether the map is uncovered; short enough that news appears before the player taps a
// button.
constexpr float kCheckInterval = 0.1f;

/// The number and name of a point or a map: "2 · Wash Day".
std::string numbered(const auto& thing) { return std::to_string(thing.getIndex()) + " \u00B7 " + thing.getName(); }

/// Where a won map leads on to: the next one that isn't won, or null. Outside the main campaign a map leads on also
/// when all are won, because nobody should begin its last fight again.
const BaseStageMap* mapAfter(const BaseStageMap& won) {
  // Maps that are already won are skipped: with maps 1 to 3 won and 4 not, map 1 leads to map 4.
  const BaseStage& stage = won.getOwner();
  const BaseStageMap* next = &won;
  while (next && next->isPass()) next = stage.getMapByIndex(next->getIndex() + 1);
  // Reads as (next or main campaign) ? next : following map. With all three maps of an elite
  // campaign won, map 1 leads to map 2 and map 3 to null; in the main campaign both give null.
  return next || stage.getType() == StageType::kMain ? next : stage.getMapByIndex(won.getIndex() + 1);
}
}  // namespace

void StageMapMediator::enterWithData(const OpenStage& data) {
  _data = data;
  const StageSystem& stages = get<StageSystem>();
  // The most exact wish wins: a known point decides the map, then a map id, then the campaign. A
  // campaign that is unknown or locked falls back to the main one.
  const BaseStagePoint* point = stages.getPointById(data.pointId);
  _map = point ? &point->getOwner() : stages.getMapById(data.mapId);
  if (!_map) {
    const BaseStage* stage = stages.getStage(data.stageType);
    _map = nextMap(stage && stage->isUnlock() ? *stage : *stages.getStage(StageType::kMain));
  }
  if (data.stageType == StageType::kAdventure)
    after(0, [this] {
      // The adventure has a view of its own, so the player is sent on from here. If it is still
      // locked, the tip appears over the map that was chosen above.
      const auto road = SystemKeeper(world()).isUnlock("Adventure_Stage");
      road ? switchView(kAdventureStageView) : showTip(road.tip);
    });
  showMap();
  onTap("btn_back", [this] { onBack(); });
  addBoxes();
  onTap("btn_fight", &StageMapMediator::onClickFight);
  addButtons();
  onTap("btn_diamond", &StageMapMediator::onClickDiamonds);
  redPoint("btn_diamond", [this] {
    // Other maps make the cast null, so the dot stays off for them.
    const auto* elite = dynamic_cast<const EliteStageMap*>(_map);
    return elite && elite->getDiamondState() == StageBoxState::kCanReceive;
  });
  // btn_gifts is visible only while there is something to claim.
  redPoint("btn_gifts", [] { return true; });
  redPoint("btn_badges", [this] { return get<StageBadgeSystem>().hasRedPoint(); });
  child("btn_badges").setVisible(get<StageBadgeSystem>().canShow());
  // The neighbour is looked up at the tap; beyond the first or last map there is none, and nothing
  // happens.
  for (const int step : {-1, 1})
    onTap(step < 0 ? "btn_prev" : "btn_next", [this, step] {
      if (const BaseStageMap* map = _map->getOwner().getMapByIndex(_map->getIndex() + step)) openMap(*map);
    });
  redPoint("btn_prev", [this] { return hasSomethingBeyond(-1); });
  redPoint("btn_next", [this] {
    const BaseStageMap* next = _map->getOwner().getMapByIndex(_map->getIndex() + 1);
    // An open map without a passed point counts as new, but not while its next point still waits
    // for a higher level, since the player couldn't fight there yet.
    const bool begins = next && next->isUnlock() && next->getPassPointCount() == 0 && !nextLockedByLevel(*next);
    return begins || hasSomethingBeyond(1);
  });
  setClickEnv("stage.fight_btn", "btn_fight");
  setClickEnv("stage.elite_btn", "btn_elite");
  setClickEnv("stage.embattle_btn", "btn_team");
  _present = &bindWidget<HeroPresentWidget>("btn_present");
  mapEvent(EVT_PLAYER_SYNCHRONIZED, [this](const auto&) {
    // A hidden view skips the update; resumeWithData refreshes when it comes back.
    if (view().shown()) refresh();
  });
  // Comes last, because it needs `_way` from showMap, the star boxes from addBoxes and `_present`.
  refresh();
}

/// The buttons around the map: other campaigns, the team, help.
void StageMapMediator::addButtons() {
  onTap("btn_grow", [this] {
    if (_tip) client().open(_tip->way);
  });
  constexpr std::pair<const char*, std::string_view> kStages[] = {
      {"btn_main", StageType::kMain}, {"btn_elite", StageType::kElite}, {"btn_hard", StageType::kHard}};
  for (const auto& [button, type] : kStages) {
    onTap(button, [this, type] { openStage(type); });
    redPoint(button, [this, type] { return hasSomethingToTake(*get<StageSystem>().getStage(type)); });
  }
  onTap("btn_badges", [this] { popup(kStageBadgeView); });
  onTap("btn_sweep", [this] { popup(kStageSuperWipeView, {.stageType = _map->getOwner().getType()}); });
  onTap("btn_team", [this] {
    const auto type = _map->getOwner().getType();
    // The hard campaign sets up its team for one point, so the view gets the id of the next one.
    // The others share a view and differ only in the tab.
    if (type == StageType::kHard) return push(kHardStageEmbattleView, {_way->getNextPoint().getId()});
    push(kTeamEmbattleMainView, {.tabType = type == StageType::kElite ? 2 : 1});
  });
  onTap("btn_help", [this] {
    if (_map->getOwner().getType() == StageType::kHard)
      return popup(kHardStageRuleView, {text("Stage_Hard_Rules_Title"), "Stage_Hard_Rules"});
    const bool elite = _map->getOwner().getType() == StageType::kElite;
    popup(kStageElementBoardView,
          {text(elite ? "Stage_Tab_Elite" : "Stage_Help_Title"), elite ? "Stage_Help_Gala" : "Stage_Help"});
  });
  onTap("btn_gifts", [this] {
    auto& system = get<StageSystem>();
    _map->getOwner().getType() == StageType::kHard ? system.requestOneKeyGetHardReward(_map->getId())
                                                   : system.requestOneKeyGetReward(_map->getId());
  });
}

void StageMapMediator::didFinishLaunching() {
  notifyWaiting("enter_stage_view");
  notifyWaiting("enter_mainstage_view");
  // A player who has opened this campaign without help needs no hint about it.
  forgetNewFunction(client(), _map->getOwner().getSystemName());
  if (_map->getOwner().getType() == StageType::kElite) notifyWaiting("enter_elitestage_view");
  every(kCheckInterval, [this] { showNews(); });
  // A route goes before a point: if both are given, only the route is opened.
  if (!_data.way.view.empty()) return client().open(_data.way);
  if (const BaseStagePoint* point = get<StageSystem>().getPointById(_data.pointId))
    onClickPoint(*point, _data.wipeTarget);
}

/// Shows news as soon as nothing covers the map. If a popup came later, it would catch taps that are meant for a
/// button.
void StageMapMediator::showNews() {
  QelSceneMediator& scene = client().scene();
  const auto isUncovered = [&] { return scene.settled() && view().shown() && scene.popups().getViewCount() == 0; };
  // Acts only when the map has just become uncovered. The exchange stores the new answer and
  // returns the last one: false then true goes on, while true then true stops, so the news isn't
  // repeated at each check.
  if (std::exchange(_isUncovered, isUncovered()) || !_isUncovered) return;
  showNewHeroes();
  // Asks again, because showNewHeroes may have covered the map. In that case `won` isn't touched,
  // and the animation waits until the map is next uncovered.
  if (isUncovered() && std::exchange(_data.won, false))
    _way->showAllPassAnim([this] { notifyWaiting("exit_stage_new_map_anim"); });
}

/// Shows the heroes won in the last fights, one after another, and then other news.
void StageMapMediator::showNewHeroes() {
  // Takes one hero for each call. The pushed view covers the map, and when it is gone showNews
  // comes back here for the next; the other news waits until no hero is left.
  if (const std::optional<Reward> hero = get<StageSystem>().takeNewHero())
    return push(kRecruitShowHeroView, {.heroData = *hero});
  notifyWaiting("exit_hero_present_view");
  tellNewFunctions(client());
  // If another popup has opened, the badges aren't taken yet and remain for a later call.
  if (client().scene().popups().getViewCount() == 0) tellNewBadges();
}

/// New badges come last, so that they don't delay more important news.
void StageMapMediator::tellNewBadges() {
  std::string badges;
  for (const std::string& badge : get<StageBadgeSystem>().takeNewBadges())
    badges += (badges.empty() ? "" : ", ") + text(badge + "_Name");
  if (!badges.empty()) showTip(text("Stage_Badge_New", Value::map({{"name", badges}})));
}

void StageMapMediator::resumeWithData(const Payload&) {
  // An empty basis never equals the current one, whose point isn't null, so refreshNext asks for a
  // new tip. Another view may have changed things that point, level and energy don't show.
  _tipBasis = {};
  refresh();
}

Value StageMapMediator::linkParameters() const { return Value::map({{"mapId", _map->getId()}}); }

void StageMapMediator::adjustLayout(const ViewFrame& frame) {
  QelAreaViewMediator::adjustLayout(frame);
  // The layout can be adjusted before showMap has set `_way`.
  if (_way) _way->adjustLayout();
}

void StageMapMediator::showMap() {
  const Value land =
      Value::map({{"place", "backgroundBG"}, {"scene", _map->getConfig()["Place"].text()}, {"view", "map"}});
  view().add(buildLayout(Value::map({{"panel", ""}, {"at", "fill"}, {"children", Value::list({land})}}), getViewName()),
             -10);
  // Runs before the steps below, which work on the background just added. The `qel::` is needed
  // because the method of the same name hides the free function.
  qel::adjustLayout(view());
  adaptBackground(&child("backgroundBG"));
  _way = &bindWidget<StageWayWidget>("backgroundBG",
                                     {.map = _map,
                                      .campaigns = &child("campaigns"),
                                      .buttons = &child("extras"),
                                      .nextFight = &child("next"),
                                      .onPoint = [this](const BaseStagePoint& point) { onClickPoint(point); },
                                      .onBox = [this](const BaseStagePoint& point) { onClickPointBox(point); },
                                      .onRunBox = [this](const BaseStagePoint& point) { onClickRunBox(point); }});
}

void StageMapMediator::refresh() {
  const std::string& type = _map->getOwner().getType();
  const bool elite = type == StageType::kElite, hard = type == StageType::kHard;
  setText("title.name", (elite ? text("Stage_Elite") : hard ? text("Stage_Hard") : "") + numbered(*_map));
  const int stars = _map->getCurrentStarCount(), all = _map->getTotalStarCount();
  setText("stars.count", std::to_string(stars) + "/" + std::to_string(all));
  // 12 of 30 stars give 40 percent. A map without stars would divide by zero, so it gets 0.
  view().child<Bar>("stars.bar").setPercent(all > 0 ? 100.0f * static_cast<float>(stars) / static_cast<float>(all) : 0);
  child("btn_prev").setVisible(_map->getIndex() > 1);
  child("btn_next").setVisible(_map->getIndex() < _map->getOwner().getMapCount());
  const auto isOpen = [this](std::string_view stage) { return get<StageSystem>().getStage(stage)->isUnlock().open; };
  // Elite maps look like main maps, with points in the same places, so this sign marks them.
  child("gala").setVisible(elite);
  // The campaign on show has no button of its own. Those of the elite and hard campaigns also stay
  // hidden until these are open.
  child("btn_main").setVisible(elite || hard);
  child("btn_elite").setVisible(!elite && isOpen(StageType::kElite));
  child("btn_hard").setVisible(!hard && isOpen(StageType::kHard));

  _present->updateView(!elite && !hard);
  child("btn_sweep").setVisible(!hard && !get<StageSystem>().getFastSweepList(type).empty());
  child("btn_diamond").setVisible(elite);
  // btn_gifts opens several boxes at once. A single box is tapped on the map.
  child("btn_gifts")
      .setVisible(countReadyBoxes(*_map) > 1 || (hard && dynamic_cast<const HardStageMap&>(*_map).hasPointReward()));
  refreshBoxes();
  // Places the buttons first, because the hero avoids them.
  qel::adjustLayout(view());
  // Goes before refreshNext, which asks `_way` for the next point.
  _way->updateView();
  refreshNext();
  refreshRedPoints();
}

/// What the player can do when the map has no next fight, because the player's level is too low or the map is passed.
/// After the main campaign that is another campaign, if something is left to win there.
std::optional<StageMapMediator::Alternative> StageMapMediator::findAlternative() const {
  const BaseStage& stage = _map->getOwner();
  // The level is checked first: while it bars the next point, the panel names that point and the
  // button leads to something useful in the meantime.
  if (const BaseStagePoint* ahead = nextLockedByLevel(*_map)) {
    // The text tells how much experience is missing for the next level: with 320 of 500 it says
    // 180.
    const Player& player = world().get<Player>();
    const Suggestion meanwhile = suggestMeanwhile(world(), stage);
    return Alternative{numbered(*ahead),
                       text("Stage_LevelMissing", Value::map({{"level", ahead->getOpenLevel()},
                                                              {"num", player.getNeedExp() - player.getExp()}})),
                       text(meanwhile.name), meanwhile.way};
  }
  // Neither barred nor passed, so the map still has a next fight and needs no alternative.
  if (!_map->isPass()) return {};
  // An empty `point` opens just the map; a given one also opens the point's details, through
  // didFinishLaunching.
  const auto mapWay = [](const BaseStageMap& map, const std::string& point = {}) {
    Route way = Route::to(kStageView, {.stageType = map.getOwner().getType(), .mapId = map.getId(), .pointId = point});
    way.viewType = "switch";
    return way;
  };
  if (const BaseStageMap* next = mapAfter(*_map)) {
    const Unlock unlock = next->isUnlock();
    if (unlock) {
      // The first case that fits gives the words: a level the map waits for, then the stars of a
      // map already won, then simply that it is open.
      const BaseStagePoint* waits = nextLockedByLevel(*next);
      const std::string ahead =
          waits ? text("Stage_MapWaits", Value::map({{"level", waits->getOpenLevel()}}))
          : next->isPass()
              ? text("Stage_StarsOf",
                     Value::map({{"num", next->getCurrentStarCount()}, {"most", next->getTotalStarCount()}}))
              : text("Stage_MapOpen");
      return Alternative{numbered(*next), ahead, text("Stage_NextMap"), mapWay(*next)};
    }
    // Elite and hard maps wait for progress in the main campaign.
    const BaseStage& main = *get<StageSystem>().getStage(StageType::kMain);
    // The panel names the locked map and what opens it, but the button leads to the main campaign,
    // where that progress is made.
    return Alternative{numbered(*next), unlock.tip, text("Stage_Tab_Main"), mapWay(*nextMap(main))};
  }
  // The map is passed and no map follows. An elite or hard campaign, or a main one that isn't
  // finished, then keeps the usual panel with a point to fight again.
  if (stage.getType() != StageType::kMain || !isFinished(stage)) return {};
  // The button text is still empty here. If no point is found below, it stays so and refreshNext
  // hides btn_fight.
  Alternative end{text("Stage_ToBeContinued"), text("Stage_Ahead")};
  if (const BaseStagePoint* point = nextAfterMain(world().get<Stages>())) {
    // A point that is already passed can only offer missing stars, so this is asked before its
    // campaign.
    end.button = text(point->isPass()                        ? "Stage_LastStars"
                      : point->getType() == StageType::kHard ? "Unlock_Stage_Hard_Name"
                                                             : "Stage_Tab_Elite");
    end.way = mapWay(point->getOwner(), point->getId());
  }
  return end;
}

void StageMapMediator::refreshNext() {
  // Kept in a member, so that onClickFight follows what the panel shows.
  _alternative = findAlternative();
  // Both forms share the panel, so each refresh shows the parts of one and hides those of the
  // other.
  for (const char* of : {"next.numbers", "next.pep", "btn_fight.price"}) child(of).setVisible(!_alternative);
  child("next.ahead").setVisible(_alternative.has_value());
  child("btn_fight").setVisible(!_alternative || !_alternative->button.empty());
  if (_alternative) {
    for (const char* of : {"next.ends", "btn_grow"}) child(of).setVisible(false);
    // An earlier refresh may have left the button grey for an elite point without tries.
    child("btn_fight").setGray(false);
    setText("next.name", _alternative->name);
    setText("next.ahead", _alternative->words);
    return setText("btn_fight.what", _alternative->button);
  }
  const BaseStagePoint& next = _way->getNextPoint();
  // Tries are counted for elite points; for others the cast gives null and the button keeps its
  // colour.
  const auto* elite = dynamic_cast<const EliteStagePoint*>(&next);
  // The grey button can still be tapped: it offers more tries.
  child("btn_fight").setGray(elite && elite->getChallengeTimes() <= 0);
  setText("btn_fight.what", text("Stage_Fight"));
  setText("next.name", numbered(next));
  const std::int64_t held = get<BagSystem>().getPower();
  setText("next.pep.held", GameStyle::amountText(held));
  setText("btn_fight.price.cost", std::to_string(next.getCostEnergy()));
  // Exactly enough will do: 12 held covers a cost of 12.
  GameStyle::setCostText(label("btn_fight.price.cost"), held >= next.getCostEnergy());
  const PointSummary summary = PointSummary::of(world(), next);
  setText("next.numbers.own", GameStyle::amountText(static_cast<std::int64_t>(summary.ownCombat)));
  const std::string needed = GameStyle::amountText(static_cast<std::int64_t>(summary.neededCombat));
  setText("next.numbers.needed", text("Stage_Needs", Value::map({{"num", needed}})));
  setOddsText(label("next.numbers.own"), summary.odds());
  showEnds(label("next.ends"), summary);
  const std::tuple now{&next, world().get<Player>().getLevel(), held};
  // The exchange stores the new basis and returns the old one, so the tip is worked out again only
  // if the point, the level or the energy has changed, and not at every synchronization.
  if (std::exchange(_tipBasis, now) != now) _tip = get<StageSystem>().getGrowthTip(next);
  child("btn_grow").setVisible(_tip.has_value());
  if (_tip) {
    view().child<Sprite>("btn_grow.icon").setPicture(Pictures::icon(_tip->icon, 32));
    setText("btn_grow.what", text(_tip->name, _tip->nameParams));
  }
}

/// Whether there is something to claim or new on any map before this one (`way` is -1) or after it (1).
bool StageMapMediator::hasSomethingBeyond(int way) const {
  const BaseStage& stage = _map->getOwner();
  // Starts beside this map and moves away from it, up to the last unlocked one. On map 3 of 5
  // unlocked, 1 checks maps 4 and 5, and -1 checks 2 and 1.
  for (int index = _map->getIndex() + way; index >= 1 && index <= stage.getUnlockMapCount(); index += way)
    if (const BaseStageMap& map = *stage.getMapByIndex(index);
        hasSomethingToTake(map) || StageWayWidget::hasNews(client(), map))
      return true;
  return false;
}

void StageMapMediator::onClickFight() {
  // An alternative without a route doesn't get here, because it has no button text either and
  // btn_fight is hidden.
  if (_alternative) return client().open(_alternative->way);
  const BaseStagePoint& next = _way->getNextPoint();
  // A hard point shows its details first; the others begin the fight at once.
  next.getType() == StageType::kHard ? onClickPoint(next) : get<StageSystem>().requestEnter(next.getId());
}

void StageMapMediator::openMap(const BaseStageMap& map) {
  if (const Unlock unlock = map.isUnlock(); !unlock) return showTip(unlock.tip);
  switchView(kStageView, {.stageType = map.getOwner().getType(), .mapId = map.getId()});
}

void StageMapMediator::openStage(std::string_view type) {
  const BaseStage& stage = *get<StageSystem>().getStage(type);
  if (const Unlock unlock = stage.isUnlock(); !unlock) return showTip(unlock.tip);
  // The map has a lock besides the campaign's, which openMap checks.
  if (const BaseStageMap* map = nextMap(stage)) openMap(*map);
}

void StageMapMediator::onClickPoint(const BaseStagePoint& point, const WipeTarget& target) {
  if (const Unlock unlock = point.isUnlock(); !unlock) return showTip(unlock.tip);
  // The details of a hard point take no wipe target, so `target` is dropped here.
  if (point.getType() == StageType::kHard) return push(kHardPointDetailView, {point.getId()});
  client().open({.view = point.getPointDetailViewName(), .payload = Payload::of(OpenPoint{point.getId(), target})});
}

/// Opens a ready box at once, because its rewards are shown anyway. Otherwise shows what the box holds.
void StageMapMediator::openBox(const RewardBox& box, const std::function<void()>& take) {
  // `take` runs before this returns or not at all; the popup doesn't get it. Callers may therefore
  // capture their locals by reference.
  box.state == RewardBox::State::kReady ? take() : popup(kRewardBoxView, box);
}

void StageMapMediator::onClickPointBox(const BaseStagePoint& point) {
  // A question has no rewards to show first, so it skips openBox. The way is redrawn when the
  // popup closes, because the question may have been answered by then.
  if (point.getBox()->getBoxType() == StageElementType::kQuestion)
    return popup(kStageAnswerTipView, readFields<StageQuestion>(point.getBox()->getConfig()),
                 [this](const None&) { _way->updateView(); });
  openBox(contentOf(world(), *point.getBox()), [&] { get<StageSystem>().requestOpenPointBox(point.getId()); });
}

void StageMapMediator::onClickRunBox(const BaseStagePoint& point) {
  // The point must have a run box, since front() of an empty list is undefined.
  openBox(contentOf(world(), *point.getRunBoxList().front()),
          [&] { get<StageSystem>().requestOpenRunBox(point.getId()); });
}

void StageMapMediator::onClickDiamonds() {
  // The cast throws for any other kind of map. refresh shows btn_diamond on elite maps only, so
  // the tap can't come from elsewhere.
  openBox(diamondsOf(world(), dynamic_cast<const EliteStageMap&>(*_map)),
          [this] { get<StageSystem>().requestMapDiamond(_map->getId()); });
}

void StageMapMediator::addBoxes() {
  Node& row = child("stars.boxes");
  for (std::size_t i = 0; i < _map->getMapBoxData().size(); ++i) {
    Node& box = row.add(child("star_box").clone());
    box.setVisible(true).setName("btn_box" + std::to_string(i + 1));
    // The handlers keep the place and not the box, so they read its current state each time.
    onTap(box, [this, i] { onClickStarBox(i); });
    redPoint(box, [this, i] { return _map->getMapBoxData()[i].boxState == StageBoxState::kCanReceive; });
  }
}

void StageMapMediator::refreshBoxes() {
  const std::vector<MapBox>& boxes = _map->getMapBoxData();
  for (std::size_t i = 0; i < boxes.size(); ++i) {
    // Relies on addBoxes: one clone for each box, in the same order, with nothing before them in
    // the row.
    Node& box = *child("stars.boxes").children()[i];
    box.child<Label>("stars").setText(std::to_string(boxes[i].stars));
    box.child("icon").setOpacity(boxes[i].boxState == StageBoxState::kHasReceived ? 110 : 255);
  }
}

void StageMapMediator::onClickStarBox(std::size_t place) {
  const MapBox& box = _map->getMapBoxData()[place];
  // The request names the box by its stars, while the place only serves to find it here.
  openBox(contentOf(world(), *_map, box), [&] { get<StageSystem>().requestOpenMapBox(_map->getId(), box.stars); });
}

}  // namespace qel
