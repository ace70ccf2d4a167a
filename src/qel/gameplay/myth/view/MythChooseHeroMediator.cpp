/*
 * Lists the fighters on offer and passes the place of the invited one to the callback in `_data`.
 * A tap on a cell runs `invite`, which stores the place in `_index` and opens the details.
 * Confirming there sends an event that leads to `chosen`, which calls the callback, animates the
 * hero and closes the popup. Places count from 1 and the vectors from 0, so lookups subtract 1.
 * Once `_joins` is set, further invitations are ignored.
 */
#include "qel/gameplay/myth/view/MythChooseHeroMediator.h"

#include <algorithm>
#include <utility>

#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/Pictures.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/ScrollArrows.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/myth/model/MythEnemyRow.h"
#include "story/StoryAgent.h"
#include "story/StoryDirector.h"

namespace qel {
namespace {

bool isGuiding(const Actor& actor) { return actor.get<StoryDirector>().getGuideAgent().isGuiding(); }

}  // namespace

void MythChooseHeroMediator::enterWithData(const MythChoice& data) {
  _data = data;
  const GridElement* element = elementAt(GridPos::of(data.pos));
  if (!element) return close();
  for (const Value& id : element->record()["npcs"].items()) _heroes.push_back(id.text());
  _combats = readFields<std::vector<double>>(element->record()["combats"]);
  // Runs that began with an earlier server have no combat values.
  _combats.resize(_heroes.size());
  // A player whose own heroes have all joined is offered lent heroes in their place. A player who owns all heroes is
  // offered his own in place of lent ones.
  const bool lost = element->getType() == ElementType::KElementNpcCownedSel;
  // The first hero decides for the whole list. The check for an empty list has to come first,
  // because `front()` needs an element.
  const bool own = !_heroes.empty() &&
                   world().get<HeroList>().hasHero(world().config().row<MythEnemyRow>(_heroes.front()).inheritHero);
  _own = lost && own;
  setText("main.title.title", text(_own ? "MYTH_CHOOESE_TRAIN_HERO_TITLE" : "MYTH_CHOOESE_HERO_TITLE"));
  // If type and ownership agree, the element's own text fits. If they differ, the list holds the
  // substitutes: own heroes in place of lent ones, or lent ones in place of own.
  setText("main.title.desc", text(own == lost ? element->getStateEffect()["text"].view()
                                  : own       ? "Myth_Own_Desc"
                                              : "Myth_Strangers_Desc"));
  auto& list = view().child<ScrollView>("main.hero_list");
  for (std::size_t i = 0; i < _heroes.size(); ++i)
    fill(list.content().add(child("cell").clone()), static_cast<int>(i) + 1);
  // The width of three cells. Two heroes make the list 710 wide and five make it 1060, where the
  // others are reached by scrolling.
  constexpr float kThree = 3 * 350;
  // Fewer than three heroes stand in the middle.
  list.setSize({std::min(kThree, 350 * static_cast<float>(_heroes.size())) + 10, list.size().height});
  bindWidget<ScrollArrows>("edges", {&list, kThree});
  // The button's visibility is set once, but `onBack` asks about the tutorial again on each call,
  // as it is also reached in other ways.
  child("edges.btn_close").setVisible(!isGuiding(*this));
  onTap("edges.btn_close", &MythChooseHeroMediator::onBack);
  mapEvent(EVT_MYTH_CHOOSE_HERO_INDEX, &MythChooseHeroMediator::chosen);
  showAfterOpening("main.hero_list");
}

void MythChooseHeroMediator::didFinishEnterTransition() {
  MythCellMediator::didFinishEnterTransition();
  notifyWaiting("enter_myth_choose_hero_view");
}

void MythChooseHeroMediator::onTouchMaskLayer() {
  // Even with lent heroes this goes through `onBack`, so that a tutorial can keep the popup open.
  if (!_own) onBack();
}

void MythChooseHeroMediator::onBack() {
  if (!isGuiding(*this)) close();
}

void MythChooseHeroMediator::fill(Node& cell, int place) {
  const std::string& id = _heroes[static_cast<std::size_t>(place) - 1];
  const MythEnemyRow& row = world().config().row<MythEnemyRow>(id);
  Figure& figure = cell.child("hero_panel.hero").make<Figure>(row.battleModel, 1.52f);
  // The figure takes no touches itself; the tap handler is on the `hero_panel` around it.
  figure.setTouchable(false);
  figure.play("stand", true);
  cell.child<Sprite>("bg.names.herotype_icon").setPicture(Pictures::icon(row.type, 30));
  cell.child<Label>("bg.names.name_text").setText(_system.getMythHeroName(id));
  cell.child<Label>("bg.names.rare").setText(text("Rarity_" + std::to_string(row.rarity)));
  const double combat = _combats[static_cast<std::size_t>(place) - 1];
  // A value of 0 also stands for a missing one, which the resize in `enterWithData` filled in.
  cell.child("bg.combat").setVisible(combat > 0);
  cell.child<Label>("bg.combat.num").setText(GameStyle::amountText(static_cast<std::int64_t>(combat)));
  cell.child<Label>("bg.pos_text").setText(text(row.roleDesc));
  for (const char* part : {"inviteBtn", "hero_panel"}) onTap(cell.child(part), [this, place] { invite(place); });
}

void MythChooseHeroMediator::invite(int place) {
  const std::string& id = _heroes[static_cast<std::size_t>(place) - 1];
  if (!_data.choose || _joins) return;
  // A fighter who is already in the book can't join twice, so there is only a tip and `_index`
  // stays as it was.
  if (_system.getMythGame().getMythPlayer().getFighterBook().getFighterById(id))
    return showTip(text("MYTH_HAVE_GET_HERO_TIP"));
  // The place has to be stored before the details open, because `chosen` learns from it whom the
  // event means.
  _index = place;
  highlight(place, true);
  const double combat = _combats[static_cast<std::size_t>(place) - 1];
  // If the details close without an invitation, the hero leans back. After one he has to be left
  // alone, since `animateJoining` has taken him out of the panel where `highlight` looks for him.
  popup(kMythChooseHeroInfoView, {.heroId = id, .combat = combat}, [this, place](const None&) {
    if (!_joins) highlight(place, false);
  });
}

Node& MythChooseHeroMediator::cell(int place) const {
  // This works because `enterWithData` adds the cells in the order of their places, so the list's
  // content must hold nothing else before them.
  return *view().child<ScrollView>("main.hero_list").content().children()[static_cast<std::size_t>(place) - 1];
}

void MythChooseHeroMediator::highlight(int place, bool out) {
  constexpr float kLeans = 0.25f;
  Node& hero = cell(place).child("hero_panel.hero");
  // The texts below the heroes are hidden, because they would show behind the popup with the details.
  for (int other = 1; other <= static_cast<int>(_heroes.size()); ++other)
    for (const char* part : {"bg", "inviteBtn"}) cell(other).child(part).setVisible(!out);
  hero.run(together({rotateTo(kLeans, out ? 9.0f : 0.0f), scaleTo(kLeans, out ? 1.12f : 1.0f).eased(Ease::outBack)}));
}

/// Animates the hero who joins, then closes the popup.
void MythChooseHeroMediator::animateJoining(int place) {
  constexpr float kClimbs = 0.45f;
  constexpr int kInFront = 10;
  Node& hero = cell(place).child("hero_panel.hero");
  // The position is converted while the hero still hangs in his panel. Computed after the move, it
  // would be relative to the new parent and he would seem to jump.
  const Vec2 at = cell(place).fromWorld(hero.toWorld({0, 0}));
  hero.moveTo(cell(place), kInFront);
  // A lean from `highlight` may still be running and would compete with the new rotation and
  // scale.
  hero.setPosition(at).stopActions();
  hero.run(together({rotateTo(kClimbs / 2, 0), scaleTo(kClimbs, 1.25f), jumpBy(kClimbs, {0, -60}, 70, 1)}));
  after(kClimbs, [this] { close(); });
}

void MythChooseHeroMediator::chosen() {
  // The exchange comes last, so `_joins` is set only if there is a callback and a place. A second
  // event finds it true and returns, so the callback runs at most once.
  if (!_data.choose || _index == 0 || std::exchange(_joins, true)) return;
  _data.choose(_index);
  animateJoining(_index);
  notifyWaiting("myth_choose_hero_finish");
}

}  // namespace qel
