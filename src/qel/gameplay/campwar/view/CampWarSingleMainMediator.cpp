#include "qel/gameplay/campwar/view/CampWarSingleMainMediator.h"

#include <algorithm>
#include <cmath>

#include "config/ConfigReader.h"
#include "engine/Figure.h"
#include "engine/Pictures.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "legs/TimeUtil.h"
#include "qel/base/AlertView.h"
#include "qel/gameplay/campwar/api.h"
#include "qel/gameplay/campwar/view/CampWarHallWidget.h"
#include "qel/gameplay/campwar/view/CampWarViews.h"
#include "qel/gameplay/club/api.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/utils/Audio.h"

namespace qel {
namespace {

constexpr float kHeartbeat = 30;
constexpr double kWorthTaking = 0.125;  // of a full can: an hour
constexpr const char* kOil = "IR_GBMine";

}  // namespace

void CampWarSingleMainMediator::enterWithData() {
  onTap("btn_back", [this] { onBack(); });
  onTap("btn_take", [this] { _system.requestObtainReward(); });
  onTap("btn_near", [this] { _hall->setNear(!_hall->isNear()); });
  onTap("tools.btn_reports", [this] { _system.watchLastFight(); });
  onTap("tools.btn_notice", [this] {
    const std::string notice = _game.getGroupNotice()["notice"].text();
    popup(kAlertView, {.title = text("CampWar_CampNotice_Text"),
                       .content = notice.empty() ? text("CampWar_Notice_Default_Content") : notice,
                       .sureBtn = true});
  });
  onTap("tools.tech_btn", [this] { push(kCampWarTechPersonView); });
  onTap("scores", [this] { popup(kCampWarRankView); });
  onTap("help.btn_guide", [this] { popup(kCampWarDiagramView); });
  onTap("help.btn_letter", [this] { _system.writeMail(); });
  onTap("help.btn_rules", [this] { popup(kClubCampRuleView); });
  onTap("seat.btn_march", &CampWarSingleMainMediator::onClickMarch);
  onTap("army.btn_mend", [this] { _system.requestHpCure(_army); });
  onTap("army.btn_away", &CampWarSingleMainMediator::onClickAway);
  onTap("army.btn_auto", [this] { _system.requestAutoGBTeamup(); });
  redPoint("btn_take", [this] { return _game.getStored() >= kWorthTaking; });
  redPoint("tools.btn_reports", [this] { return _game.getNewReport() > 0; });
  redPoint("tools.tech_btn", [this] {
    const Value& price = _game.getPlayerTech().getBase(_game.getMember().base + 1)["Cost"].at(0);
    return price.isMap() && world().get<Bag>().count(price["id"].view()) >= price["amount"].at(0).integer();
  });
  _hall = &bindWidget<CampWarHallWidget>("map", {.game = &_game,
                                                 .touched = [this](int place) { choose(place); },
                                                 .onApplyMapData = [this] { _system.requestQueryCellSimpleInfo(); }});
  _hall->enter();
  mapEvent(EVT_CAMPWAR_CHANGED, &CampWarSingleMainMediator::refresh);
  every(1, [this] { tick(); });
  every(kHeartbeat, [this] { _system.heartbeat(); });
  refresh();
  if (_game.isOpen()) choose(firstChoice());
  notifyWaiting("enter_campwar_view");
}

const CampWarArmy* CampWarSingleMainMediator::army() const {
  for (const CampWarArmy& one : _game.getTeams())
    if (one.number == _army) return &one;
  return nullptr;
}

std::string CampWarSingleMainMediator::clock(std::int64_t until) const {
  return TimeUtil::formatTime("${M}:${SS}", std::max(0.0, std::ceil(static_cast<double>(until - world().serverMillis()) / 1000)));
}

std::string CampWarSingleMainMediator::stateOf(const CampWarArmy& army) const {
  if (army.heroes.empty()) return text("CampWar_State_Empty");
  switch (army.state) {
    case CampWarTeamState::kHome: return text("CampWar_State_Home");
    case CampWarTeamState::kSeated: return text("CampWar_State_Seat");
    case CampWarTeamState::kBack: return text("CampWar_State_Back", Value::map({{"time", clock(army.end)}}));
    default: return text("CampWar_State_March");
  }
}

void CampWarSingleMainMediator::refresh() {
  _hall->refresh();
  child("help.btn_letter").setVisible(!_game.getCampTitle().getTitleByRidAndGroupId(world().get<Player>().getRid()).empty());
  for (const auto& [id, camp] : _game.getCamps()) setText("scores." + id, std::to_string(camp.seats));
  const CampWarSeason& season = _game.getCampSeason();
  child("bell").setVisible(season.bellMillis > 0);
  setText("bell.time", world().get<TimeUtil>().remoteDate("%H:%M", season.bellMillis / 1000));
  view().child<Bar>("btn_take.stored").setPercent(static_cast<float>(100 * _game.getStored()));
  showArmies();
  showArmy();
  showSeat();
  refreshRedPoints();
}

/// Times run, and what was on its way arrives.
void CampWarSingleMainMediator::tick() {
  const bool due = std::any_of(_game.getTeams().begin(), _game.getTeams().end(), [this](const CampWarArmy& one) {
    return (one.onTheWay() || one.state == CampWarTeamState::kBack) && one.end < world().serverMillis();
  });
  if (due) return _system.heartbeat();
  showArmies();
}

void CampWarSingleMainMediator::showArmies() {
  Node& column = child("mine");
  if (column.children().size() != _game.getTeams().size()) {
    column.removeChildren();
    for (const CampWarArmy& one : _game.getTeams()) {
      Node& card = column.add(child("armyCard").clone());
      card.setName("team" + std::to_string(one.number));
      onTap(card, [this, number = one.number] { chooseArmy(number); });
      setClickEnv("campwar_main.team" + std::to_string(one.number) + "_btn", card);
    }
  }
  for (const CampWarArmy& one : _game.getTeams()) {
    Node& card = child("mine.team" + std::to_string(one.number));
    card.child<Label>("state").setText(stateOf(one));
    card.child<Bar>("health").setPercent(static_cast<float>(100 * one.health()));
    card.child("chosen").setVisible(one.number == _army);
    Node& head = card.child("head");
    if (head.customProperty() == one.hero) continue;
    head.removeChildren();
    head.setCustomProperty(one.hero);
    if (!one.hero.empty()) head.add(makePortrait(one.hero, 44)).setPosition(head.size().width / 2, head.size().height / 2);
  }
}

void CampWarSingleMainMediator::chooseArmy(int number) {
  _armyOpen = number != _army || !_armyOpen;
  _army = number;
  _hall->chooseArmy(world().get<Player>().getRid() + ":" + std::to_string(number));
  get<Audio>().play("Se_Click_Common_Tab");
  showArmies();
  showArmy();
  showSeat();
}

/// What may be done with the chosen army.
void CampWarSingleMainMediator::showArmy() {
  const CampWarArmy* one = army();
  child("army").setVisible(_armyOpen && one);
  if (!one) return;
  const bool home = one->state == CampWarTeamState::kHome;
  setText("army.name", text("CampWar_Team", Value::map({{"num", one->number}})));
  setText("army.oil", std::to_string(world().get<Bag>().count(kOil)));
  child("army.btn_mend").setVisible(!one->onTheWay() && one->health() < 0.995);
  child("army.btn_auto").setVisible(home);
  child("army.btn_away").setVisible(!home);
  setText("army.btn_away", text(one->state == CampWarTeamState::kBack     ? "CampWar_RIGHT_NOW"
                                : one->state == CampWarTeamState::kSeated ? "CampWar_Call"
                                                                          : "CampWar_RETREAT"));
}

void CampWarSingleMainMediator::onClickAway() {
  if (const CampWarArmy* one = army()) _system.requestQueryTakeAwayTeam(_army, one->state == CampWarTeamState::kBack);
}

int CampWarSingleMainMediator::firstChoice() const {
  const SeatHall& hall = _game.getHall();
  const SeatHall::Owners owners = _game.getOwners();
  const int camp = _game.getMyCamp(), home = hall.homeOf(camp);
  const auto steps = [&](int place) { return hall.way(owners, camp, home, place).size(); };
  if (const int target = _game.getTarget(); target >= 0 && steps(target) > 0) return target;
  int nearest = home;
  for (int place = 0; place < static_cast<int>(owners.size()); ++place)
    if (owners[static_cast<std::size_t>(place)] != camp && steps(place) > 0 &&
        (nearest == home || steps(place) < steps(nearest)))
      nearest = place;
  return nearest;
}

void CampWarSingleMainMediator::choose(int place) {
  if (!_game.isOpen()) return;
  _hall->choose(place);
  _ways.clear();
  showSeat();
  _system.requestQueryCellInfo(place, bind([this, place](std::map<std::string, CampWarWay> ways) {
                                 if (_hall->getChosen() != place) return;
                                 _ways = std::move(ways);
                                 showSeat();
                               }));
}

void CampWarSingleMainMediator::showSeat() {
  const int place = _hall->getChosen();
  child("seat").setVisible(place >= 0);
  if (place < 0) return;
  const SeatHall::Seat& seat = _game.getHall().seat(place);
  const CampWarMapGrid& cell = _game.getMapGrid(place);
  setText("seat.name", _game.getGridNameByPos(place));
  const std::string camp = std::to_string(SeatHall::campOf(cell.campId));
  child("seat.crest").setVisible(!cell.campId.empty());
  if (!cell.campId.empty()) view().child<Sprite>("seat.crest").setPicture(Pictures::icon("camp" + camp, 28));
  const std::string owner = world().config().getDataByNameIdAndKey("Group", cell.campId, "Name").text();
  setText("seat.owner", text(cell.campId.empty() ? "CampWar_Free" : owner));
  child("seat.shows").setVisible(!seat.shows.empty());
  child("seat.pays").setVisible(!seat.shows.empty());
  if (!seat.shows.empty()) {
    view().child<Sprite>("seat.shows").setPicture(Pictures::icon(seat.shows, 26));
    setText("seat.pays", text("CampWar_PerHour", Value::map({{"num", seat.amount}})));
  }
  const auto found = _ways.find(std::to_string(_army));
  const CampWarWay way = found == _ways.end() ? CampWarWay{} : found->second;
  const bool own = cell.campId == _game.getMyCampId();
  const bool mayGo = way.chance > 0 && !seat.home && !_game.getCampSeason().dark;
  child("seat.shield").setVisible(mayGo && !own);
  child("seat.chance").setVisible(mayGo && !own);
  if (way.chance) setText("seat.chance", text("CampWar_Chance_" + std::to_string(way.chance)));
  setText("seat.way", way.steps ? text("CampWar_Way", Value::map({{"num", way.steps}, {"time", TimeUtil::formatTime("${M}:${SS}", way.steps * world().config().constant("GB_Rules")["StepSeconds"].number())}}))
                                : std::string());
  setText("seat.btn_march", text(own ? "CampWar_Sit" : "CampWar_March"));
  view().child<Button>("seat.btn_march").setGray(!mayGo);
}

void CampWarSingleMainMediator::onClickMarch() {
  if (_hall->getChosen() < 0) return;
  const auto way = _ways.find(std::to_string(_army));
  if (_game.getCampSeason().dark) return showTip(text("CampWar_Dark"));
  const int place = _hall->getChosen();
  if (way == _ways.end() || !way->second.chance || _game.getHall().seat(place).home) return showTip(text("15251"));
  get<Audio>().play("Se_Click_VS");
  _system.requestTeamGoMarch(_army, place, bind([this](const Value&) {
                               _ways.clear();
                               notifyWaiting("campwar_march");
                             }));
}

}  // namespace qel
