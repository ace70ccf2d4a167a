#include "qel/gameplay/home/view/HomeMediator.h"

#include "engine/Figure.h"
#include "engine/Pictures.h"
#include "engine/Place.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/CheckBox.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "qel/base/Events.h"
#include "qel/base/widgets/TopInfoWidget.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/team/TeamBook.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/home/view/PlayerInfoWidget.h"

namespace qel {

namespace {
constexpr float kHeroScale = 1.7f;
}

void HomeMediator::enterWithData() {
  bindWidget<PlayerInfoWidget>("info_panel");
  addWidget<TopInfoWidget>(view(),
                           {.title = "", .currencyInfo = {"IR_Power", "IR_Diamond", "IR_Gold"}, .btnHandler = {}});
  addEntrances(HomeEntrance::Place::Left, "left", "card");
  addEntrances(HomeEntrance::Place::Right, "right", "card");
  addEntrances(HomeEntrance::Place::Bottom, "bottom", "tab");
  addEntrances(HomeEntrance::Place::Main, "main", "play");
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &HomeMediator::refresh);
  refresh();
  notifyWaiting("enter_home_view");
}

void HomeMediator::addEntrances(HomeEntrance::Place place, std::string_view list, std::string_view pattern) {
  for (const HomeEntrance* entrance : get<HomeEntrances>().at(place)) {
    Node& node = child(list).add(child(pattern).clone());
    addEntrance(*entrance, node);
  }
}

void HomeMediator::addEntrance(const HomeEntrance& entrance, Node& node) {
  node.child<Label>(node.find("title") ? "title" : "name").setText(text(entrance.name));  // the large one has lines
  if (auto* icon = dynamic_cast<Sprite*>(node.find("icon")))
    icon->setPicture(Pictures::icon(entrance.icon));
  else if (auto* tab = dynamic_cast<Tab*>(&node))
    tab->setPicture(Pictures::icon(entrance.icon, 40));
  else
    static_cast<Button&>(node).setPicture(Pictures::icon(entrance.icon, 52));
  onTap(node, [this, &entrance] { enter(entrance); });
  setClickEnv("home." + entrance.id, node);
  if (entrance.hasNew)
    redPoint(node, [this, &entrance] { return SystemKeeper(world()).isUnlock(entrance.unlock) && entrance.hasNew(); });
  _refresh.push_back([this, &entrance, &node] {
    const bool open = SystemKeeper(world()).isUnlock(entrance.unlock).unlocked;
    node.setGray(!open);
    if (Node* lock = node.find("lock")) lock->setVisible(!open);
    if (entrance.subtitle)
      if (auto* label = dynamic_cast<Label*>(node.find("subtitle"))) label->setText(entrance.subtitle());
  });
}

void HomeMediator::enter(const HomeEntrance& entrance) {
  const auto unlock = SystemKeeper(world()).isUnlock(entrance.unlock);
  if (!unlock) return showTip(unlock.tip, 1.5f);
  entrance.open();
}

void HomeMediator::refresh() {
  for (const auto& refresh : _refresh) refresh();
  showHero();
}

void HomeMediator::showHero() {
  const Team& team = world().get<TeamBook>().activeTeam(TeamType::kMain);
  std::string id;
  for (const Team::Places& wave : team.getWaves())
    for (const auto& [place, hero] : wave)
      if (id.empty()) id = hero;
  const Hero* hero = world().get<HeroList>().getHeroById(id);
  if (id == _heroId || !hero) return;
  _heroId = id;
  if (_hero) _hero->remove();
  Place& place = view().child<Place>("backgroundBG");
  _hero = &place.make<Figure>(id, kHeroScale);
  _hero->setPosition(place.podium());
  _hero->play("stand", true);
  onTap("hero_btn", [this] { greet(); });
}

void HomeMediator::greet() {
  static constexpr const char* kAnswers[] = {"win", "skill1", "skill2", "skill3"};
  _hero->play(kAnswers[world().random().random(4) - 1]);
}

}  // namespace qel
