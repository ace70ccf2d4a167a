#include "qel/battle/view/BattleOpLayer.h"

#include <algorithm>

#include "engine/Skin.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Panel.h"
#include "qel/battle/core/BattleRules.h"

namespace qel {

namespace {

constexpr std::size_t kMostPanels = 6;
constexpr float kGap = 6, kFirst = 114, kRoom = 1020;
// Height of the front of the stage.
constexpr float kFront = 132;
constexpr float kSignHeight = 30;
// Who waits, below the count of a combo.
constexpr float kHeroes = 456, kHeroStep = 94;

}  // namespace

BattleOpLayer::BattleOpLayer(Listener listener) : _listener(std::move(listener)) {
  _energy = &make<BattleEnergyBar>();
  _energy->setName("energy");
  _bar = &make<ComboProgressBar>();
  _bar->setName("combo_bar").setZ(5);
  _sign = &make<Panel>("night flat");
  _sign->setName("sign").setTouchable(false).setZ(6).setVisible(false);
  _words = &_sign->make<Label>("", Skin::text("heading 18"));
  _others = &make<Button>("", Button::Rank::Quiet);
  _others->setSign("swap");
  _others->setName("btn_heroes").setSize({56, 46}).setZ(8).setVisible(false);
  keep(_others->tapped().connect([this] { _listener.otherHeroes(); }));
}

Node& BattleOpLayer::setSize(Size size) {
  Node::setSize({size.width, 640});
  _energy->setPosition((size.width - 1136) / 2 * 0.4f, 0);
  _bar->setPosition(size.width / 2, kFront + 67);
  _sign->setPosition(size.width / 2, kFront + 35);
  _words->setFit({size.width - 2 * kFirst, kSignHeight});
  placePanels();
  return *this;
}

/// Panels stay where they are while heroes fall; whoever comes takes the place of the one whose cell it takes.
void BattleOpLayer::placePanels() {
  const auto widths = [this] {
    _panelWidths = 0;
    for (const RolePlusWidget* panel : _panels) _panelWidths += panel->size().width;
    return _panelWidths + kGap * static_cast<float>(_panels.size());
  };
  const float room = kRoom + size().width - 1136;
  if (widths() > room)
    for (RolePlusWidget* panel : _panels) panel->makeRoom();
  const float all = widths(), scale = std::min(1.0f, room / all);
  float x = kFirst + (room - all * scale) / 2;
  for (RolePlusWidget* panel : _panels) {
    panel->setScale(scale).setPosition(x, 0);
    x += (panel->size().width + kGap) * scale;
  }
}

Vec2 BattleOpLayer::heroPlace(int place) const {
  return {56 + (size().width - 1136) / 2 * 0.4f, kHeroes - kHeroStep * static_cast<float>(place - 1)};
}

void BattleOpLayer::say(std::string_view words) {
  _sign->setVisible(!words.empty());
  if (words.empty() || _words->text() == words) return;
  _words->setText(words);
  _sign->setSize({_words->size().width + 36, kSignHeight});
  _words->setPosition(_sign->size().width / 2, kSignHeight / 2 + 1);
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
  _energy->show(std::max(0.0, lightLeft(battle, player)) / 1000, player.energyCapacity / 1000);
  refreshPanels(battle, player);
  refreshHeroes(battle, player);
  const BattlePlayerModel::Combo& combo = player.combo;
  const bool open = battle.phase == BattleModel::Phase::Fighting && combo.running && !_passive && _showsBar &&
                    combo.barEnd > combo.barStart && whyNoMore(battle, player) == WhyNot::Nothing;
  const double elapsed = battle.tapTime() - combo.barStart;
  // Where it waits there is no hurry: once gold has gone by, a new bar would tell nothing.
  const bool tells = !battle.barWaits || _bar->visible() || elapsed < rules::kPerfectTo;
  if (open && tells)
    _bar->show(elapsed, combo.barEnd - combo.barStart);
  else
    _bar->hide();
}

void BattleOpLayer::refreshPanels(const BattleModel& battle, const BattlePlayerModel& player) {
  const bool cardsFirst = hasCardToPlay(battle, player);
  const std::vector<int> recipes = _marksRecipes ? recipesToMark(battle, player) : std::vector<int>();
  for (const BattleRoleModel& role : battle.roles()) {
    if (role.owner != player.id) continue;
    RolePlusWidget* own = panel(role.id);
    if (!own && !role.standing()) continue;
    if (!own) {
      if (_panels.size() >= kMostPanels) {
        const auto fallen = std::ranges::find_if(
            _panels, [&](const RolePlusWidget* panel) { return !battle.role(panel->roleId())->standing(); });
        if (fallen == _panels.end()) continue;
        (*fallen)->remove();
        _panels.erase(fallen);
      }
      own = &make<RolePlusWidget>(role, _listener.panel);
      _panels.push_back(own);
      std::ranges::stable_sort(_panels, [&](const RolePlusWidget* a, const RolePlusWidget* b) {
        return battle.role(a->roleId())->cell < battle.role(b->roleId())->cell;
      });
      for (std::size_t i = 0; i < _panels.size(); ++i) _panels[i]->setName("panel" + std::to_string(i + 1));
      placePanels();
    }
    own->refresh(battle, player, role,
                 {.watched = _passive, .asked = _asked, .cardsFirst = cardsFirst, .recipes = recipes});
  }
  float widths = 0;
  for (const RolePlusWidget* panel : _panels) widths += panel->size().width;
  if (widths == _panelWidths) return;
  placePanels();
  for (RolePlusWidget* panel : _panels) panel->restCards();
}

void BattleOpLayer::refreshHeroes(const BattleModel& battle, const BattlePlayerModel& player) {
  std::vector<std::string> waiting;
  for (const record::HeroCard& card : player.heroCards) waiting.push_back(card.id);
  if (waiting != _waiting) {
    _waiting = waiting;
    // One may be under the finger.
    if (!_heroes.empty()) _listener.hero.canceled();
    for (HeroCardWidget* hero : _heroes) hero->remove();
    _heroes.clear();
    for (std::size_t i = 0; i < player.heroCards.size(); ++i) {
      if (player.heroCards[i].id.empty()) continue;
      HeroCardWidget& hero = make<HeroCardWidget>(player.heroCards[i], static_cast<int>(i) + 1, _listener.hero);
      // Who watches calls nobody.
      hero.setZ(8).setTouchable(!_passive);
      hero.setHome(heroPlace(hero.place()));
      _heroes.push_back(&hero);
    }
  }
  // The window may have changed.
  for (HeroCardWidget* hero : _heroes) hero->setHome(heroPlace(hero->place()));
  _others->setVisible(!_passive && !_heroes.empty() && player.heroesLeft > 0 && player.heroChances > 0);
  _others->setPosition(heroPlace(static_cast<int>(player.heroCards.size()) + 1) + Vec2{0, 22});
  const double wait = std::max(0.0, player.heroCooldownEnds - battle.time);
  const bool possible = !_passive && whyNotHero(battle, player) == WhyNot::Nothing;
  for (HeroCardWidget* hero : _heroes) hero->show(static_cast<float>(wait / rules::kSpawnCooldown), possible);
}

}  // namespace qel
