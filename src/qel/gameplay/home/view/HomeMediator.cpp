#include "qel/gameplay/home/view/HomeMediator.h"

#include <algorithm>
#include <utility>

#include "common/Utf8.h"
#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Backdrop.h"
#include "engine/Layout.h"
#include "qel/base/Events.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/gameplay/common/FittingFigure.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/team/TeamBook.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/develop/model/unlock/UnlockSystemRow.h"
#include "qel/gameplay/home/controller/NewFunctions.h"
#include "qel/gameplay/home/view/EntranceWidget.h"
#include "qel/gameplay/home/view/MoreEntrancesMediator.h"
#include "qel/gameplay/home/view/PlayerInfoWidget.h"
#include "qel/gameplay/home/view/StatusWidget.h"
#include "qel/gameplay/home/view/SystemPromptWidget.h"
#include "qel/gameplay/setting/api.h"
#include "qel/gameplay/setting/model/PlayerLooks.h"
#include "qel/gameplay/stage/model/Stages.h"
#include "qel/utils/Movements.h"

namespace qel {

namespace {

// The height of the hero on the podium, in design pixels.
constexpr float kHeroHeight = 330;
constexpr float kLargestScale = 1.9f;
// Seconds between two heroes who cross the background.
constexpr float kBetweenPassers = 16;
constexpr int kGreetings = 4;
// How many locked entrances are shown.
constexpr std::size_t kNextDoors = 3;

}  // namespace

void HomeMediator::enterWithData() {
  bindWidget<PlayerInfoWidget>("info_panel");
  bindWidget<StatusWidget>("status");
  bindWidget<SystemPromptWidget>("prompt");
  addWidget<TopInfoWidget>(view(),
                           {.title = "", .currencyInfo = {"IR_Power", "IR_Diamond", "IR_Gold"}, .btnHandler = {}});
  showEntrances();
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &HomeMediator::showEntrances);
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &HomeMediator::showNextLocked);
  showNextLocked();
  onTap("hero_btn", &HomeMediator::greet);
  mapEvent(EVT_CHANGEHEBG_SUCC, &HomeMediator::showPlace);
  showPlace();
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &HomeMediator::showHero);
  showHero();
  every(kBetweenPassers, [this] { letSomebodyPass(); });
  notifyWaiting("enter_home_view");
}

void HomeMediator::didFinishLaunching() {
  qel::adjustLayout(view());
  Movements::slideIn(child("info_panel"), {0, 100});
  Movements::slideIn(child("status"), {0, 60}, 0.06f);
  Movements::dropIn(child("left"), 0.1f);
  Movements::dropIn(child("guest"), 0.1f);
  Movements::dropIn(child("right"), 0.1f);
  Movements::slideIn(child("bottom"), {0, -110}, 0.16f);
  Movements::slideIn(child("main"), {300, 0}, 0.22f);
  after(0.8f, [this] { welcome(); });
  const auto board = std::ranges::find(_more, get<HomeEntrances>().openBoard, &HomeEntrance::id);
  board != _more.end() ? board->open() : tellNews();
}

void HomeMediator::resumeWithData(const Payload&) {
  for (EntranceWidget* entrance : _entrances) entrance->refresh();
  showNextLocked();
  showHero();
  tellNews();
  notifyWaiting("enter_home_view");
}

std::string HomeMediator::getMusicId() const { return get<SettingSystem>().getCurBGMusicId(); }

/// Shows the entrances anew when some have come or gone, for example because an activity has begun.
void HomeMediator::showEntrances() {
  struct Row {
    HomeEntrance::Place place;
    const char* list;
    const char* pattern;
    std::size_t room;
  };
  constexpr Row kRows[] = {{HomeEntrance::Place::Left, "left", "card", 4},
                           {HomeEntrance::Place::Right, "right", "card", 6},
                           {HomeEntrance::Place::Bottom, "bottom", "tab", 7},
                           {HomeEntrance::Place::Main, "main", "play", 1},
                           {HomeEntrance::Place::Guest, "guest", "card", 1}};
  std::vector<const HomeEntrance*> now;
  for (const Row& row : kRows)
    for (const HomeEntrance* entrance : entrancesAt(row.place)) now.push_back(entrance);
  if (now == _shown) return;
  _shown = std::move(now);
  for (EntranceWidget* entrance : _entrances) dispose(*entrance);
  _entrances.clear();
  // Kept until the end of this function, because one of these entrances may have been tapped just now.
  const std::list<HomeEntrance> before = std::exchange(_more, {});
  for (const Row& row : kRows) {
    child(row.list).removeChildren();
    addEntrances(row.place, row.list, row.pattern, row.room);
  }
  notifyWaiting("new_home_doors");
}

/// Every entrance has its place from the first day on, locked or open, so that the player always finds it there. Those
/// that come and go stand behind the others.
std::vector<const HomeEntrance*> HomeMediator::entrancesAt(HomeEntrance::Place place) const {
  std::vector<const HomeEntrance*> all = get<HomeEntrances>().at(place);
  std::ranges::stable_partition(all, [](const HomeEntrance* entrance) { return !entrance->shown; });
  return all;
}

/// When a function is unlocked, to sort by. What a won point unlocks comes before what a level unlocks.
std::pair<int, std::string> HomeMediator::opensAt(const std::string& function) const {
  return {SystemKeeper(world()).isUnlock(function).level,
          world().config().row<UnlockSystemRow>(function).condition["STAGE"].text()};
}

/// For a "More" entrance with only locked ones behind it, the function that is unlocked first; "" when one is open.
std::string HomeMediator::firstToOpen(const std::vector<const HomeEntrance*>& entrances) const {
  const auto isOpen = [this](const HomeEntrance* entrance) {
    return SystemKeeper(world()).isUnlock(entrance->unlock).unlocked;
  };
  if (std::ranges::any_of(entrances, isOpen)) return {};
  return (*std::ranges::min_element(entrances, {}, [this](const auto* one) { return opensAt(one->unlock); }))->unlock;
}

void HomeMediator::addEntrances(HomeEntrance::Place place, std::string_view list, std::string_view pattern,
                                std::size_t room) {
  const FoldedEntrances entrances = foldEntrances(entrancesAt(place), room);
  for (const HomeEntrance* entrance : entrances.shown) addEntrance(*entrance, list, pattern);
  if (entrances.folded.empty()) return;
  const std::string id = std::string(list) + "_more", name = "Home_More_" + std::string(list);
  _more.push_back({.id = id,
                   .icon = place == HomeEntrance::Place::Right ? "gala" : "book",
                   .name = name,
                   .unlock = firstToOpen(entrances.folded),
                   .open =
                       [this, id, name, folded = entrances.folded] {
                         get<HomeEntrances>().openBoard = id;
                         popup(kMoreEntrancesView, {name, folded}, [this](const None&) {
                           get<HomeEntrances>().openBoard.clear();
                           tellNews();
                         });
                       },
                   .hasNew =
                       [this, folded = entrances.folded] {
                         return std::ranges::any_of(folded, [this](const HomeEntrance* entrance) {
                           return get<HomeEntrances>().hasNew(*entrance);
                         });
                       },
                   .subtitle = {},
                   .bubble =
                       [this, folded = entrances.folded] {
                         for (const HomeEntrance* entrance : folded)
                           if (entrance->bubble && SystemKeeper(world()).isUnlock(entrance->unlock))
                             if (std::string waiting = entrance->bubble(); !waiting.empty()) return waiting;
                         return std::string();
                       }});
  addEntrance(_more.back(), list, pattern);
  // For tutorials, "More" opens the folded entrance at once.
  for (const HomeEntrance* entrance : entrances.folded)
    setClickEnv("home." + entrance->id + "_btn", _entrances.back()->view(),
                [this, entrance] { get<HomeEntrances>().enter(*entrance); });
}

void HomeMediator::addEntrance(const HomeEntrance& entrance, std::string_view list, std::string_view pattern) {
  Node& view = child(list).add(child(pattern).clone());
  view.setName(entrance.id);
  _entrances.push_back(&bindWidget<EntranceWidget>(view, {&entrance}));
}

/// Of the locked entrances only those are shown that are unlocked next, so that the player doesn't see a wall of locks.
/// The others keep their place.
void HomeMediator::showNextLocked() {
  std::vector<EntranceWidget*> closed;
  for (EntranceWidget* door : _entrances) {
    door->view().setOpacity(255).setTouchable(true);
    if (!SystemKeeper(world()).isUnlock(door->entrance().unlock)) closed.push_back(door);
  }
  std::ranges::stable_sort(closed, {}, [this](const auto* door) { return opensAt(door->entrance().unlock); });
  for (std::size_t i = kNextDoors; i < closed.size(); ++i) closed[i]->view().setOpacity(0).setTouchable(false);
}

/// Announces what was unlocked since the player was here last. The entrances to it then swell a few times.
void HomeMediator::tellNews() {
  if (client().scene().popups().getViewCount() > 0) return;
  get<NewFunctions>().tell(bind([this](const std::string& function) {
    for (EntranceWidget* entrance : _entrances)
      if (entrance->entrance().unlock == function) entrance->view().run(repeat(swell(0.5f), 4));
  }));
}

/// Shows the background that the player has chosen.
void HomeMediator::showPlace() {
  const std::string name = PlayerLooks(world()).getBackground();
  auto& shown = view().child<Backdrop>("backgroundBG");
  if (name.empty() || shown.scenery() == name) return;
  shown.replaceBy(name);
  _hero = nullptr;
  _heroId.clear();
  showHero();
}

void HomeMediator::showHero() {
  const Team& team = world().get<TeamBook>().activeTeam(TeamType::kMain);
  std::string id;
  for (const Team::Places& wave : team.getWaves())
    for (const auto& [place, hero] : wave)
      if (id.empty()) id = hero;
  if (id == _heroId || !world().get<HeroList>().getHeroById(id)) return;
  _heroId = id;
  if (_hero) _hero->remove();
  Backdrop& place = view().child<Backdrop>("backgroundBG");
  _hero = &place.add(fittingFigure(id, kHeroHeight, kLargestScale));
  // In front of the heroes who cross the background.
  _hero->setPosition(place.podium()).setZ(1);
  _hero->play("stand", true);
}

void HomeMediator::welcome() {
  const bool knowsTheWay = world().get<Stages>().isPass("M01P01");
  const std::string which = knowsTheWay ? std::to_string(world().random().random(kGreetings)) : "New";
  perform("win", text("Home_Greeting" + which, Value::map({{"name", world().get<Player>().getNickName()}})));
}

/// Answers a tap on the hero with an animation and a line.
void HomeMediator::greet() {
  static constexpr const char* kAnswers[] = {"win", "skill1", "skill2", "skill3"};
  const char* answer = kAnswers[world().random().random(4) - 1];
  const Value& lines = world().config().constant("DrawCard_Bubble")[_heroId];
  const int line = lines.empty() ? 0 : world().random().random(static_cast<int>(lines.size())) - 1;
  perform(answer, lines.empty() ? "" : text(lines.at(static_cast<std::size_t>(line)).text()));
}

void HomeMediator::perform(std::string_view trick, std::string_view line) {
  if (!_hero) return;
  _hero->play(trick);
  setText("bubble.text", line);
  child("bubble").setVisible(!line.empty());
  // Seconds to look up, and to read.
  const float seconds = 2 + 0.08f * static_cast<float>(utf8Length(line));
  _performance = client().stage().scheduler().after(seconds, bind([this] {
                                                      child("bubble").setVisible(false);
                                                      if (_hero) _hero->play("stand", true);
                                                    }));
}

/// Lets one of the player's other heroes cross the background.
void HomeMediator::letSomebodyPass() {
  // Design pixels a second.
  constexpr float kScale = 0.62f, kSpeed = 95;
  std::vector<std::string> others;
  for (const auto& [id, hero] : world().get<HeroList>().getHeros())
    if (id != _heroId) others.push_back(id);
  if (others.empty() || !view().shown()) return;
  Backdrop& place = view().child<Backdrop>("backgroundBG");
  const bool rightward = world().random().random(2) == 1;
  const auto who = static_cast<std::size_t>(world().random().random(static_cast<int>(others.size())) - 1);
  Figure& passer = place.make<Figure>(others[who], kScale);
  const float start = rightward ? 0 : place.size().width, way = place.size().width;
  passer.setPosition(start, place.horizon() - 12).setScale({rightward ? 1.0f : -1.0f, 1});
  passer.play("run", true);
  passer.setSpeed(0.6f);
  passer.run(sequence({moveBy(way / kSpeed, {rightward ? way : -way, 0}), removeSelf()}));
}

}  // namespace qel
