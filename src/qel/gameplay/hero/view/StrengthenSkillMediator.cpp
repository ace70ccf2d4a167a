/*
 * Shows a hero's skills as a row of tiles and raises or unlocks the selected one, or raises
 * several at once. `_slots` and `_tiles` run in parallel, and `_selected` is a place in them that
 * counts from 1. showSkills draws the tiles, select moves the choice and redraws the info and the
 * offer, and showOffer turns one SkillOffer into the texts, prices and buttons below. The up
 * buttons send requests; the events that follow lead to onRisen or animateRisenSkills, which
 * compare the new levels with those kept in `_levels`.
 */
#include "qel/gameplay/hero/view/StrengthenSkillMediator.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Hold.h"
#include "engine/Pictures.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Cell.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/SkillCardWidget.h"
#include "qel/base/Events.h"
#include "qel/base/widgets/TextFloatWidget.h"
#include "qel/gameplay/common/CombatChangeWidget.h"
#include "qel/gameplay/common/CostWidget.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/PriceGuard.h"
#include "qel/gameplay/develop/BagSystem.h"
#include "qel/gameplay/develop/DevelopSystem.h"
#include "qel/gameplay/develop/Events.h"
#include "qel/gameplay/develop/HeroSystem.h"
#include "qel/gameplay/develop/SkillSystem.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/GrowthStep.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/hero/Hero.h"
#include "qel/gameplay/develop/model/hero/HeroGrowth.h"
#include "qel/gameplay/develop/model/skill/Skill.h"
#include "qel/gameplay/develop/model/skill/SkillAdvice.h"
#include "qel/gameplay/develop/model/skill/SkillPrototype.h"
#include "qel/gameplay/develop/model/skill/SkillRow.h"
#include "qel/gameplay/hero/view/HeroStageWidget.h"
#include "qel/gameplay/hero/view/SkillPointWidget.h"
#include "qel/gameplay/hero/view/SkillTexts.h"
#include "qel/utils/Audio.h"
#include "qel/utils/LocalStorage.h"
#include "qel/utils/Movements.h"
#include "story/widgets/WeakGuideWidget.h"

namespace qel {

namespace {

using Can = SkillOffer::Can;

// The key and values in local storage for which side of a skill's card the player wants to see: the icon, or the card
// as it looks in battle. The stored word names the side that is hidden.
constexpr const char* kCardSide = "SkilCardShowState";
constexpr const char* kShowsBattleCard = "Strengthen";
constexpr const char* kShowsHeadCard = "Battle";

}  // namespace

// The tiles have to exist before refreshView, which fills and selects them. Each one is a copy of
// the node "skill", and its handlers keep the place and look up the hero when they are tapped, so
// the tiles stay when the hero changes.
void StrengthenSkillMediator::setupView() {
  _slots = get<SkillSystem>().getSkillShowList();
  Node& row = child("skills");
  for (int place = 1; place <= static_cast<int>(_slots.size()); ++place) {
    Node& tile = row.add(child("skill").clone());
    tile.setVisible(true).setName("skillpanel" + std::to_string(place));
    onTap(tile.child("item"), [this, place] {
      // The selection comes first, so that slot() below means the tapped skill.
      select(place);
      const std::string id = get<SkillSystem>().getSkillShowData(heroId(), slot()).skillId;
      screen().getHeroShowWidget().runBehavioralAction(world().config().row<SkillRow>(id).anima);
    });
    keep(onHold(tile.child("item"), [this, place] {
      select(place);
      openDetails();
    }));
    _tiles.push_back(&tile);
  }
  _points = &bindWidget<CostWidget>("costs.points");
  _gold = &bindWidget<CostWidget>("costs.gold");
  auto& skillPoints = bindWidget<SkillPointWidget>("costs.tricks");
  setClickEnv("strengthen.skill_points", skillPoints.child("btn_add"));
  onTap("info.btn_info", &StrengthenSkillMediator::openDetails);
  onTap("info.card", &StrengthenSkillMediator::flipCard);
  onTap("foot.btn_up", &StrengthenSkillMediator::onClickUp);
  // The button that has unlocked the skill now raises it. It ignores the next taps, which were not meant for that.
  mapEvent<SkillChanged>(EVT_HEROSKILLUNLOCK_SUCC,
                         [this](const SkillChanged&) { client().stage().protect(child("foot.btn_up")); });
  onTap("foot.btn_all", &StrengthenSkillMediator::onClickAll);
  // showOffer writes the reason into "limit" before it disables the button, so a refused tap can
  // repeat that text.
  keep(view().child<Button>("foot.btn_up").refused().connect([this] { showTip(label("limit").text()); }));
  setClickEnv("strengthen.skill_up", "foot.btn_up");
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &StrengthenSkillMediator::showOffer);
  // With more skill points, more skills may get red points.
  mapEvent(EVT_BUYSKILLPOINT_SUCC, &StrengthenSkillMediator::showSkills);
  for (const auto& event : {EVT_HEROSKILLUP_SUCC, EVT_HEROSKILLUNLOCK_SUCC})
    mapEvent<SkillChanged>(event, [this](const SkillChanged& risen) {
      if (risen.heroId == heroId()) onRisen(risen.slotId);
    });
  mapEvent<HeroChanged>(EVT_HEROSKILLQUICKUP_SUCC, [this](const HeroChanged& risen) {
    if (risen.heroId == heroId()) animateRisenSkills();
  });
  refreshView();
  notifyWaiting("enter_skill_view");
}

void StrengthenSkillMediator::refreshView() {
  // The tiles come first, as this also stores the hero's levels in `_levels`. The selected place
  // stays, so changing the hero keeps the same tile chosen.
  showSkills();
  select(_selected);
}

void StrengthenSkillMediator::choose(const std::string& slotId) {
  const auto found = std::ranges::find(_slots, slotId);
  if (found != _slots.end()) select(static_cast<int>(found - _slots.begin()) + 1);
}

void StrengthenSkillMediator::select(int place) {
  // The place is stored before showInfo and showOffer run, because both work on the selected slot.
  _selected = place;
  for (std::size_t i = 0; i < _tiles.size(); ++i)
    _tiles[i]->child<Cell>("item").setChosen(static_cast<int>(i) + 1 == place);
  showInfo();
  showOffer();
}

void StrengthenSkillMediator::showSkills() {
  const SkillAdvice advice = get<HeroSystem>().adviseSkills(heroId());
  for (std::size_t i = 0; i < _slots.size(); ++i) {
    const SkillShowData skill = get<SkillSystem>().getSkillShowData(heroId(), _slots[i]);
    Cell& cell = _tiles[i]->child<Cell>("item");
    showSkillIcon(cell, skill);
    const Skill* own = get<SkillSystem>().getSkillBySlotId(heroId(), _slots[i]);
    cell.setLocked(own && own->getLockState() == SkillLockState::kLock);
    // The level stands beside the icon, because the icon has a sign of its own in that corner.
    cell.setCount("");
    _tiles[i]->child<Label>("name").setText(skill.name);
    _tiles[i]->child<Label>("level").setText(skill.level > 0 ? std::to_string(skill.level) : "");
    // The advice may have fewer entries than there are slots; the missing ones count as no mark.
    cell.setRedPoint(i < advice.slots.size() && advice.slots[i]);
    // Whoever wants to know how far a skill has risen must read `_levels` before this line
    // overwrites it.
    _levels[_slots[i]] = skill.level;
  }
}

void StrengthenSkillMediator::showInfo() {
  const SkillShowData skill = get<SkillSystem>().getSkillShowData(heroId(), slot());
  setText("info.name", skill.name);
  setText("info.type", skill.skillTypeStr);
  // A skill that is still at level 0 is introduced here as level 1, while its tile shows no
  // number.
  setText("info.level", text("Hero_LevelNum", Value::map({{"level", std::max(skill.level, 1)}})));
  showSkillTexts(*this, child("info.texts"), skill);
  showCard(skill);
}

void StrengthenSkillMediator::showCard(const SkillShowData& skill) {
  const SkillRow& config = world().config().row<SkillRow>(skill.skillId);
  const auto cost = config.cost;
  // A skill without a cost has no battle side and shows its icon whatever is stored. A stored text
  // other than kShowsBattleCard also means the icon.
  const bool battle = cost > 0 && client().storage().text(kCardSide) == kShowsBattleCard;
  auto& head = view().child<Cell>("info.card.head");
  showSkillIcon(head, skill);
  head.setLocked(false);
  head.setCount("");
  head.setVisible(!battle);
  child("info.card.battle").setVisible(battle);
  auto& card = view().child<SkillCardWidget>("info.card.battle");
  card.setPicture(Pictures::get(config.icon));
  card.setCost(std::max(cost, 1));
}

void StrengthenSkillMediator::flipCard() {
  get<Audio>().play("Se_Click_Common_Tab");
  const bool battle = client().storage().text(kCardSide) == kShowsBattleCard;
  client().storage().set(kCardSide, battle ? kShowsHeadCard : kShowsBattleCard);
  Node& card = child("info.card");
  // A flip that is still running is dropped first. The card narrows to a width of 0, is redrawn
  // there, where the change can't be seen, and widens again; showCard reads the side stored above.
  card.stopActions();
  card.run(sequence({scaleTo(0.1f, Vec2{0, 1}),
                     call([this] { showCard(get<SkillSystem>().getSkillShowData(heroId(), slot())); }),
                     scaleTo(0.16f, Vec2{1, 1}).eased(Ease::outBack)}));
}

int StrengthenSkillMediator::levelsPerTap() const {
  return skillLevelsPerTap(world().config().constant("Hero_SkillUpUnlock"), get<DevelopSystem>().getPlayerLevel());
}

SkillOffer StrengthenSkillMediator::offer() const {
  const Hero* shown = hero();
  return shown ? SkillOffer::of(world(), *shown, slot()) : SkillOffer{};
}

void StrengthenSkillMediator::showOffer() {
  if (!hero()) return;
  const SkillOffer now = offer();
  // The button for several skills stays when the selected skill can't rise for now, because
  // another one might.
  const bool open = now.can == Can::LevelUp || now.can == Can::Nothing;
  child("costs").setVisible(now.can == Can::LevelUp);
  child("limit").setVisible(now.can != Can::LevelUp);
  child("info.finished").setVisible(now.can == Can::Finished);
  setText("limit", now.can == Can::WaitForStar ? text("Strenghten_SkillText8", Value::map({{"star", now.star}}))
                   : now.can == Can::Finished  ? text("Hero_SkillFinished")
                   : now.can == Can::Unlock    ? text("Strenghten_SkillText3")
                                               : whyNoHigher());
  for (const Amount& cost : now.step.costs)
    (cost.id == CurrencyIdKind::kGold ? _gold : _points)->setCost({.id = cost.id, .amount = cost.amount});

  const int perTap = levelsPerTap();
  child("foot.btn_all").setVisible(open);
  setText("foot.btn_all.what", text("SkillOneKeyUp", Value::map({{"num", perTap}})));
  // quickSkills plans for the whole hero, so these costs don't depend on the selection. An empty
  // plan hides the prices and grays the button, which can still be tapped.
  const Amounts all = HeroGrowth(world()).quickSkills(*hero(), perTap).costs;
  child("foot.btn_all.costs").setVisible(!all.empty());
  for (const Amount& cost : all)
    CostWidget::show(client(),
                     child(cost.id == CurrencyIdKind::kGold ? "foot.btn_all.costs.gold" : "foot.btn_all.costs.points"),
                     {.id = cost.id, .amount = cost.amount});
  child("foot").setVisible(now.can != Can::WaitForStar && now.can != Can::Finished);
  view().child<Button>("foot.btn_up").setEnabled(now.can != Can::Nothing);
  // Gray buttons can still be tapped and say what is missing.
  child("foot.btn_up").setGray(now.can == Can::LevelUp && !now.step.possible(world().get<Bag>()));
  // Taps in quick succession may buy single levels only, because the price of the next ten is far higher.
  PriceGuard::cover(client(), view().child<Button>("foot.btn_all")).letRepeat(perTap == 1);
  PriceGuard& guard = PriceGuard::cover(client(), view().child<Button>("foot.btn_up"));
  // Repeated taps are let through only when the offer is for a single level. The guard gets the
  // price as well, and an unlock, which is free, passes an empty one.
  guard.letRepeat(now.levels == 1);
  guard.setPrice(now.can == Can::LevelUp ? now.step.costs : Amounts());
  child("foot.btn_all").setGray(all.empty());
  setText("foot.btn_up", now.can == Can::Unlock ? text("Hero_SkillUnlock")
                                                : text("Hero_SkillUp_SuccessiveUp", Value::map({{"num", now.levels}})));
  child("foot.btn_up.news").setVisible(now.can == Can::Unlock);
  child("foot.btn_all.news").setVisible(get<HeroSystem>().adviseSkills(heroId()).levelUp);
}

/// Opens the details of the selected skill. This also happens by itself after an unlock, so a tap beside the details
/// may be meant for another skill: then that skill is selected.
void StrengthenSkillMediator::openDetails() {
  // When the details were closed by a tap beside them, the place of that tap is compared with each
  // tile, and the first tile that contains it is tapped in turn.
  popup(kSkillShowTipView, {heroId(), _slots, _selected}, [this](const SkillShowTipLeft& left) {
    if (!left.isBeside) return;
    for (Node* tile : _tiles)
      if (tile->child("item").worldBounds().contains(client().stage().lastTap().at)) return tile->child("item").tap();
  });
}

void StrengthenSkillMediator::onClickUp() {
  // The offer is worked out anew, since the goods or the level may have changed after the last
  // drawing.
  const SkillOffer now = offer();
  if (now.can == Can::Unlock) return get<HeroSystem>().requestUnLockHeroSkill(heroId(), slot());
  if (now.can != Can::LevelUp) return;
  const Amounts& costs = now.step.costs;
  // A lack of skill points leads to the button beside them. Another shortage goes through
  // checkCostEnough, and the request is sent only when that succeeds.
  const auto missing = world().get<Bag>().shortage(costs);
  if (missing && missing->id == CurrencyIdKind::kSkillPoint) return view().child("costs.tricks.btn_add").tap();
  if (!get<BagSystem>().checkCostEnough(costs, Shortage::Source)) return;
  get<HeroSystem>().requestHeroSkillUp(heroId(), slot(), now.levels);
}

/// Why no skill can go higher: the hero's level has to rise first, or, when that can't, the player's.
std::string StrengthenSkillMediator::whyNoHigher() const {
  // With a limit of 40, a hero at 40 waits for the player, and one at 35 only for his own next
  // level.
  const bool waitsForPlayer = hero()->getLevel() >= HeroGrowth(world()).levelLimit(false);
  return text(waitsForPlayer ? "Hero_TricksWaitForYou" : "Strenghten_SkillText6",
              Value::map({{"level", hero()->getLevel()}}));
}

void StrengthenSkillMediator::onClickAll() {
  const HeroGrowth growth(world());
  const int perTap = levelsPerTap();
  // A plan with at least one level is enough to send the request, which carries the hero and the
  // number per tap, not the plan itself.
  if (!growth.quickSkills(*hero(), perTap).levels.empty())
    return get<HeroSystem>().heroSkillQuickLvUp(heroId(), perTap);
  // No skill can rise. The cheapest one tells what is missing.
  std::optional<GrowthStep> cheapest;
  for (const std::string& slotId : _slots) {
    GrowthStep step = growth.skillStep(*hero(), slotId);
    // Refused steps are left out. The others are compared by their first cost alone, so 300 beats
    // 500 whatever the second cost is, and such a step needs at least one cost.
    if (step.refusal == 0 && (!cheapest || step.costs.front().amount < cheapest->costs.front().amount)) cheapest = step;
  }
  if (!cheapest) return showTip(whyNoHigher());
  const auto missing = world().get<Bag>().shortage(cheapest->costs);
  if (missing && missing->id == CurrencyIdKind::kSkillPoint) return view().child("costs.tricks.btn_add").tap();
  get<BagSystem>().checkCostEnough(cheapest->costs, Shortage::Source);
}

void StrengthenSkillMediator::onRisen(const std::string& slotId) {
  if (std::ranges::find(_slots, slotId) == _slots.end()) return;
  // The old level is read before showSkills overwrites it, and choose makes `_selected` the place
  // of this slot, which animateRise needs.
  const int from = _levels[slotId];
  showSkills();
  choose(slotId);
  animateRise(_selected, from);
  screen().getHeroShowWidget().playUpAnim();
  // The skill was just unlocked. Its details open when the celebration is over.
  if (from == 0)
    return after(1, [this, shown = heroId()] {
      // The hero is kept by value, because another one may be on the page when the time is up.
      if (isWatched(shown)) openDetails();
    });
  // An unlock has returned above, so the hint comes only after a raise.
  showFirstGuide();
}

/// After the first raise, points at another skill once, to show that the others can grow, too.
void StrengthenSkillMediator::showFirstGuide() {
  constexpr std::size_t kThird = 2;
  if (_tiles.size() <= kThird) return;
  WeakGuideWidget::showOnce(client(), "strength_skill_3", view(), *_tiles[kThird],
                            {.text = text("NewbieGuide_Text_174"), .guideAnimOffset = {5, 0}, .textOffset = {-330, 0}});
}

void StrengthenSkillMediator::animateRisenSkills() {
  // A full copy is needed, as showSkills replaces the levels before they are compared.
  const std::map<std::string, int> before = _levels;
  showSkills();
  select(_selected);
  float wait = 0;
  for (std::size_t i = 0; i < _slots.size(); ++i) {
    const int from = before.at(_slots[i]);
    if (_levels[_slots[i]] == from) continue;
    // Only risen skills add to the wait. When the first, third and fourth have risen, they start
    // after 0, 0.12 and 0.24 seconds.
    after(wait, [this, i, from] { animateRise(static_cast<int>(i) + 1, from); });
    wait += 0.12f;
  }
  screen().getHeroShowWidget().playUpAnim();
}

/// Animates a skill's new level: the icon hops, the level counts up, and texts beside the hero say what has improved.
void StrengthenSkillMediator::animateRise(int place, int from) {
  const std::string& slotId = _slots[static_cast<std::size_t>(place - 1)];
  Node& tile = *_tiles[static_cast<std::size_t>(place - 1)];
  countUp(tile.child<Label>("level"), from, _levels[slotId], 0.4f);
  Movements::pop(tile);
  const Skill* skill = get<SkillSystem>().getSkillBySlotId(heroId(), slotId);
  if (!skill) return;
  // The config names what a level improves, one text for each line. The old level is taken as at
  // least 1, so an unlock from 0 to 1 compares 1 with 1. Without lines, the skill's name and the
  // difference stand in, such as 10 for a rise from 4 to 14.
  const Value& lines = skill->getConfig()["LevelUpDesc"]["skilllevelup"];
  for (const Value& line : lines.items())
    screen().getTextFloatWidget().floatText(
        skill->getSkillPrototype().getBattleLevelUpDesc(line.view(), std::max(from, 1), skill->getLevel()));
  if (lines.empty())
    screen().getTextFloatWidget().floatText(skill->getName() + " " + GameStyle::changeText(_levels[slotId] - from));
}

}  // namespace qel
