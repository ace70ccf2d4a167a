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
constexpr float kBetweenCrossings = 16;
constexpr int kGreetings = 4;
// The most locked entrances that are shown.
constexpr std::size_t kMostLocked = 3;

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
  onTap("hero_btn", &HomeMediator::answerTap);
  mapEvent(EVT_CHANGEHEBG_SUCC, &HomeMediator::showBackground);
  showBackground();
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &HomeMediator::showHero);
  showHero();
  every(kBetweenCrossings, [this] { letHeroCrossBackground(); });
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
  after(0.8f, [this] { greetPlayer(); });
  const auto openMore = std::ranges::find(_more, get<HomeEntrances>().openMoreId, &HomeEntrance::id);
  openMore != _more.end() ? openMore->open() : tellNews();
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
  // Destroyed only at the end of this function, because a tap on one of these entrances may have led here.
  const std::list<HomeEntrance> before = std::exchange(_more, {});
  for (const Row& row : kRows) {
    child(row.list).removeChildren();
    addEntrances(row.place, row.list, row.pattern, row.room);
  }
  notifyWaiting("new_home_doors");
}

/// The entrances of one edge in their order. A locked entrance has its place, too, so that no other entrance moves when
/// it is unlocked. Entrances that are only there for some time come last.
std::vector<const HomeEntrance*> HomeMediator::entrancesAt(HomeEntrance::Place place) const {
  std::vector<const HomeEntrance*> all = get<HomeEntrances>().at(place);
  std::ranges::stable_partition(all, [](const HomeEntrance* entrance) { return !entrance->shown; });
  return all;
}

/// A key that sorts functions by when they are unlocked: first those that a won point of the Play unlocks, then those
/// that need a level.
std::pair<int, std::string> HomeMediator::unlockOrder(const std::string& function) const {
  return {SystemKeeper(world()).isUnlock(function).level,
          world().config().row<UnlockSystemRow>(function).condition["STAGE"].text()};
}

/// The function that is unlocked first, if all these entrances are locked; "" if any of them is open. The entrance
/// "More" is locked as long as this function is.
std::string HomeMediator::firstToUnlock(const std::vector<const HomeEntrance*>& entrances) const {
  const auto isOpen = [this](const HomeEntrance* entrance) {
    return SystemKeeper(world()).isUnlock(entrance->unlock).unlocked;
  };
  if (std::ranges::any_of(entrances, isOpen)) return {};
  return (*std::ranges::min_element(entrances, {}, [this](const auto* one) { return unlockOrder(one->unlock); }))
      ->unlock;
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
                   .unlock = firstToUnlock(entrances.folded),
                   .open =
                       [this, id, name, folded = entrances.folded] {
                         get<HomeEntrances>().openMoreId = id;
                         popup(kMoreEntrancesView, {name, folded}, [this](const None&) {
                           get<HomeEntrances>().openMoreId.clear();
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
  // When a tutorial points at an entrance behind "More", a tap on "More" opens that entrance at once.
  for (const HomeEntrance* entrance : entrances.folded)
    setClickEnv("home." + entrance->id + "_btn", _entrances.back()->view(),
                [this, entrance] { get<HomeEntrances>().enter(*entrance); });
}

void HomeMediator::addEntrance(const HomeEntrance& entrance, std::string_view list, std::string_view pattern) {
  Node& view = child(list).add(child(pattern).clone());
  view.setName(entrance.id);
  _entrances.push_back(&bindWidget<EntranceWidget>(view, {&entrance}));
}

/// Shows only those of the locked entrances that are unlocked next, so that the screen isn't full of locks. The others
/// are invisible, but keep their place.
void HomeMediator::showNextLocked() {
  std::vector<EntranceWidget*> closed;
  for (EntranceWidget* entrance : _entrances) {
    entrance->view().setOpacity(255).setTouchable(true);
    if (!SystemKeeper(world()).isUnlock(entrance->entrance().unlock)) closed.push_back(entrance);
  }
  std::ranges::stable_sort(closed, {},
                           [this](const auto* entrance) { return unlockOrder(entrance->entrance().unlock); });
  for (std::size_t i = kMostLocked; i < closed.size(); ++i) closed[i]->view().setOpacity(0).setTouchable(false);
}

/// Announces the functions that were unlocked since the player was here last. Their entrances then swell a few times.
void HomeMediator::tellNews() {
  if (client().scene().popups().getViewCount() > 0) return;
  get<NewFunctions>().tell(bind([this](const std::string& function) {
    for (EntranceWidget* entrance : _entrances)
      if (entrance->entrance().unlock == function) entrance->view().run(repeat(swell(0.5f), 4));
  }));
}

/// Shows the background that the player has chosen.
void HomeMediator::showBackground() {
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
  // The hero stands in front of the heroes who cross the background.
  _hero->setPosition(place.podium()).setZ(1);
  _hero->play("stand", true);
}

void HomeMediator::greetPlayer() {
  const bool hasWonAFight = world().get<Stages>().isPass("M01P01");
  const std::string which = hasWonAFight ? std::to_string(world().random().random(kGreetings)) : "New";
  perform("win", text("Home_Greeting" + which, Value::map({{"name", world().get<Player>().getNickName()}})));
}

/// Answers a tap on the hero with an animation and a line.
void HomeMediator::answerTap() {
  static constexpr const char* kAnswers[] = {"win", "skill1", "skill2", "skill3"};
  const char* answer = kAnswers[world().random().random(4) - 1];
  const Value& lines = world().config().constant("DrawCard_Bubble")[_heroId];
  const int line = lines.empty() ? 0 : world().random().random(static_cast<int>(lines.size())) - 1;
  perform(answer, lines.empty() ? "" : text(lines.at(static_cast<std::size_t>(line)).text()));
}

void HomeMediator::perform(std::string_view animation, std::string_view line) {
  if (!_hero) return;
  _hero->play(animation);
  setText("bubble.text", line);
  child("bubble").setVisible(!line.empty());
  // Two seconds, and more for a longer text.
  const float seconds = 2 + 0.08f * static_cast<float>(utf8Length(line));
  _performance = client().stage().scheduler().after(seconds, bind([this] {
                                                      child("bubble").setVisible(false);
                                                      if (_hero) _hero->play("stand", true);
                                                    }));
}

/// Lets one of the player's other heroes cross the background.
void HomeMediator::letHeroCrossBackground() {
  // The size of the figure, and its speed in design pixels a second.
  constexpr float kScale = 0.62f, kSpeed = 95;
  std::vector<std::string> others;
  for (const auto& [id, hero] : world().get<HeroList>().getHeros())
    if (id != _heroId) others.push_back(id);
  if (others.empty() || !view().shown()) return;
  Backdrop& place = view().child<Backdrop>("backgroundBG");
  const bool rightward = world().random().random(2) == 1;
  const auto who = static_cast<std::size_t>(world().random().random(static_cast<int>(others.size())) - 1);
  Figure& figure = place.make<Figure>(others[who], kScale);
  const float start = rightward ? 0 : place.size().width, way = place.size().width;
  figure.setPosition(start, place.horizon() - 12).setScale({rightward ? 1.0f : -1.0f, 1});
  figure.play("run", true);
  figure.setSpeed(0.6f);
  figure.run(sequence({moveBy(way / kSpeed, {rightward ? way : -way, 0}), removeSelf()}));
}

}  // namespace qel
