#include "qel/gameplay/campwar/view/CampWarSingleMainMediator.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "config/ConfigReader.h"
#include "engine/Pictures.h"
#include "engine/Skin.h"
#include "engine/Stage.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "legs/TimeUtil.h"
#include "qel/base/AlertView.h"
#include "qel/base/Events.h"
#include "qel/base/GameServerAgent.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/base/WaitingHandler.h"
#include "qel/gameplay/campwar/api.h"
#include "qel/gameplay/campwar/view/CampWarHallWidget.h"
#include "qel/gameplay/campwar/view/CampWarSeatMediator.h"
#include "qel/gameplay/campwar/view/CampWarStartOffArmyList.h"
#include "qel/gameplay/campwar/view/CampWarViews.h"
#include "qel/gameplay/campwar/view/map/CampWarCamera.h"
#include "qel/gameplay/club/api.h"
#include "qel/gameplay/common/CostWidget.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/RewardBoxView.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/guide/Quiet.h"
#include "qel/gameplay/reward/model/RewardRow.h"
#include "qel/utils/Audio.h"
#include "qel/utils/LocalStorage.h"
#include "story/StoryAgent.h"
#include "story/StoryDirector.h"

namespace qel {
namespace {

constexpr float kHeartbeatSeconds = 30;
// From 1 to 4: the least chance with which a seat is proposed while there are others.
constexpr int kGoodOdds = 3;
// The share of a full store from which the player is asked to empty it: one hour of sixteen.
constexpr double kWorthTaking = 0.0625;
constexpr const char* kOil = CurrencyIdKind::kGBMine.data();

}  // namespace

void CampWarSingleMainMediator::enterWithData() {
  onTap("btn_back", [this] { onBack(); });
  onTap("btn_take", [this] { _system.requestObtainReward(); });
  onTap("btn_near", [this] { _hall->setNear(!_hall->isNear()); });
  onTap("tools.btn_reports", [this] { popup(kCampWarReportView); });
  onTap("tools.btn_notice", [this] { popup(kCampWarNoticeView); });
  onTap("tools.tech_btn", [this] { push(kCampWarTechPersonView); });
  onTap("scores", [this] { popup(kCampWarRankView); });
  onTap("bell", [this] {
    popup(kAlertView, {.title = text("CampWar_Bell", Value::map({{"time", bellTime()}})),
                       .content = text("CampWar_Bell_Words"),
                       .sureBtn = true});
  });
  onTap("help.btn_guide", [this] { popup(kCampWarDiagramView); });
  onTap("help.btn_letter", [this] { _system.writeMail(); });
  onTap("help.btn_rules", [this] { popup(kClubCampRuleView); });
  onTap("seat.btn_march", &CampWarSingleMainMediator::onClickMarch);
  onTap("seat.btn_who", [this] { popup(kCampWarSeatView, {.place = _hall->getChosen(), .reports = _seat.reports}); });
  onTap("seat.btn_item", &CampWarSingleMainMediator::onClickItem);
  redPoint("btn_take", [this] { return _game.getStored() >= kWorthTaking; });
  redPoint("tools.btn_reports", [this] { return _game.getNewReport() > 0; });
  redPoint("tools.tech_btn", [this] { return _game.mayRaiseBase(); });
  _hall = &bindWidget<CampWarHallWidget>("map", {.game = &_game,
                                                 .touched =
                                                     [this](int place) {
                                                       choose(place);
                                                       _isTapped = true;
                                                       _armyInfos->refreshByLocation(place);
                                                     },
                                                 .onApplyMapData = [this] { _system.requestQueryCellSimpleInfo(); }});
  _hall->enter();
  _armies = &bindWidget<CampWarStartOffArmyList>("mine", {.handler = [this](int number) { chooseArmy(number); }});
  _armyInfos = &bindWidget<CampWarArmyInfoWidget>("armyInfo", {.game = &_game, .handlers = armyHandlers()});
  _cost = &bindWidget<CostWidget>("seat.btn_march.cost", {.id = kOil});
  get<IconFactory>().bindTouchHander(child("oil"), {.code = kOil});
  mapEvent(EVT_CAMPWAR_CHANGED, &CampWarSingleMainMediator::refresh);
  mapEvent(EVT_CAMPWAR_FOUND, &CampWarSingleMainMediator::takeFoundRewards);
  // In a new week all armies are home again, so the chosen seat may be out of reach.
  mapEvent(EVT_CAMPWAR_PHASE_CHANGE, [this](const None&) {
    // An army that the last season's inventions have brought is gone.
    if (!_game.getTeamByIndex(_army)) offerTeam();
    if (!mayPropose(_hall->getChosen())) proposeSeat();
  });
  mapEvent(EVT_RECONNECTION_SUCC, [this](const None&) { _system.requestHall(); });
  every(1, [this] { tick(); });
  every(kHeartbeatSeconds, [this] { _system.heartbeat(); });
  // The first army that can march, else the first one that has to be mended.
  const auto readiness = [least = leastHealth()](const CampWarArmy& one) {
    return one.state != CampWarTeamState::kHome || one.heroes.empty() ? 0 : one.health() < least ? 1 : 2;
  };
  const auto first = std::ranges::max_element(_game.getTeams(), {}, readiness);
  if (first != _game.getTeams().end()) _army = first->number;
  refresh();
  setMarks();
  if (const CampWarArmy* army = _game.getTeamByIndex(_army)) _hall->chooseArmy(army->key());
  if (_game.isOpen()) {
    proposeSeat();
    // During a long fight the hall has got no pushes.
    _system.heartbeat();
  }
  // Not when finds are about to be shown, because they would cover the tip. The red point tells of the fights, too.
  if (const int fights = _game.getNewReport(); fights > 0 && _game.getFindCount() == 0)
    showTip(text("CampWar_Since", Value::map({{"num", fights}})));
  // The camp may have found something while the player was away.
  takeFoundRewards();
  notifyWaiting("enter_campwar_main_view");
  explainOnce();
}

/// Opens the guide in pictures once, for players whom the mode's lesson doesn't teach. If another popup is open, it
/// waits for the next visit.
void CampWarSingleMainMediator::explainOnce() {
  constexpr const char* kKnown = "SeatWarKnown";
  if (notesOf(client()).boolean(kKnown)) return;
  after(0.8f, [this] {
    const bool isTaught = get<StoryDirector>().getGuideAgent().getCurrentScriptName() == "campWarGuide";
    if (!isTaught && client().scene().popups().getViewCount() > 0) return;
    notesOf(client()).set(kKnown, true);
    if (!isTaught) popup(kCampWarDiagramView);
  });
}

void CampWarSingleMainMediator::resumeWithData(const Payload&) {
  refresh();
  takeFoundRewards();
  notifyWaiting("resume_campwar_main_view");
}

// --- the lesson

void CampWarSingleMainMediator::setMarks() {
  for (const CampWarArmy& army : _game.getTeams())
    setClickEnv("campwar_main.team" + std::to_string(army.number) + "_btn", "mine.team" + std::to_string(army.number));
  setClickEnv("campwar_main.tech_btn", "tools.tech_btn");
  setClickEnv("campwar_main.rules_btn", "help.btn_rules");
  if (!_game.isOpen()) return;
  const SeatHall& hall = _game.getHall();
  int others = 1;
  for (int camp = 1; camp <= SeatHall::kCamps; ++camp)
    setClickEnv("campwar_main.base_camp_" + std::to_string(camp == _game.getMyCamp() ? 1 : ++others),
                _hall->addMark(hall.homeOf(camp)));
  for (int place = 0; place < static_cast<int>(hall.seats().size()); ++place)
    if (hall.seat(place).type == "KING") setClickEnv("campwar_main.base_camp_center", _hall->addMark(place));
}

CampWarCamera& CampWarSingleMainMediator::camera() const { return _hall->getCamera(); }

void CampWarSingleMainMediator::showAll() {
  camera().changeInnerScale(static_cast<float>(world().config().constant("GB_CampScrollSmallScale").number()),
                            CampWarCamera::kMoveTime);
}

bool CampWarSingleMainMediator::offerTeam() {
  for (const CampWarArmy& army : _game.getTeams())
    if (army.state == CampWarTeamState::kHome) {
      _army = army.number;
      _hall->chooseArmy(army.key());
      _armies->refresh(_game, _army);
      setClickEnv("campwar_main.team1_btn", "mine.team" + std::to_string(army.number));
      return true;
    }
  return false;
}

void CampWarSingleMainMediator::refresh() {
  _hall->refresh();
  child("help.btn_letter")
      .setVisible(!_game.getCampTitle().getTitleByRidAndGroupId(world().get<Player>().getRid()).empty());
  for (const auto& [id, camp] : _game.getCamps()) setText("scores." + id, std::to_string(camp.seats));
  const CampWarSeason& season = _game.getCampSeason();
  child("bell").setVisible(season.bellMillis > 0);
  setText("bell.time", bellTime());
  child("btn_take").setGray(_game.getStored() < kWorthTaking && !hasOilForMarch());
  view().child<Bar>("btn_take.stored").setPercent(static_cast<float>(100 * _game.getStored()));
  _armies->refresh(_game, _army);
  _armyInfos->refresh();
  setText("oil.amount", GameStyle::amountText(world().get<Bag>().count(kOil)));
  if (isProposalOver()) proposeSeat();
  showSeat();
  if (const std::string basis = oddsBasis(); _seatOddsBasis != basis) requestSeat();
  refreshRedPoints();
}

bool CampWarSingleMainMediator::hasOilForMarch() const {
  const std::map<std::string, std::int64_t> stored = _game.getMember().takeable();
  const auto oil = stored.find(kOil);
  return oil != stored.end() && oil->second >= world().config().constant("GB_Rules")["StepOil"].integer();
}

std::string CampWarSingleMainMediator::bellTime() const {
  return TimeUtil::localDate("%H:%M", _game.getCampSeason().bellMillis / 1000);
}

void CampWarSingleMainMediator::takeFoundRewards() {
  // Waits for popups and lessons to end and for answers to come: the server would refuse a second request for the same
  // finds.
  _findsWait = !isQuiet(client()) || client().gameServer().getWaitingHandler().waiting();
  if (client().scene().topView() == this && !_findsWait) _system.takeFoundRewards();
}

/// Updates the times, and asks for news when an army's march or recovery is over.
void CampWarSingleMainMediator::tick() {
  if (_findsWait) takeFoundRewards();
  const CampWarSeason& season = _game.getCampSeason();
  const bool due = std::ranges::any_of(_game.getTeams(), [this](const CampWarArmy& one) {
    return (one.onTheWay() || one.state == CampWarTeamState::kRecovers) && one.end < world().serverMillis();
  });
  if (due || (season.isRestDay && season.endMillis < world().serverMillis())) return _system.heartbeat();
  _armies->refresh(_game, _army);
  if (season.isRestDay) showSeat();
}

/// The first tap chooses the army that marches. A second one opens its heroes, or its card when it isn't at home.
void CampWarSingleMainMediator::chooseArmy(int number) {
  const CampWarArmy* army = _game.getTeamByIndex(number);
  if (!army) return;
  const bool again = std::exchange(_army, number) == number, home = army->state == CampWarTeamState::kHome;
  _hall->chooseArmy(army->key());
  get<Audio>().play("Se_Click_Common_Tab");
  if (home && again) return push(kCampWarTeamView, {.team = number});
  if (home || (again && _armyInfos->isShown(number)))
    _armyInfos->clear();
  else
    _armyInfos->refreshArmyByTeamIndex(number);
  _armies->refresh(_game, _army);
  // A seat that the player has tapped stays chosen, unless the armies before this one have filled it. A proposed one
  // may be too hard for this army.
  const int place = _hall->getChosen();
  const auto way = _seat.ways.find(std::to_string(number));
  const bool isHard = way != _seat.ways.end() && way->second.chance < kGoodOdds;
  if (home && (_isTapped ? _game.isOurs(place) && _game.isFull(place) : isHard || isProposalOver()))
    return proposeSeat();
  showSeat();
}

CampWarArmyHandlers CampWarSingleMainMediator::armyHandlers() {
  return {.retreat =
              [this](int team, bool retreatEnabled) {
                if (!retreatEnabled) return showTip(text("15256"));
                _system.requestQueryTakeAwayTeam(team, false);
              },
          .rightNow = [this](int team) { _system.requestQueryTakeAwayTeam(team, true); },
          .heal = [this](int team) { _system.requestHpCure(team); },
          .toPos =
              [this](int place) {
                choose(place);
                _isTapped = true;
                _hall->lookAt(place);
              }};
}

bool CampWarSingleMainMediator::mayPropose(int place) const {
  const std::vector<int> seats = _game.getSeatsToTake();
  return std::ranges::find(seats, place) != seats.end();
}

bool CampWarSingleMainMediator::isProposalOver() const {
  const int place = _hall->getChosen();
  const CampWarArmy* army = _game.getTeamByIndex(_army);
  const bool isMarchNext = _proposed >= 0 || (army && army->state == CampWarTeamState::kHome);
  return place >= 0 && isMarchNext && !_isTapped && !mayPropose(place);
}

void CampWarSingleMainMediator::proposeSeat() {
  std::vector<int> seats = _game.getSeatsToTake();
  // propose() may ask the server about each place.
  constexpr std::size_t kEnough = 12;
  seats.resize(std::min(seats.size(), kEnough));
  showProposal(seats.front());
  ++_search;
  propose(seats);
}

void CampWarSingleMainMediator::showProposal(int place) {
  choose(place);
  _isTapped = false;
  _proposed = _game.isOurs(place) ? -1 : place;
  // Stops taps on the march button for a moment, because the player may have meant the seat that was chosen before.
  client().stage().protect(child("seat.btn_march"));
}

/// Chooses the first of these seats that the army will probably take, because a player should not begin with a defeat.
/// If there is none, the one with the best chance is chosen. Stops when the player chooses a seat himself.
void CampWarSingleMainMediator::propose(std::vector<int> seats, Prospect best) {
  if (_proposed < 0) return;
  if (seats.empty() || best.chance >= kGoodOdds) {
    if (best.chance <= 0 || best.place == _proposed) return;
    // Others of the camp may have filled that seat since the search began.
    return mayPropose(best.place) ? showProposal(best.place) : proposeSeat();
  }
  const int place = seats.front();
  seats.erase(seats.begin());
  _system.requestQueryCellInfo(place, bind([=, this, search = _search, army = _army](const CampWarCellInfo& info) {
                                 if (_search != search || _proposed < 0) return;
                                 // The player has chosen another army meanwhile, which may take other seats.
                                 if (_army != army) return proposeSeat();
                                 const auto way = info.ways.find(std::to_string(_army));
                                 const int chance = way == info.ways.end() ? 0 : way->second.chance;
                                 propose(seats, chance > best.chance ? Prospect{place, chance} : best);
                               }));
}

void CampWarSingleMainMediator::choose(int place) {
  if (!_game.isOpen()) return;
  _hall->choose(place);
  _proposed = -1;
  _seat = {};
  showSeat();
  requestSeat();
}

/// The odds depend on who sits on the seat, on where the player's armies are, how they get there and who is in them,
/// and on the health of all. Guards of empty seats change when a Monday ends.
std::string CampWarSingleMainMediator::oddsBasis() const {
  const int place = _hall->getChosen();
  if (place < 0) return {};
  const CampWarMapGrid& cell = _game.getMapGrid(place);
  std::string basis = _game.getCampSeason().phaseId + " " + cell.campId;
  for (const CampWarMapGrid::Army& rival : cell.armies)
    basis += " " + rival.team + " " + std::to_string(std::lround(100 * rival.hp));
  const SeatHall::Owners owners = _game.getOwners();
  for (const CampWarArmy& army : _game.getTeams()) {
    const auto steps = static_cast<int>(_game.getHall().way(owners, army.camp, army.at, place).size());
    for (const int part : {static_cast<int>(army.state), army.at, steps, static_cast<int>(army.wounds())})
      basis += " " + std::to_string(part);
    for (const auto& [position, hero] : army.heroes) basis += hero;
  }
  return basis;
}

void CampWarSingleMainMediator::requestSeat() {
  const int place = _hall->getChosen();
  _seatOddsBasis = oddsBasis();
  if (place < 0) return;
  _system.requestQueryCellInfo(place, bind([this, place](CampWarCellInfo info) {
                                 if (_hall->getChosen() != place) return;
                                 _seat = std::move(info);
                                 showSeat();
                               }));
}

void CampWarSingleMainMediator::showSeat() {
  const int place = _hall->getChosen();
  child("seat").setVisible(place >= 0);
  if (place < 0) return;
  const SeatHall::Seat& seat = _game.getHall().seat(place);
  const CampWarMapGrid& cell = _game.getMapGrid(place);
  setText("seat.name", _game.getSeatName(place));
  child("seat.goal").setVisible(place == _game.getTarget());
  const std::string item = _game.getItem(place);
  child("seat.btn_item").setVisible(!item.empty());
  if (!item.empty()) setText("seat.btn_item.found", text(world().config().row<"CampWarDynamic">(item)["Name"].view()));
  const std::string camp = std::to_string(SeatHall::campOf(cell.campId));
  child("seat.crest").setVisible(!cell.campId.empty());
  if (!cell.campId.empty()) view().child<Sprite>("seat.crest").setPicture(Pictures::icon("camp" + camp, 28));
  setText("seat.owner",
          text(cell.campId.empty() ? "CampWar_Free" : campWarCampName(_game.getCampWarGameModeType(), cell.campId)));
  child("seat.btn_who").setVisible(!seat.home);
  setText("seat.btn_who", _game.getDefenderName(place));
  child("seat.shows").setVisible(!seat.earnedItem.empty());
  child("seat.pays").setVisible(!seat.earnedItem.empty());
  if (!seat.earnedItem.empty()) {
    view().child<Sprite>("seat.shows").setPicture(Pictures::icon(seat.earnedItem, 26));
    setText("seat.pays", text("CampWar_Pays",
                              Value::map({{"name", text(seat.earnedItem + "_Name")}, {"num", _game.getYield(place)}})));
  }
  showMarch(place);
}

/// Shows the chosen army's odds, time and price for the march, or why it can't go.
void CampWarSingleMainMediator::showMarch(int place) {
  const auto found = _seat.ways.find(std::to_string(_army));
  const protocol::campwar::Way way = found == _seat.ways.end() ? protocol::campwar::Way{} : found->second;
  const bool own = _game.isOurs(place);
  const std::string why = whyNoMarch();
  const bool mayGo = why.empty();
  child("seat.shield").setVisible(mayGo && !own);
  child("seat.chance").setVisible(mayGo && !own);
  if (way.chance) {
    static constexpr const char* kLooks[] = {"small bad", "small", "small good", "small good"};
    view().child<Label>("seat.chance").setStyle(Skin::text(kLooks[std::clamp(way.chance, 1, 4) - 1]));
    setText("seat.chance", text("CampWar_Chance_" + std::to_string(way.chance)));
  }
  const double seconds = way.steps * world().config().constant("GB_Rules")["StepSeconds"].number();
  setText("seat.way",
          mayGo ? text("CampWar_Way", Value::map({{"time", TimeUtil::formatTime("${M}:${SS}", seconds)}})) : why);
  // The price is also shown on days without marches.
  child("seat.btn_march.cost").setVisible((mayGo || _game.getCampSeason().isRestDay) && way.oil > 0);
  _cost->setCost({.id = kOil, .amount = way.oil});
  if (own && _game.isCutOff(place)) setText("seat.way", text("CampWar_NoWay"));
  if (_game.getCampSeason().isRestDay) {
    const double left = static_cast<double>(_game.getCampSeason().endMillis - world().serverMillis()) / 1000;
    const std::string time = CampWarGetTimeText(world(), std::max(0.0, left));
    const bool tooFar = found != _seat.ways.end() && way.steps == 0 && !_game.getHall().seat(place).home;
    setText("seat.way", tooFar
                            ? text("CampWar_TooFar")
                            : text("CampWar_Opens", Value::map({{"time", time.substr(time.find_first_not_of(' '))}})));
  }
  const CampWarArmy* army = _game.getTeamByIndex(_army);
  child("seat.leaves").setVisible(mayGo && army && army->state == CampWarTeamState::kSeated);
  setText("seat.btn_march.name", text(own ? "CampWar_Sit" : "CampWar_March"));
  view().child<Button>("seat.btn_march").setGray(!mayGo);
  view().child<Label>("seat.btn_march.name").setStyle(Skin::text("heading", mayGo ? Surface::Lit : Surface::Night));
}

/// Shows the reward under the seat, for the first camp that takes it.
void CampWarSingleMainMediator::onClickItem() {
  const auto item = world().config().row<"CampWarDynamic">(_game.getItem(_hall->getChosen()));
  popup(kRewardBoxView, {.title = text(item["Name"].view()),
                         .desc = text("CampWar_Found_First"),
                         .rewards = world().config().row<RewardRow>(item["Reward"].view()).content.read()});
}

double CampWarSingleMainMediator::leastHealth() const {
  return world().config().constant("GB_Rules")["MarchLeastHP"].number();
}

std::string CampWarSingleMainMediator::whyNoMarch() const {
  const int place = _hall->getChosen();
  const SeatHall::Seat& seat = _game.getHall().seat(place);
  const CampWarMapGrid& cell = _game.getMapGrid(place);
  const CampWarArmy* army = _game.getTeamByIndex(_army);
  const auto way = _seat.ways.find(std::to_string(_army));
  if (_game.getCampSeason().isRestDay) return text("CampWar_Dark");
  if (!army || army->heroes.empty()) return text("CampWar_Team_Empty");
  if (army->onTheWay()) return text("CampWar_Team_Marches");
  if (army->state == CampWarTeamState::kRecovers) return text("CampWar_Team_Ironed");
  if (army->health() < leastHealth()) return text("15252");
  if (seat.home) return text("CampWar_Home");
  if (army->state == CampWarTeamState::kSeated && army->at == place) return text("CampWar_Sits");
  // The server has not answered yet.
  if (_seat.ways.empty()) return text("Net_Waiting");
  if (way == _seat.ways.end() || !way->second.chance) return text("15251");
  if (cell.campId == _game.getMyCampId() && static_cast<int>(cell.armies.size()) >= seat.room)
    return text("CampWar_NoRoom");
  return {};
}

void CampWarSingleMainMediator::onClickMarch() {
  const int place = _hall->getChosen();
  if (place < 0) return;
  if (const std::string why = whyNoMarch(); !why.empty()) return showTip(why);
  get<Audio>().play("Se_Click_VS");
  _proposed = -1;
  _system.requestTeamGoMarch(_army, place, bind([this] { notifyWaiting("campwar_march"); }));
}

}  // namespace qel
