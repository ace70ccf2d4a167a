#include "qel/gameplay/home/view/HomeMediator.h"

#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/Layout.h"
#include "engine/LayoutRules.h"
#include "engine/Pictures.h"
#include "engine/Place.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/CheckBox.h"
#include "engine/widgets/Label.h"
#include "qel/base/Events.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/base/widgets/TopInfoWidget.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/team/TeamBook.h"
#include "qel/gameplay/home/controller/NewFunctions.h"
#include "qel/gameplay/home/view/EntranceWidget.h"
#include "qel/gameplay/home/view/PlayerInfoWidget.h"
#include "qel/gameplay/home/view/StatusWidget.h"
#include "qel/gameplay/setting/api.h"
#include "qel/gameplay/setting/model/PlayerLooks.h"
#include "qel/utils/Movements.h"

namespace qel {

namespace {

constexpr float kHeroHeight = 330;  // on the podium, in design pixels
constexpr float kLargestScale = 1.9f;
constexpr float kBubbleSeconds = 3;

}  // namespace

void HomeMediator::enterWithData() {
  bindWidget<PlayerInfoWidget>("info_panel");
  bindWidget<StatusWidget>("status");
  addWidget<TopInfoWidget>(view(),
                           {.title = "", .currencyInfo = {"IR_Power", "IR_Diamond", "IR_Gold"}, .btnHandler = {}});
  addEntrances(HomeEntrance::Place::Left, "left", "card", 4);
  addEntrances(HomeEntrance::Place::Right, "right", "card", 6);
  addEntrances(HomeEntrance::Place::Bottom, "bottom", "tab", 7);
  addEntrances(HomeEntrance::Place::Main, "main", "play", 1);
  onTap("hero_btn", &HomeMediator::greet);
  mapEvent(EVT_CHANGEHEBG_SUCC, &HomeMediator::showPlace);
  showPlace();
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &HomeMediator::showHero);
  showHero();
  notifyWaiting("enter_home_view");
}

void HomeMediator::didFinishLaunching() {
  qel::adjustLayout(view());
  Movements::slideIn(child("info_panel"), {0, 100});
  Movements::slideIn(child("status"), {0, 60}, 0.06f);
  Movements::dropIn(child("left"), 0.1f);
  Movements::dropIn(child("right"), 0.1f);
  Movements::slideIn(child("bottom"), {0, -110}, 0.16f);
  Movements::slideIn(child("main"), {300, 0}, 0.22f);
  tellNews();
}

void HomeMediator::resumeWithData(const Payload&) {
  for (EntranceWidget* entrance : _entrances) entrance->refresh();
  showHero();
  tellNews();
}

void HomeMediator::addEntrances(HomeEntrance::Place place, std::string_view list, std::string_view pattern,
                                std::size_t room) {
  FoldedEntrances entrances = foldEntrances(get<HomeEntrances>().at(place), room);
  for (const HomeEntrance* entrance : entrances.shown)
    _entrances.push_back(&bindWidget<EntranceWidget>(child(list).add(child(pattern).clone()), {entrance}));
  if (!entrances.folded.empty()) addMore(list, pattern, std::move(entrances.folded));
}

void HomeMediator::addMore(std::string_view list, std::string_view pattern, std::vector<const HomeEntrance*> folded) {
  Node& more = child(list).add(child(pattern).clone());
  more.setName("more").child<Label>("name").setText(text("Home_More"));
  if (auto* tab = dynamic_cast<Tab*>(&more)) tab->setPicture(Pictures::icon("book", 40));
  if (auto* button = dynamic_cast<Button*>(&more)) button->setPicture(Pictures::icon("book", 52));
  redPoint(more, [this, folded] {
    return std::any_of(folded.begin(), folded.end(),
                       [this](const HomeEntrance* entrance) { return get<HomeEntrances>().hasNew(*entrance); });
  });
  onTap(more, [this, folded] { popup(kMoreEntrancesView, {folded}); });
}

/// What has opened since the player was here last; its entrance then waves.
void HomeMediator::tellNews() {
  if (client().scene().popups().getViewCount() > 0) return;
  get<NewFunctions>().tellAll(bind([this](const std::string& function) {
    for (EntranceWidget* entrance : _entrances)
      if (entrance->entrance().unlock == function) entrance->view().run(repeat(swell(0.5f), 4));
  }));
}

/// What the player has chosen to look out on.
void HomeMediator::showPlace() {
  const std::string name = PlayerLooks(world()).getBackground();
  Node& old = child("backgroundBG");
  if (name.empty() || static_cast<Place&>(old).place() == name) return;
  auto place = std::make_unique<Place>(name, Place::View::Home);
  place->setName("backgroundBG")
      .setLayoutRules(old.layoutRules() ? std::make_shared<LayoutRules>(*old.layoutRules()) : nullptr);
  place->setAnchor(old.anchor()).setPosition(old.position()).setSize(old.size());
  old.remove();
  view().add(std::move(place), -1);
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
  Place& place = view().child<Place>("backgroundBG");
  const float natural = std::max(Figure(id).height(), 1.0f);
  _hero = &place.make<Figure>(id, std::min(kHeroHeight / natural, kLargestScale));
  _hero->setPosition(place.podium());
  _hero->play("stand", true);
}

/// A tap is answered with a trick, and with a word.
void HomeMediator::greet() {
  static constexpr const char* kAnswers[] = {"win", "skill1", "skill2", "skill3"};
  if (!_hero) return;
  _hero->play(kAnswers[world().random().random(4) - 1]);
  const Value& lines = world().config().constant("DrawCard_Bubble")[_heroId];
  if (lines.empty()) return;
  const auto line = static_cast<std::size_t>(world().random().random(static_cast<int>(lines.size())) - 1);
  setText("bubble.text", text(lines.at(line).text()));
  child("bubble").setVisible(true);
  after(kBubbleSeconds, [this, greeting = ++_greetings] {
    if (greeting == _greetings) child("bubble").setVisible(false);
  });
}

// --- more

void MoreEntrancesMediator::enterWithData(const MoreEntrances& data) {
  for (const HomeEntrance* entrance : data.entrances)
    bindWidget<EntranceWidget>(child("main.list.items").add(child("card").clone()), {entrance});
}

}  // namespace qel
