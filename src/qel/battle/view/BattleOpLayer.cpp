#include "qel/battle/view/BattleOpLayer.h"

#include <algorithm>

#include "engine/Design.h"
#include "engine/Skin.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Panel.h"
#include "qel/battle/core/BattleRules.h"
#include "qel/battle/view/BattleNumbers.h"

namespace qel {

namespace {

// Pixels between two panels, from the left edge to the first one, and for all of them in the narrowest window.
constexpr float kGap = 6, kFirst = 114, kRoom = 1020;
constexpr float kPanelHeight = RolePlusWidget::kHeight;
constexpr float kSignHeight = 30;
// The height of the first hero card, below the combo's count, and the step to the next card, in pixels.
constexpr float kHeroes = 456, kHeroStep = 94;

/// On wide screens what stands at the left edge moves towards the cards, by so many pixels.
float leftEdge(Size screen) { return (screen.width - kDesign.width) / 2 * 0.4f; }

}  // namespace

BattleOpLayer::BattleOpLayer(Listener listener) : _listener(std::move(listener)) {
  _energy = &make<BattleEnergyBar>();
  _energy->setName("energy");
  _bar = &make<ComboProgressBar>();
  _bar->setName("combo_bar").setZ(5);
  _sign = &make<Panel>("night flat");
  _sign->setName("sign").setTouchable(false).setZ(6).setVisible(false);
  _words = &_sign->make<Label>("", Skin::text("heading 18"));
  _others = &make<Button>("", Button::Style::Quiet);
  _others->setSign("swap");
  _others->setName("btn_heroes").setSize({56, 46}).setZ(8).setVisible(false);
  keep(_others->tapped().connect([this] { _listener.otherHeroes(); }));
}

Node& BattleOpLayer::setSize(Size size) {
  Node::setSize({size.width, kDesign.height});
  _energy->setPosition(leftEdge(size), 0);
  _bar->setPosition(size.width / 2, kPanelHeight + 67);
  _sign->setPosition(size.width / 2, kPanelHeight + 35);
  _words->setFit({size.width - 2 * kFirst, kSignHeight});
  placePanels();
  return *this;
}

float BattleOpLayer::panelWidths() const {
  float widths = 0;
  for (const RolePlusWidget* panel : _panels) widths += panel->size().width;
  return widths;
}

/// Panels keep their places when heroes fall. If there is too little room, panels of fallen heroes get narrower.
void BattleOpLayer::placePanels() {
  const float room = kRoom + size().width - kDesign.width, gaps = kGap * static_cast<float>(_panels.size());
  if (panelWidths() + gaps > room)
    for (RolePlusWidget* panel : _panels) panel->makeRoom();
  _placedWidths = panelWidths();
  const float all = _placedWidths + gaps, scale = std::min(1.0f, room / all);
  float x = kFirst + (room - all * scale) / 2;
  for (RolePlusWidget* panel : _panels) {
    panel->setScale(scale).setPosition(x, 0);
    x += (panel->size().width + kGap) * scale;
  }
}

Vec2 BattleOpLayer::heroPlace(int place) const {
  return {56 + leftEdge(size()), kHeroes - kHeroStep * static_cast<float>(place - 1)};
}

void BattleOpLayer::say(std::string_view words) {
  _sign->setVisible(!words.empty());
  if (words.empty() || _words->text() == words) return;
  _words->setText(words);
  _sign->setSize({_words->size().width + 36, kSignHeight});
  _words->setPosition(_sign->size().width / 2, kSignHeight / 2 + 1);
}

bool BattleOpLayer::isDealing() const {
  return std::ranges::any_of(_panels, [](const RolePlusWidget* panel) { return panel->isDealing(); });
}

bool BattleOpLayer::isCardHeld() const {
  return std::ranges::any_of(_panels, [](const RolePlusWidget* panel) { return panel->isCardHeld(); });
}

RolePlusWidget* BattleOpLayer::panel(std::string_view role) {
  for (RolePlusWidget* panel : _panels)
    if (panel->roleId() == role) return panel;
  return nullptr;
}

Node* BattleOpLayer::control(std::string_view role, std::string_view name) {
  if (name == "hero") {
    for (HeroCardWidget* hero : _heroes)
      if (hero->card().id == role) return hero;
    return nullptr;
  }
  RolePlusWidget* owner = panel(role);
  return owner ? owner->control(name) : nullptr;
}

void BattleOpLayer::refresh(const BattleModel& battle, const BattlePlayerModel& player) {
  // During the rival's combo waiting cards aren't subtracted, because only an interruption costs energy then.
  const BattlePlayerModel* acting = battle.comboPlayer();
  const double energy = acting && acting != &player ? player.energy(battle.time) : energyLeft(battle, player);
  _energy->show(std::max(0.0, energy) / 1000, player.energyCapacity / 1000);
  refreshPanels(battle, player);
  refreshHeroes(battle, player);
  const BattlePlayerModel::Combo& combo = player.combo;
  const bool open = battle.phase == BattleModel::Phase::Fighting && combo.running && !_passive && _showsBar &&
                    combo.barLength > 0 && whyNoMore(battle, player) == WhyNot::Nothing;
  if (open)
    _bar->show(placeOnBar(battle, player, battle.tapTime()), combo.barLength);
  else
    _bar->hide();
}

void BattleOpLayer::refreshPanels(const BattleModel& battle, const BattlePlayerModel& player) {
  const bool cardsFirst = hasCardToPlay(battle, player);
  const std::vector<int> recipes = _marksRecipes ? recipesToMark(battle, player) : std::vector<int>();
  for (const BattleRoleModel& role : battle.roles()) {
    if (role.owner != player.id) continue;
    RolePlusWidget* own = panel(role.id);
    if (!own && role.standing()) own = addPanel(battle, role);
    if (own)
      own->refresh({.battle = battle,
                    .player = player,
                    .role = role,
                    .watched = _passive,
                    .asked = _asked,
                    .cardsFirst = cardsFirst,
                    .recipes = recipes});
  }
  if (panelWidths() == _placedWidths) return;
  placePanels();
  for (RolePlusWidget* panel : _panels) panel->protectCards();
}

/// Adds a panel, if need be in place of a fallen hero's. Null if there is no room at all.
RolePlusWidget* BattleOpLayer::addPanel(const BattleModel& battle, const BattleRoleModel& role) {
  if (std::ssize(_panels) >= kMostPanels) {
    const auto fallen = std::ranges::find_if(
        _panels, [&](const RolePlusWidget* panel) { return !battle.role(panel->roleId())->standing(); });
    if (fallen == _panels.end()) return nullptr;
    // A removed panel doesn't hear when the finger goes, so the info that it has opened is closed here.
    if ((*fallen)->isCardHeld()) _listener.panel.explain((*fallen)->roleId(), {});
    (*fallen)->remove();
    _panels.erase(fallen);
  }
  RolePlusWidget& added = make<RolePlusWidget>(role, _listener.panel);
  _panels.push_back(&added);
  std::ranges::stable_sort(_panels, [&](const RolePlusWidget* a, const RolePlusWidget* b) {
    return battle.role(a->roleId())->cell < battle.role(b->roleId())->cell;
  });
  for (std::size_t i = 0; i < _panels.size(); ++i) _panels[i]->setName("panel" + std::to_string(i + 1));
  placePanels();
  return &added;
}

void BattleOpLayer::refreshHeroes(const BattleModel& battle, const BattlePlayerModel& player) {
  std::vector<std::string> heroIds;
  for (const record::HeroCard& card : player.heroCards) heroIds.push_back(card.id);
  if (heroIds != _heroIds) {
    _heroIds = heroIds;
    // A finger may be dragging one of the old cards.
    if (!_heroes.empty()) _listener.hero.canceled();
    for (HeroCardWidget* hero : _heroes) hero->remove();
    _heroes.clear();
    for (std::size_t i = 0; i < player.heroCards.size(); ++i) {
      if (player.heroCards[i].id.empty()) continue;
      HeroCardWidget& hero = make<HeroCardWidget>(player.heroCards[i], static_cast<int>(i) + 1, _listener.hero);
      hero.setZ(8);
      _heroes.push_back(&hero);
    }
  }
  for (HeroCardWidget* hero : _heroes) {
    // The size of the window may have changed.
    hero->setHome(heroPlace(hero->place()));
    hero->setTouchable(!_passive);
  }
  _others->setVisible(!_passive && !_heroes.empty() && player.heroesLeft > 0 && player.heroChances > 0);
  _others->setPosition(heroPlace(static_cast<int>(player.heroCards.size()) + 1) + Vec2{0, 22});
  const double wait = std::max(0.0, player.heroCooldownEnds - battle.time);
  const bool possible = !_passive && whyNotHero(battle, player) == WhyNot::Nothing;
  for (HeroCardWidget* hero : _heroes) hero->show(static_cast<float>(wait / rules::kSpawnCooldown), possible);
}

void BattleOpLayer::keepClear(BattleNumbers& numbers) const {
  for (const HeroCardWidget* hero : _heroes) {
    // Where the card belongs, not where it is carried: otherwise it would push numbers about the stage.
    const Vec2 home = heroPlace(hero->place()), half{hero->size().width / 2, hero->size().height / 2};
    numbers.giveWay(numbers.areaBetween(toWorld(home - half), toWorld(home + half)));
  }
}

}  // namespace qel
