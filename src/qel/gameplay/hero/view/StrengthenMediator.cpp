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
#include "qel/gameplay/hero/controller/HeroEntry.h"
#include "qel/gameplay/hero/view/HeroPages.h"
#include "qel/gameplay/hero/view/HeroStageWidget.h"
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
constexpr std::array kTabs = {
    PageTab{Type::kShow, "Hero_Tab_Show", "", nullptr},
    PageTab{Type::kLevel, "Hero_Tab_Level", "Hero_LevelUp", &HeroSystem::hasRedPointByLevel},
    PageTab{Type::kEvolution, "Hero_Tab_Quality", "Hero_Quality", &HeroSystem::hasRedPointByQuality},
    PageTab{Type::kSkill, "Hero_Tab_Skill", "Hero_Skill", &HeroSystem::hasRedPointBySkill},
    PageTab{Type::kStar, "Hero_Tab_Star", "Hero_StarUp", &HeroSystem::hasRedPointByStar},
};

int tagOf(Type type) {
  const auto found = std::ranges::find_if(kTabs, [&](const PageTab& tab) { return tab.type == type; });
  return found == kTabs.end() ? 1 : static_cast<int>(found - kTabs.begin()) + 1;
}

/// What a hero lacks for the next step on a page, from the least to the most. With `Lock` the step is a free unlock,
/// and with `Step` there is no further step that the hero could take.
enum class Missing { Nothing, Lock, Goods, Level, Step };

Missing whatIsMissing(World& world, const Hero& hero, Type type) {
  const HeroGrowth growth(world);
  const int highest = growth.levelLimit(false);
  const auto to = [&world](const GrowthStep& step, bool levelsHelp) {
    if (step.refusal) return levelsHelp ? Missing::Level : Missing::Step;
    return step.possible(world.get<Bag>()) ? Missing::Nothing : Missing::Goods;
  };
  if (type == Type::kLevel) {
    if (hero.getLevel() >= highest) return Missing::Step;
    return growth.afterExp(hero, growth.expInBag(), highest).level > hero.getLevel() ? Missing::Nothing
                                                                                     : Missing::Goods;
  }
  if (type == Type::kEvolution)
    return to(growth.qualityStep(hero),
              growth.nextQuality(hero.getQuality()) > 0 && growth.levelForQuality(hero) <= highest);
  if (type == Type::kStar) return to(growth.starStep(hero), false);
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
std::int64_t cocoaForSomeLevels(World& world, const Hero& hero) {
  constexpr int kSome = 3;
  const HeroGrowth growth(world);
  const int after = hero.getLevel() + kSome;
  if (growth.afterExp(hero, growth.expInBag(), growth.levelLimit(false)).level >= after) return 0;
  std::int64_t exp = -hero.getExp();
  for (int level = hero.getLevel(); level < after; ++level) exp += growth.needExp(level);
  return exp;
}

}  // namespace

void StrengthenMediator::enterWithData(const Strengthen& data) {
  std::vector<HeroEntry> heroes = allHeroes(world());
  std::stable_partition(heroes.begin(), heroes.end(), [](const HeroEntry& hero) { return hero.owned; });
  for (const HeroEntry& hero : heroes)
    if (hero.owned || hero.id == data.id) _order.push_back(hero.id);
  if (_order.empty()) return after(0, [this] { dismiss(); });
  const auto wanted = data.tabType ? static_cast<Type>(data.tabType) : Type::kLevel;
  const bool known = std::ranges::find(_order, data.id) != _order.end();
  _heroId = known ? data.id : whoNeeds(wanted);

  _stage = &bindWidget<HeroStageWidget>("backgroundBG");
  _floats = &bindWidget<TextFloatWidget>("floats");
  bindWidget<TopInfoWidget>("purse", {.currencyInfo = {std::string(CurrencyIdKind::kGold)}});
  onTap("btn_back", &StrengthenMediator::onBack);
  onTap("btn_prev", [this] { changeHero(-1); });
  onTap("btn_next", [this] { changeHero(1); });
  for (const char* part : {"card.type", "card.role"}) onTap(part, &StrengthenMediator::tellRole);
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &StrengthenMediator::refresh);
  addDoors(static_cast<int>(wanted));

  std::vector<TabItem> tabs;
  for (const PageTab& tab : kTabs) {
    TabItem item{.tabText = text(tab.caption)};
    if (tab.news)
      item.redPointFunc = [this, news = tab.news, type = tab.type] {
        const HeroSystem& heroes = get<HeroSystem>();
        return whyClosed(type).empty() &&
               ((heroes.*news)(_heroId) || (type == Type::kLevel && heroes.hasRedPointBySpStageInLevelView(_heroId)));
      };
    tabs.push_back(std::move(item));
  }
  showHero(_heroId);
  const bool open = whyClosed(wanted).empty();
  if (!open && data.tabType) showTip(whyClosed(wanted));
  _tabs = &bindWidget<TabBtnWidget>("tabs", {.btnDatas = std::move(tabs),
                                             .onClickTab = [this](int tab) { showTab(kTabs[tab - 1].type); },
                                             .selected = open ? tagOf(wanted) : 1});
  refresh();
}

/// Adds a button for each HeroDoor.
void StrengthenMediator::addDoors(int tabType) {
  for (const HeroDoor& door : get<HeroDoors>().all()) {
    Node& button = child("doors").add(child("door").clone()).setVisible(true);
    button.setName("door_" + door.id);
    button.child<Sprite>("picture").setPicture(Pictures::icon(door.icon, 40));
    button.child<Label>("title").setText(text(door.name));
    onTap(button, [this, &door] { get<HeroDoors>().enter(door, _heroId); });
    setClickEnv("strengthen." + door.id + "_btn", button);
    if (door.tabType == tabType) after(0, [this, &door] { get<HeroDoors>().enter(door, _heroId); });
  }
}

std::string StrengthenMediator::whoNeeds(Type type) const {
  return *std::ranges::min_element(_order, {}, [&](const std::string& id) {
    const Hero& hero = *get<HeroSystem>().getHeroById(id);
    const Missing missing = type != Type::kSoul                     ? whatIsMissing(world(), hero, type)
                            : get<HeroSoulSystem>().hasOpenSlot(id) ? Missing::Nothing
                                                                    : Missing::Step;
    const bool drinks = type == Type::kLevel && missing == Missing::Nothing;
    return std::pair(missing, drinks ? cocoaForSomeLevels(world(), hero) : 0);
  });
}

std::string StrengthenMediator::whyClosed(Type type) const {
  const PageTab& tab = kTabs[static_cast<std::size_t>(tagOf(type) - 1)];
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

void StrengthenMediator::openTab(Type type) { _tabs->selectTabByTag(tagOf(type)); }

HeroPage* StrengthenMediator::page() const { return static_cast<HeroPage*>(BaseViewMediator::page("card.page")); }

void StrengthenMediator::leavePage() {
  if (HeroPage* shown = page()) shown->willBeLeft();
  _fedLevel = 0;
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

Value StrengthenMediator::whereabouts() const { return writeFields(Strengthen{_heroId, static_cast<int>(shownTab())}); }

void StrengthenMediator::changeHero(int step) {
  const int count = static_cast<int>(_order.size());
  const auto at = static_cast<int>(std::ranges::find(_order, _heroId) - _order.begin());
  leavePage();
  _floats->clear();
  showHero(_order[static_cast<std::size_t>((at + step + count) % count)]);
  refresh();
  if (!whyClosed(shownTab()).empty()) return _tabs->selectTabByTag(1);
  if (HeroPage* shown = page()) shown->refreshView();
}

void StrengthenMediator::hideArrows() {
  for (const char* arrow : {"btn_prev", "btn_next"}) child(arrow).setVisible(false);
}

/// Moves the widget beside the hero's head first, because the window may have changed its size.
TextFloatWidget& StrengthenMediator::getTextFloatWidget() {
  _floats->view().setPosition(view().fromWorld(_stage->besideHead()));
  return *_floats;
}

void StrengthenMediator::showHero(const std::string& heroId) {
  _heroId = heroId;
  _combat = -1;
  _stage->setHero(heroId, get<HeroSystem>().hasHero(heroId));
  if (_order.size() < 2) hideArrows();
}

std::string StrengthenMediator::schoolOf(const HeroShowData& hero) const {
  return text(world().config().constant("Arti_Range_Text")[hero.sectType].text());
}

void StrengthenMediator::tellRole() {
  const HeroShowData hero = get<HeroSystem>().getHeroShowData(_heroId);
  showTip(text("Hero_School", Value::map({{"role", text("HeroRole_" + hero.type)}, {"sect", schoolOf(hero)}})));
}

void StrengthenMediator::refresh() {
  const HeroShowData hero = get<HeroSystem>().getHeroShowData(_heroId);
  const HeroName name = get<HeroSystem>().getHeroName(_heroId);
  // The player may have got the hero meanwhile.
  _stage->setHero(_heroId, hero.owned);
  setText("card.name", name.name);
  GameStyle::setQualityText(label("card.name"), name.colorIndex);
  showStars(child("card.stars"), hero.star, world().config().constant("Hero_Maxstar").asInt(), 26);
  setText("card.role", text("HeroType_" + hero.type) + ", " + schoolOf(hero));
  view().child<Sprite>("card.type").setPicture(Pictures::icon(hero.type, 30));
  child("card.plaque").setVisible(hero.owned);
  child("card.strength").setVisible(hero.owned);
  child("card.absent").setVisible(!hero.owned);
  if (hero.owned) showStrength(std::max(hero.level, _fedLevel));
  child("doors").setVisible(hero.owned);
  // Of all locked entrances, only the first is shown.
  bool closed = false;
  for (const HeroDoor& door : get<HeroDoors>().all()) {
    Node& button = child("doors.door_" + door.id);
    const SystemKeeper::Unlock unlock = SystemKeeper(world()).isUnlock(door.unlock);
    const bool open = unlock.unlocked;
    button.setVisible(open || !closed);
    closed = closed || !open;
    button.child("news").setVisible(hero.owned && get<HeroDoors>().hasNew(door, _heroId));
    GameStyle::setClosed(button.child("picture"), !open);
    button.child("closed").setVisible(!open);
    button.child<Label>("closed.tag.words").setText(unlock.brief);
  }
  if (!_tabs) return;
  for (const PageTab& tab : kTabs) _tabs->setLock(tagOf(tab.type), whyClosed(tab.type));
  _tabs->refreshRedPoints();
}

void StrengthenMediator::showStrength(int level) {
  Hero& hero = *get<HeroSystem>().getHeroById(_heroId);
  setText("card.plaque.level", std::to_string(level));
  const std::int64_t combat = level == hero.getLevel() ? HeroNumbers::of(hero).combat
                                                       : HeroNumbers::with(hero, Value::map({{"level", level}})).combat;
  countUp(label("card.strength.row.combat"), _combat < 0 ? combat : _combat, combat);
  _combat = combat;
}

void StrengthenMediator::previewViewByLevelUp(int level, bool hasRisen) {
  _fedLevel = level;
  showStrength(level);
  if (!hasRisen) return;
  Movements::pop(child("card.plaque"));
  _stage->playUpAnim();
}

}  // namespace qel
