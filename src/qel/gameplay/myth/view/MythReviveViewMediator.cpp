/*
 * Lets the player pick heroes from a sorted list, up to a limit, and sends the choice to
 * MythSystem. enterWithData builds one cell per hero; a tap on a cell runs onTouchHero, which
 * updates _chosen, then redraws that cell and the title. The confirm button sends the chosen ids,
 * and the popup stays open until EVT_MYTH_REVIVE_SUCC arrives. Whether a hero can be picked
 * depends on the fighter that fighterOf finds for it in the current run.
 */
#include "qel/gameplay/myth/view/MythReviveViewMediator.h"

#include <algorithm>

#include "engine/Figure.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Panel.h"
#include "engine/widgets/ScrollView.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/PriceGuard.h"
#include "qel/gameplay/common/StarRow.h"
#include "qel/gameplay/develop/HeroSystem.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/utils/Audio.h"

namespace qel {

void MythReviveViewMediator::enterWithData(const MythRevive& data) {
  _data = data;
  for (const auto& [id, hero] : world().get<HeroList>().getHeros()) _heroes.push_back(hero.get());
  // Higher rarity comes first, whatever the combat value; combat decides only between equal
  // rarities, and full ties keep the order of the hero list.
  std::ranges::stable_sort(_heroes, [](const Hero* a, const Hero* b) {
    return a->getRareity() != b->getRareity() ? a->getRareity() > b->getRareity() : a->getCombat() > b->getCombat();
  });
  Node& list = view().child<ScrollView>("main.list").content();
  for (const Hero* hero : _heroes) fill(list.add(child("onecell").clone()), *hero);
  onTap("main.sureBtn", &MythReviveViewMediator::onClickSure);
  PriceGuard::cover(client(), view().child<Button>("main.sureBtn"))
      .setPrice({{std::string(CurrencyIdKind::kDiamond), data.price}});
  mapEvent(EVT_MYTH_REVIVE_SUCC, [this](const Value&) {
    showTip(text("MYTH_NEW_REVIVE_HERO_SUCC"));
    close();
  });
  refresh();
}

// Searches the fighters for the one whose config names this hero. Null means that the hero has no
// fighter in the run, and isLocked then leaves it free to choose.
const MythFighter* MythReviveViewMediator::fighterOf(const Hero& hero) const {
  for (const auto& [id, fighter] : _system.getMythGame().getMythPlayer().getFighterBook().getFightersMap())
    if (fighter->getConfig()["InheritHero"].view() == hero.getId()) return fighter.get();
  return nullptr;
}

/// Fighters who are not defeated can't be chosen, nor can the chief, who is revived anyway.
bool MythReviveViewMediator::isLocked(const Hero& hero) const {
  const MythFighter* fighter = fighterOf(hero);
  return fighter && (fighter->getHp() > 0 || fighter->getIsChief());
}

int MythReviveViewMediator::limit() const {
  // With reviveNum 3 but only two unlocked heroes the limit is 2, so the player isn't asked for a
  // third choice that can't be made.
  const auto free = std::ranges::count_if(_heroes, [this](const Hero* hero) { return !isLocked(*hero); });
  return std::min(static_cast<int>(free), _data.reviveNum);
}

bool MythReviveViewMediator::isChosen(const std::string& id) const {
  return std::ranges::find(_chosen, id) != _chosen.end();
}

void MythReviveViewMediator::fill(Node& cell, const Hero& hero) {
  Node& place = cell.child("figure");
  // fill runs again after each accepted tap. The fixed parts and the tap handler are made only the
  // first time; otherwise figures would pile up in the cell.
  if (place.children().empty()) {
    place.make<Figure>(hero.getModelId(), 0.69f).setTouchable(false);
    cell.child<Label>("rare").setText(text("Rarity_" + std::to_string(hero.getRareity())));
    cell.child<Label>("info.name").setText(text(hero.getConfig()["Name"].view()));
    cell.child<Label>("info.numbers.fight_num")
        .setText(GameStyle::amountText(static_cast<std::int64_t>(hero.getCombat())));
    GameStyle::setQualityText(cell.child<Label>("info.name"), get<HeroSystem>().getHeroName(hero.getId()).colorIndex);
    showStars(cell.child("info.numbers.panel_star"), hero.getStar(), hero.getStar(), 11);
    onTap(cell, [this, &hero, &cell] { onTouchHero(hero, cell); });
  }
  const bool chosen = isChosen(hero.getId()), locked = isLocked(hero);
  const MythFighter* fighter = fighterOf(hero);
  cell.child("img_mask").setVisible(locked);
  cell.child("img_select").setVisible(chosen);
  // An unlocked hero with a fighter is a defeated one, so this mark tells him from heroes who
  // aren't in the run. It gives way to the selection mark.
  cell.child("img_hp0").setVisible(!chosen && !locked && fighter);
  cell.child<Panel>("info").setLook(chosen ? "plum flat" : "night flat");
}

void MythReviveViewMediator::refresh() {
  const int left = std::max(0, limit() - static_cast<int>(_chosen.size()));
  setText("main.title.text", text(left > 0 ? "MYTH_REVIVE_CAN_CHOOSE_TEXT" : "MYTH_REVIVE_CAN_CHOOSE_TEXT1",
                                  Value::map({{"num", left}, {"max", _data.reviveNum}})));
}

void MythReviveViewMediator::onTouchHero(const Hero& hero, Node& cell) {
  const bool chosen = isChosen(hero.getId());
  // A chosen hero skips this check, so a full selection can still be undone. The check comes
  // before the lock, so at the limit a locked hero gets this tip too.
  if (!chosen && static_cast<int>(_chosen.size()) >= limit()) return showTip(text("MYTH_CUE_HERO_CANT_CHOOSE_TIP1"));
  if (isLocked(hero)) return showTip(text("MYTH_CUE_HERO_CANT_CHOOSE_TIP"));
  if (chosen)
    std::erase(_chosen, hero.getId());
  else
    _chosen.push_back(hero.getId()), get<Audio>().play("Se_Click_Common_Selected");
  fill(cell, hero);
  refresh();
  // `chosen` still holds the state before the tap: true means that the hero has just been
  // deselected.
  if (fighterOf(hero)) showTip(text(chosen ? "MYTH_CHOOSE_DIE_HERO_TIP2" : "MYTH_CHOOSE_DIE_HERO_TIP1"));
}

void MythReviveViewMediator::onClickSure() {
  auto revive = bind([this] {
    // The ids are sent in the order of the list, not in the order of the taps.
    std::vector<std::string> inOrder;
    for (const Hero* hero : _heroes)
      if (isChosen(hero->getId())) inOrder.push_back(hero->getId());
    _system.revive(_data.type, inOrder);
  });
  // A full selection is sent at once, as is an empty one when the limit is 0. With fewer heroes
  // than possible the player is asked first.
  if (static_cast<int>(_chosen.size()) >= limit()) return revive();
  popup(kMythCommonNoticeView, {.title = text("MYTH_NEW_TIP1"),
                                .showStr = text("MYTH_CAN_CHOOSE_HERO_CONTINUE"),
                                .surBtnName = text("MYTH_GAME_SURE"),
                                .cancelBtnName = text("MYTH_GAME_CANCEL"),
                                .sureBtnCallback = revive});
}

}  // namespace qel
