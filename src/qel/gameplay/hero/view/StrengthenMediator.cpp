/*
 * Holds the hero's screen together: one hero id, a card with tabs, and the page that the chosen
 * tab puts into "card.page". enterWithData settles the list of heroes, the hero and the tab, and
 * binds the widgets; after that, a new hero goes through showHero and refresh, and a new tab
 * through showTab. Pages read the hero id from here and report their level preview through
 * previewViewByLevelUp. leavePage has to run before the hero or the page changes, so that the page
 * can finish its work for the hero it was showing.
 */
#include "qel/gameplay/hero/view/StrengthenMediator.h"

#include <algorithm>
#include <array>
#include <utility>

#include "config/ConfigReader.h"
#include "engine/Pictures.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "protocol/develop.h"
#include "qel/base/Events.h"
#include "qel/base/widgets/TabBtnWidget.h"
#include "qel/base/widgets/TextFloatWidget.h"
#include "qel/gameplay/common/CombatChangeWidget.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/StarRow.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/HeroSoulSystem.h"
#include "qel/gameplay/develop/HeroSystem.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/hero/Hero.h"
#include "qel/gameplay/develop/model/hero/HeroGrowth.h"
#include "qel/gameplay/develop/model/hero/HeroNumbers.h"
#include "qel/gameplay/develop/model/skill/SkillList.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/hero/controller/ListedHero.h"
#include "qel/gameplay/hero/view/HeroPages.h"
#include "qel/gameplay/hero/view/HeroStageWidget.h"
#include "qel/gameplay/hero/view/StrengthenSkillMediator.h"
#include "qel/utils/Movements.h"
#include "story/StoryAgent.h"
#include "story/StoryDirector.h"

namespace qel {

namespace {

using Type = StrengthenViewType;

struct PageTab {
  Type type;
  const char* caption;
  // The row of "UnlockSystem" that opens the page; "" for one that is always open.
  const char* function;
  bool (HeroSystem::*news)(std::string_view) const;
};
// The order gives the tab numbers, which count from 1: kShow is 1 and kStar is 5. Code that turns
// a tab number back into a row subtracts 1.
constexpr std::array kTabs = {
    PageTab{Type::kShow, "Hero_Tab_Show", "", nullptr},
    PageTab{Type::kLevel, "Hero_Tab_Level", "Hero_LevelUp", &HeroSystem::hasRedPointByLevel},
    PageTab{Type::kEvolution, "Hero_Tab_Quality", "Hero_Quality", &HeroSystem::hasRedPointByQuality},
    PageTab{Type::kSkill, "Hero_Tab_Skill", "Hero_Skill", &HeroSystem::hasRedPointBySkill},
    PageTab{Type::kStar, "Hero_Tab_Star", "Hero_StarUp", &HeroSystem::hasRedPointByStar},
};

// A type without a row, such as kSoul, gives 1, the tab that is never locked.
int tabOf(Type type) {
  const auto found = std::ranges::find_if(kTabs, [&](const PageTab& tab) { return tab.type == type; });
  return found == kTabs.end() ? 1 : static_cast<int>(found - kTabs.begin()) + 1;
}

/// What a hero lacks for the next step on a page, from the least to the most. With `Lock` the step is a free unlock,
/// and with `Step` there is no further step that the hero could take.
enum class Missing { Nothing, Lock, Goods, Level, Step };

Missing whatIsMissing(World& world, const Hero& hero, Type type) {
  const HeroGrowth growth(world);
  const int highest = growth.levelLimit(false);
  // A refused step counts as a lack of levels only where the hero can still gain the level that is
  // asked for; otherwise it is out of reach. `levelsHelp` carries that answer from each page.
  const auto to = [&world](const GrowthStep& step, bool levelsHelp) {
    if (step.refusal) return levelsHelp ? Missing::Level : Missing::Step;
    return step.possible(world.get<Bag>()) ? Missing::Nothing : Missing::Goods;
  };
  // One more level is enough here. At level 20, exp items that would bring the hero to 21 mean
  // Nothing, and too few of them mean Goods.
  if (type == Type::kLevel) {
    if (hero.getLevel() >= highest) return Missing::Step;
    return growth.afterExp(hero, growth.expInBag(), highest).level > hero.getLevel() ? Missing::Nothing
                                                                                     : Missing::Goods;
  }
  if (type == Type::kEvolution)
    return to(growth.qualityStep(hero),
              growth.nextQuality(hero.getQuality()) > 0 && growth.levelForQuality(hero.getQuality()) <= highest);
  if (type == Type::kStar) return to(growth.starStep(hero), false);
  // The highest value is the start, so each skill can only lower it. A hero without skills to
  // raise stays at Step.
  Missing least = Missing::Step;
  if (type == Type::kSkill)
    for (const Skill* skill : hero.getSkillList().getStrengthenSkills()) {
      const std::string& slot = skill->getSlotId();
      // Unlocking costs nothing, but quests only count levels, so a hero with a level to buy comes first.
      if (growth.skillUnlock(hero, slot).refusal == 0) least = std::min(least, Missing::Lock);
      least = std::min(least, to(growth.skillStep(hero, slot), !skill->getLock() && hero.getLevel() < highest));
    }
  return least;
}

/// The experience that the hero lacks for a few levels, as quests often ask for; 0 when the exp items are enough.
std::int64_t expForSomeLevels(World& world, const Hero& hero) {
  constexpr int kLevels = 3;
  const HeroGrowth growth(world);
  const int after = hero.getLevel() + kLevels;
  if (growth.afterExp(hero, growth.expInBag(), growth.levelLimit(false)).level >= after) return 0;
  // What the hero already has in this level is taken off. With 40 exp at level 10 and needs of
  // 100, 120 and 140, the result is 320; the items in the bag are not subtracted.
  std::int64_t exp = -hero.getExp();
  for (int level = hero.getLevel(); level < after; ++level) exp += growth.needExp(level);
  return exp;
}

}  // namespace

void StrengthenMediator::enterWithData(const Strengthen& data) {
  std::vector<ListedHero> heroes = allHeroes(world());
  // Owned heroes come first and keep their order among themselves, which matters because
  // nearestHero takes the first of equals. A hero who isn't owned gets into the list only when he
  // was asked for by id.
  std::stable_partition(heroes.begin(), heroes.end(), [](const ListedHero& hero) { return hero.owned; });
  for (const ListedHero& hero : heroes)
    if (hero.owned || hero.id == data.id) _heroIds.push_back(hero.id);
  if (_heroIds.empty()) return after(0, [this] { dismiss(); });
  const auto wanted = data.tabType ? static_cast<Type>(data.tabType) : Type::kLevel;
  const bool known = std::ranges::find(_heroIds, data.id) != _heroIds.end();
  // When the id isn't in the list, the list holds owned heroes only, so nearestHero can read each
  // of them without a check.
  _heroId = known ? data.id : nearestHero(wanted);

  _stage = &bindWidget<HeroStageWidget>("backgroundBG");
  _textFloats = &bindWidget<TextFloatWidget>("floats");
  bindWidget<TopInfoWidget>("purse", {.currencyInfo = {std::string(CurrencyIdKind::kGold)}});
  onTap("btn_back", &StrengthenMediator::onBack);
  onTap("btn_prev", [this] { changeHero(-1); });
  onTap("btn_next", [this] { changeHero(1); });
  for (const char* part : {"card.type", "card.role"}) onTap(part, &StrengthenMediator::showRole);
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &StrengthenMediator::refresh);
  addEntrances(static_cast<int>(wanted));

  std::vector<TabItem> tabs;
  for (const PageTab& tab : kTabs) {
    TabItem item{.tabText = text(tab.caption)};
    // The mark looks up `_heroId` whenever it is asked, so the same tabs serve the next hero too.
    // A locked tab shows none.
    if (tab.news)
      item.redPointFunc = [this, news = tab.news, type = tab.type] {
        const HeroSystem& heroes = get<HeroSystem>();
        return lockText(type).empty() &&
               ((heroes.*news)(_heroId) || (type == Type::kLevel && heroes.hasRedPointBySpStageInLevelView(_heroId)));
      };
    tabs.push_back(std::move(item));
  }
  showHero(_heroId);
  // A locked tab gives way to the first one. The reason is told only when the caller named a tab,
  // not when the level page was just the default.
  const bool open = lockText(wanted).empty();
  if (!open && data.tabType) showTip(lockText(wanted));
  _tabs = &bindWidget<TabBtnWidget>("tabs", {.btnDatas = std::move(tabs),
                                             .onClickTab = [this](int tab) { showTab(kTabs[tab - 1].type); },
                                             .selected = open ? tabOf(wanted) : 1});
  refresh();
}

/// Adds a button for each HeroEntrance.
void StrengthenMediator::addEntrances(int tabType) {
  for (const HeroEntrance& entrance : get<HeroEntrances>().all()) {
    Node& button = child("doors").add(child("door").clone()).setVisible(true);
    button.setName("door_" + entrance.id);
    button.child<Sprite>("picture").setPicture(Pictures::icon(entrance.icon, 40));
    button.child<Label>("title").setText(text(entrance.name));
    // The handler keeps a reference to the entrance, so the list in HeroEntrances has to stay in
    // place while the buttons exist.
    onTap(button, [this, &entrance] { get<HeroEntrances>().enter(entrance, _heroId); });
    setClickEnv("strengthen." + entrance.id + "_btn", button);
    // An entrance that belongs to the wanted tab opens by itself, but later, when enterWithData
    // has finished binding the screen.
    if (entrance.tabType == tabType) after(0, [this, &entrance] { get<HeroEntrances>().enter(entrance, _heroId); });
  }
}

std::string StrengthenMediator::nearestHero(Type type) const {
  // Pairs are compared by what is missing first, then by experience, which counts only among
  // heroes who can rise now. Of (Nothing, 0) and (Nothing, 320) the first wins, and (Goods, 0)
  // comes after both.
  return *std::ranges::min_element(_heroIds, {}, [&](const std::string& id) {
    const Hero& hero = *get<HeroSystem>().getHeroById(id);
    const Missing missing = type != Type::kSoul                     ? whatIsMissing(world(), hero, type)
                            : get<HeroSoulSystem>().hasOpenSlot(id) ? Missing::Nothing
                                                                    : Missing::Step;
    const bool hasExpItems = type == Type::kLevel && missing == Missing::Nothing;
    return std::pair(missing, hasExpItems ? expForSomeLevels(world(), hero) : 0);
  });
}

// An empty text means open, and callers test just for that. Ownership comes before the unlock, so
// a hero who isn't owned gets that reason even when the function is locked as well.
std::string StrengthenMediator::lockText(Type type) const {
  const PageTab& tab = kTabs[static_cast<std::size_t>(tabOf(type) - 1)];
  if (tab.type == Type::kShow) return {};
  if (!get<HeroSystem>().hasHero(_heroId)) return text(std::to_string(protocol::develop::kHeroNotOwned));
  return SystemKeeper(world()).isUnlock(tab.function).tip;
}

void StrengthenMediator::showTab(Type type) {
  leavePage();
  switch (type) {
    case Type::kLevel:
      showPage("card.page", kStrengthenLevelPage);
      break;
    case Type::kEvolution:
      showPage("card.page", kStrengthenQualityPage, {GrowthKind::Quality});
      break;
    case Type::kSkill:
      showPage("card.page", kStrengthenSkillPage);
      break;
    case Type::kStar:
      showPage("card.page", kStrengthenStarPage, {GrowthKind::Star});
      break;
    default:
      showPage("card.page", kHeroShowPage);
  }
}

void StrengthenMediator::openTab(Type type) { _tabs->selectTabByTag(tabOf(type)); }
void StrengthenMediator::openSkill(const std::string& slotId) {
  openTab(Type::kSkill);
  // The skill page may not have come up, so the cast is checked before a slot is chosen.
  if (auto* skills = dynamic_cast<StrengthenSkillMediator*>(page())) skills->choose(slotId);
}

// The cast relies on showTab putting nothing but HeroPages into "card.page".
HeroPage* StrengthenMediator::page() const { return static_cast<HeroPage*>(BaseViewMediator::page("card.page")); }

void StrengthenMediator::leavePage() {
  if (HeroPage* shown = page()) shown->willBeLeft();
  // Without a preview, showStrength gets the hero's own level again.
  _previewLevel = 0;
}

void StrengthenMediator::onBack() {
  leavePage();
  dismiss();
}
void StrengthenMediator::willBeCovered() { leavePage(); }
void StrengthenMediator::resumeWithData(const Payload&) {
  refresh();
  if (HeroPage* shown = page()) shown->refreshView();
}

Type StrengthenMediator::shownTab() const {
  return _tabs ? kTabs[static_cast<std::size_t>(_tabs->selected() - 1)].type : Type::kShow;
}

Value StrengthenMediator::linkParameters() const {
  return writeFields(Strengthen{_heroId, static_cast<int>(shownTab())});
}

void StrengthenMediator::changeHero(int step) {
  const int count = static_cast<int>(_heroIds.size());
  const auto at = static_cast<int>(std::ranges::find(_heroIds, _heroId) - _heroIds.begin());
  leavePage();
  _textFloats->clear();
  // Adding `count` keeps the index from going negative: of 5 heroes, one step back from 0 gives 4,
  // and one step on from 4 gives 0.
  showHero(_heroIds[static_cast<std::size_t>((at + step + count) % count)]);
  refresh();
  // A tab that is locked for the new hero is left for the first one, and selecting that brings its
  // own page, so no refresh follows.
  if (!lockText(shownTab()).empty()) return _tabs->selectTabByTag(1);
  if (HeroPage* shown = page()) shown->refreshView();
}

void StrengthenMediator::hideArrows() {
  for (const char* arrow : {"btn_prev", "btn_next"}) child(arrow).setVisible(false);
}

/// Moves the widget beside the hero's head first, because the window may have changed its size.
TextFloatWidget& StrengthenMediator::getTextFloatWidget() {
  _textFloats->view().setPosition(view().fromWorld(_stage->besideHead()));
  return *_textFloats;
}

void StrengthenMediator::showHero(const std::string& heroId) {
  _heroId = heroId;
  // With -1, showStrength puts up the new hero's combat at once instead of counting from the last
  // hero's.
  _combat = -1;
  _stage->setHero(heroId, get<HeroSystem>().hasHero(heroId));
  if (_heroIds.size() < 2) hideArrows();
}

std::string StrengthenMediator::sectNameOf(const HeroShowData& hero) const {
  return text(world().config().constant("Arti_Range_Text")[hero.sectType].text());
}

void StrengthenMediator::showRole() {
  const HeroShowData hero = get<HeroSystem>().getHeroShowData(_heroId);
  showTip(text("Hero_School", Value::map({{"role", text("HeroRole_" + hero.type)}, {"sect", sectNameOf(hero)}})));
}

void StrengthenMediator::refresh() {
  const HeroShowData hero = get<HeroSystem>().getHeroShowData(_heroId);
  const HeroName name = get<HeroSystem>().getHeroName(_heroId);
  // The player may have got the hero meanwhile.
  _stage->setHero(_heroId, hero.owned);
  setText("card.name", name.name);
  GameStyle::setQualityText(label("card.name"), name.colorIndex);
  showStars(child("card.stars"), hero.star, world().config().constant("Hero_Maxstar").asInt(), 26);
  setText("card.role", text("HeroType_" + hero.type) + ", " + sectNameOf(hero));
  view().child<Sprite>("card.type").setPicture(Pictures::icon(hero.type, 30));
  child("card.plaque").setVisible(hero.owned);
  child("card.strength").setVisible(hero.owned);
  child("card.absent").setVisible(!hero.owned);
  // A preview higher than the hero's level wins, so that data from the server doesn't set the card
  // back while items are still unsent.
  if (hero.owned) showStrength(std::max(hero.level, _previewLevel));
  child("doors").setVisible(hero.owned);
  // Of all locked entrances, only the first is shown.
  bool closed = false;
  for (const HeroEntrance& entrance : get<HeroEntrances>().all()) {
    Node& button = child("doors.door_" + entrance.id);
    const SystemKeeper::Unlock unlock = SystemKeeper(world()).isUnlock(entrance.unlock);
    const bool open = unlock.unlocked;
    // Open, locked, open, locked shows the first three and hides the fourth.
    button.setVisible(open || !closed);
    closed = closed || !open;
    button.child("news").setVisible(hero.owned && get<HeroEntrances>().hasNew(entrance, _heroId));
    GameStyle::setClosed(button.child("picture"), !open);
    button.child("closed").setVisible(!open);
    button.child<Label>("closed.tag.words").setText(unlock.brief);
  }
  if (!_tabs) return;
  for (const PageTab& tab : kTabs) _tabs->setLock(tabOf(tab.type), lockText(tab.type));
  _tabs->refreshRedPoints();
}

// Needs an owned hero, as the pointer is used without a check.
void StrengthenMediator::showStrength(int level) {
  Hero& hero = *get<HeroSystem>().getHeroById(_heroId);
  setText("card.plaque.level", std::to_string(level));
  const std::int64_t combat = level == hero.getLevel() ? HeroNumbers::of(hero).combat
                                                       : HeroNumbers::with(hero, Value::map({{"level", level}})).combat;
  countUp(label("card.strength.row.combat"), _combat < 0 ? combat : _combat, combat);
  _combat = combat;
}

void StrengthenMediator::previewViewByLevelUp(int level, bool hasRisen) {
  _previewLevel = level;
  showStrength(level);
  // A level that has fallen or is merely redrawn changes the numbers without a celebration.
  if (!hasRisen) return;
  Movements::pop(child("card.plaque"));
  _stage->playUpAnim();
}

}  // namespace qel
