/*
 * Lets the player pick a map and a point on it, then start a run there or go back to the open one.
 * The choice lives in _map and _point: enterWithData settles the map, refresh fills in a missing
 * point, and from then on taps change both through choose. After each change refresh redraws the
 * maps, their points and the panel at the bottom from the game's current data. The start button
 * asks the server first and switches to the run's view in the callback.
 */
#include "qel/gameplay/myth/view/MythMapMediator.h"

#include <algorithm>
#include <tuple>

#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/Pictures.h"
#include "engine/Skin.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Panel.h"
#include "engine/widgets/Sprite.h"
#include "protocol/myth.h"
#include "qel/base/Service.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/myth/view/MythFaces.h"
#include "qel/gameplay/myth/view/MythViews.h"
#include "qel/utils/Audio.h"

namespace qel {
namespace {

// How many points of a map are always shown. The endless point appears when all of these are passed.
constexpr int kAlwaysShownPoints = 6;
// A passed point takes picture (number + map index) % 4, so neighbouring points on a map never
// share one. On the map with index 1, point 1 gets entry 2, "mothCellRose", and point 3 gets entry
// 0, "mothCellGreen".
constexpr const char* kPassedPictures[] = {"mothCellGreen", "mothCellBlue", "mothCellRose", "mothCellOpen"};

}  // namespace

void MythMapMediator::enterWithData(const OpenMythMap&) {
  showTopInfo(*this, text("Myth_Map_Title"), {CurrencyIdKind::kMyth, CurrencyIdKind::kMythGrow});
  onTap("home.btn_rule", [this] { popup(kMythRuleView); });
  onTap("home.btn_grow", [this] { push(kMythGrowView); });
  onTap("home.btn_dp", [this] { _system.openAchievements(_map); });
  redPoint("home.btn_dp", [this] { return _game.checkCanGetReward(); });
  redPoint("home.btn_grow", [this] { return _game.getGrowCanActive(); });
  // Green gives way to red: while something can be activated, only the red point's condition
  // holds.
  greenPoint("home.btn_grow", [this] { return _game.getGrowCanUpLv() && !_game.getGrowCanActive(); });
  onTap("bottom.btn_start", &MythMapMediator::onClickStart);
  mapEvent(EVT_MYTH_FIRST_ENTER_SUCC, &MythMapMediator::refresh);
  // On a new day the player has new runs.
  mapEvent(EVT_MYTH_DATA_DIFF, &MythMapMediator::refresh);
  // The figures are made here and not in showMap, because refresh runs many times and would add
  // another figure on each pass.
  for (const MythMap& map : _game.getMapList()) {
    const std::string place = std::to_string(map.getIndex());
    Figure& figure = child("main.hero_" + place).make<Figure>(map.getShowModel(), 0.82f);
    figure.setTouchable(false);
    figure.play("stand", true);
  }
  // An open run decides the map; otherwise the best fitting one is taken. This has to come before
  // refresh, which derives the first _point from _map.
  _map = _game.isOpen() ? _game.getMapId() : fittingMap();
  refresh();
  setClickEnv("myth.grow_btn", "home.btn_grow");
  setClickEnv("mythMap.dft_1", child("main.map_1"), [this] { choose("MM01", nextPoint(MythMap(world(), "MM01"))); });
  setClickEnv("mythDft.point_1", child("bottom.btn_start"), [this] { onClickStart(); });
}

/// The player may have strengthened a hero meanwhile, so the server is asked for the team's combat value.
void MythMapMediator::resumeWithData(const Payload&) {
  // Draws at once from the data at hand, without waiting for the answer to the request below.
  refresh();
  get<Service>().ask(protocol::myth::kEnter, {}, {}, {}, Service::Waiting::Hidden);
}

void MythMapMediator::didFinishLaunching() {
  notifyWaiting("enter_mathMap_view");
  if (const std::string passed = _system.takeNewPoint(); !passed.empty()) animatePassedPoint(passed);
}

/// Animates a point that was just passed for the first time: it gets its colour.
void MythMapMediator::animatePassedPoint(const std::string& pointId) {
  // Finds the node from the point's place in its map's list. Nodes count from 1, so the id at
  // index 2 belongs to "dft_3". The id must be one of that map's own points.
  const MythMap map(world(), MythPoint(world(), pointId).getMapId());
  const std::vector<std::string> points = map.getPoints();
  const auto number = std::ranges::find(points, pointId) - points.begin() + 1;
  Node& place = child("main.map_" + std::to_string(map.getIndex()) + ".dft_" + std::to_string(number));
  Node& pointNode = place.child("patch");
  // The copy has to be taken before pointNode is made transparent, enlarged and turned below, or
  // it would start out that way too. With the fog picture it fills the place until the coloured
  // patch lands, and goes after 0.3 + 0.35 = 0.65 seconds.
  auto& hole = place.add(pointNode.clone(), -1).as<Sprite>();
  hole.setPicture(Pictures::icon("mothCellFog", 124));
  constexpr float kWaits = 0.3f, kFalls = 0.35f, kTight = 0.12f;
  hole.run(sequence({delay(kWaits + kFalls), removeSelf()}));
  pointNode.setOpacity(0).setScale(Vec2{1.7f, 1.7f}).setRotation(-16);
  // The patch waits until 0.3 s, is fully opaque at 0.475 s and lands at 0.65 s, just as the fog
  // copy is removed. The sound plays then; the patch shrinks to 0.86 until 0.77 s and springs back
  // to full size by 1.01 s.
  pointNode.run(sequence({delay(kWaits),
                          together({fadeIn(kFalls / 2), scaleTo(kFalls, 1).eased(Ease::inQuad), rotateTo(kFalls, 0)}),
                          call([this] { get<Audio>().play("Se_Alert_Card_Success"); }), scaleTo(kTight, 0.86f),
                          scaleTo(2 * kTight, 1).eased(Ease::outBack)}));
}

std::string MythMapMediator::nextPoint(const MythMap& map) const {
  // The open run comes first on its own map, even if its point was passed before.
  if (_game.isOpen() && _game.getMapId() == map.getId()) return _game.getPointId();
  const std::vector<std::string> points = map.getPoints();
  for (const std::string& id : points)
    if (!_game.isPassed(id)) return id;
  // With every point passed, the last one is offered again. The list must not be empty.
  return points.back();
}

/// The map that is chosen at first. Each point gives a reward the first time, and there is only one run a day: so it is
/// the map with the easiest point left, or with the hardest endless point once all others are passed.
std::string MythMapMediator::fittingMap() const {
  // Tuples compare from left to right and the smallest wins. Since false sorts before true, a map
  // with an ordinary point left beats those with only an endless one. Endless combat values are
  // negated, so 8000 (-8000) beats 5000 (-5000), while ordinary ones compare as they are and 3000
  // beats 4000. Equal values fall back to the lower map id. If no map is unlocked, the start value
  // keeps the first map.
  std::tuple<bool, double, std::string> fits(true, 0, _game.getMapList().front().getId());
  for (const MythMap& map : _game.getMapList()) {
    if (!SystemKeeper(world()).isConditionReached(map.getUnlockCondition())) continue;
    const MythPoint next(world(), nextPoint(map));
    fits = std::min(fits, {next.isEndless(), next.isEndless() ? -next.getCombat() : next.getCombat(), map.getId()});
  }
  return std::get<std::string>(fits);
}

void MythMapMediator::refresh() {
  // Achievements exist from the first run on.
  child("home.btn_dp").setVisible(!_game.getMythAchieveMent().getMapList().empty());
  for (const MythMap& map : _game.getMapList()) showMap(map.getIndex(), map);
  // A point once chosen is kept, so a redraw after an event doesn't move the player's selection.
  if (_point.empty()) _point = nextPoint(MythMap(world(), _map));
  showPoint();
}

void MythMapMediator::showMap(int place, const MythMap& map) {
  Panel& sheet = view().child<Panel>("main.map_" + std::to_string(place));
  const auto reached = SystemKeeper(world()).isConditionReached(map.getUnlockCondition());
  const bool chosen = map.getId() == _map;
  sheet.setLook(chosen ? "lit hung" : "night hung");
  sheet.child<Label>("title").setStyle(Skin::text("heading center", chosen ? Surface::Lit : Surface::Night));
  sheet.child<Label>("title").setText(map.getTitle());
  sheet.child("tips").setVisible(!reached);
  sheet.child<Label>("tips.text")
      .setText(text("Myth_Map_Level", Value::map({{"level", map.getUnlockCondition()["LEVEL"]}})));
  // The handler keeps only the id and works out the next point at the moment of the tap, so
  // progress made since the last redraw counts.
  onTap(sheet, [this, map = map.getId()] { choose(map, nextPoint(MythMap(world(), map))); });
  // Seven nodes are filled for each map, so its list needs at least seven points: showPointOfMap
  // indexes it without a check.
  for (int number = 1; number <= kAlwaysShownPoints + 1; ++number)
    showPointOfMap(sheet.child("dft_" + std::to_string(number)), map, number, static_cast<bool>(reached));
}

void MythMapMediator::showPointOfMap(Node& pointNode, const MythMap& map, int number, bool open) {
  const std::string id = map.getPoints()[static_cast<std::size_t>(number) - 1];
  // On a locked map no point counts as next, so none gets the moth and those not yet passed stay
  // fog.
  const bool won = _game.isPassed(id), next = open && !won && _game.isPointOpen(id);
  // Points 1 to 6 are always visible; the seventh shows only while it is the next one to play.
  pointNode.setVisible(number <= kAlwaysShownPoints || next);
  const char* picture = won ? kPassedPictures[(number + map.getIndex()) % 4] : next ? "mothCellReach" : "mothCellFog";
  pointNode.child<Sprite>("patch").setPicture(Pictures::icon(picture, 124));
  pointNode.child("moth").setVisible(next);
  onTap(pointNode, [this, map = map.getId(), id] { choose(map, id); });
}

void MythMapMediator::choose(const std::string& mapId, const std::string& pointId) {
  const MythMap map(world(), mapId);
  // A locked map leaves _map and _point as they were; only the tip appears.
  if (const auto reached = SystemKeeper(world()).isConditionReached(map.getUnlockCondition()); !reached)
    return showTip(text("Myth_Map_Level", Value::map({{"level", map.getUnlockCondition()["LEVEL"]}})));
  _map = mapId;
  // A tap on a locked point chooses the point that comes first.
  _point = _game.isPointOpen(pointId) ? pointId : nextPoint(map);
  // Compares with the tapped id, so the tip appears only if the choice was moved to another point,
  // and names that one.
  if (_point != pointId) showTip(text("Myth_Map_Locked", Value::map({{"name", MythPoint(world(), _point).getName()}})));
  refresh();
  notifyWaiting("enter_math_dft_view");
}

void MythMapMediator::showPoint() {
  const MythPoint point(world(), _point);
  const int first = point.getFirstFloor();
  setText("bottom.point.names.name", point.getName());
  // The last floor is the number of rooms: a point with first floor 6 and 10 rooms reads as 6 to
  // 10. An endless point has only a start.
  setText("bottom.point.names.floors",
          point.isEndless() ? text("Myth_Map_Open", Value::map({{"from", first}}))
                            : text("Myth_Map_Floors", Value::map({{"from", first}, {"to", point.getRoom().size()}})));
  const double own = _game.getCombat(_map);
  setText("bottom.point.needs.own", GameStyle::amountText(static_cast<std::int64_t>(own)));
  // A team with kFair of the recommended combat value still has a fair chance.
  constexpr double kFair = 0.9;
  // With 10000 recommended, an own value of 9000 already counts as enough.
  GameStyle::setCostText(label("bottom.point.needs.own"), own >= kFair * point.getCombat());
  setText("bottom.point.needs.combat",
          text("Myth_Map_Combat",
               Value::map({{"combat", GameStyle::amountText(static_cast<std::int64_t>(point.getCombat()))}})));
  const int best = _game.getBestFloor(_point);
  setText("bottom.point.needs.best",
          best > 0 ? text("Myth_Map_Best", Value::map({{"floor", best}})) : text("Myth_Map_Keep"));

  Node& prize = child("bottom.point.first");
  const Rewards rewards = RewardSystem(world()).getContent(point.getFirstReward().view());
  prize.setVisible(!_game.isPassed(_point) && !rewards.empty());
  Node& row = prize.child("rewards");
  // The row is filled anew on each call, so the cells of the point shown before have to go first.
  row.removeChildren();
  for (const Reward& reward : rewards) {
    Node& cell = row.add(child("reward").clone());
    cell.child<Sprite>("icon").setPicture(Pictures::icon(RewardSystem(world()).getPicture(reward), 26));
    cell.child<Label>("num").setText(GameStyle::amountText(reward.amount));
  }

  // An open run can be continued even with no runs left, so the button is disabled only if there
  // is neither.
  const bool open = _game.isOpen(), done = !open && _game.getTimes() <= 0;
  Button& start = view().child<Button>("bottom.btn_start");
  start.setEnabled(!done);
  // When another point is chosen, the button leads back to the open run.
  const bool here = open && _point == _game.getPointId();
  setText("bottom.btn_start.what", text(here   ? "Myth_Map_GoOn"
                                        : open ? "Myth_Map_GoBack"
                                        : done ? "Myth_Map_Done"
                                               : "Myth_Map_SetOut"));
  // The second line of the button starts as the number of runs left. An open run replaces it with
  // the name of its point, and if another point is chosen, the run's map title goes in front,
  // because the button leads there and not to the chosen point.
  std::string more = done ? text("Myth_Map_Again") : text("Myth_Map_Times", Value::map({{"num", _game.getTimes()}}));
  if (open) more = MythPoint(world(), _game.getPointId()).getName();
  if (open && !here) more = MythMap(world(), _game.getMapId()).getTitle() + " \u00B7 " + more;
  setText("bottom.btn_start.times", more);
}

void MythMapMediator::onClickStart() {
  // The run may have ended on another device.
  if (_game.isOpen())
    return _system.requestEnter(bind([this] {
      // The answer may show that the run is over; then the view stays and is redrawn, so the
      // button offers a new run instead.
      if (!_game.isOpen()) return refresh();
      switchView(kMythMainView, {.isBackEntrance = true});
    }));
  if (_game.getTimes() <= 0) return showTip(text("Myth_Map_Again"));
  _system.requestSetOut(_point, bind([this] {
                          // A point that begins above floor 1, say at floor 6, enters with
                          // bFromSweep set.
                          switchView(kMythMainView, {.bNewGame = true,
                                                     .goGame = true,
                                                     .bFromSweep = MythPoint(world(), _point).getFirstFloor() > 1,
                                                     .isBackEntrance = true});
                        }));
}

}  // namespace qel
