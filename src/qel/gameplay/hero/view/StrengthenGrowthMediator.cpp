/*
 * Runs one page for two kinds of growth, stars or quality, chosen by _kind at the setup. Redraws
 * go through show, which compares the hero's numbers now with those after the next step, then
 * updates the change, the news and the costs. step tells whether and at what price the hero can
 * grow, nextValue where that leads. A tap on the button only sends a request; the rise is
 * celebrated when the success event arrives.
 */
#include "qel/gameplay/hero/view/StrengthenGrowthMediator.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "protocol/develop.h"
#include "qel/base/Events.h"
#include "qel/base/widgets/TextFloatWidget.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/GrowthCostsWidget.h"
#include "qel/gameplay/common/StarRow.h"
#include "qel/gameplay/develop/BagSystem.h"
#include "qel/gameplay/develop/DevelopSystem.h"
#include "qel/gameplay/develop/Events.h"
#include "qel/gameplay/develop/HeroSystem.h"
#include "qel/gameplay/develop/SkillSystem.h"
#include "qel/gameplay/develop/model/Trial.h"
#include "qel/gameplay/develop/model/hero/Hero.h"
#include "qel/gameplay/develop/model/hero/HeroGrowth.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/hero/HeroPrototype.h"
#include "qel/gameplay/develop/model/skill/Skill.h"
#include "qel/gameplay/develop/model/skill/SkillPrototype.h"
#include "qel/gameplay/develop/model/soul/HeroSoulSlot.h"
#include "qel/gameplay/hero/view/HeroAttrWidget.h"
#include "qel/gameplay/hero/view/HeroStageWidget.h"

namespace qel {

void StrengthenGrowthMediator::setupView(const GrowthPage& data) {
  // Set before all else, because the visible parts, the event to listen for and the later
  // calculations depend on it.
  _kind = data.kind;
  _attributes = &bindWidget<HeroAttrWidget>("attributes");
  _costs = &bindWidget<GrowthCostsWidget>("costs");
  _costs->setPayButton(view().child<Button>("foot.btn_up"));
  const bool stars = _kind == GrowthKind::Star;
  child("change.stars").setVisible(stars);
  child("change.from").setVisible(!stars);
  child("change.arrow").setVisible(!stars);
  child("change.to").setVisible(!stars);
  child("foot.btn_rules").setVisible(stars);
  child("foot.btn_debris").setVisible(stars);
  onTap("foot.btn_debris", [this] { popup(kAllPowerfulTabView, {heroId()}); });
  onTap("foot.btn_up", &StrengthenGrowthMediator::onClickUp);
  // A tap that the button refuses shows the reason, which showNews has already written into
  // "news".
  keep(view().child<Button>("foot.btn_up").refused().connect([this] { showTip(label("news").text()); }));
  onTap("foot.btn_rules", [this] {
    popup(kStrengthenStarRuleView,
          {heroId(), get<SkillSystem>().getSkillShowList(), {"Hero_StarRule_1", "Hero_StarRule_2", "Hero_StarRule_3"}});
  });
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &StrengthenGrowthMediator::refreshIfShown);
  // The page listens only for its own kind of growth, so the page for stars doesn't celebrate a
  // rise in quality.
  mapEvent<HeroChanged>(stars ? EVT_HEROSTARUP_SUCC : EVT_HEROEVOLUTIONLUP_SUCC,
                        [this](const HeroChanged& event) { onRisen(event.heroId); });
  refreshView();
}

void StrengthenGrowthMediator::refreshView() {
  // The widget forgets only when the hero changes; a refresh for the same hero leaves alone what
  // it remembers.
  if (_shownHero != heroId()) _attributes->forget();
  _shownHero = heroId();
  show(false);
}

GrowthStep StrengthenGrowthMediator::step(const Hero& hero) const {
  const HeroGrowth growth(world());
  return _kind == GrowthKind::Star ? growth.starStep(hero) : growth.qualityStep(hero);
}

// The star or quality after the next step, or 0 if there is none. For stars only the level limit
// counts as the end: a hero with 3 stars who lacks a condition still gets 4, so the page can
// preview a step that isn't possible yet.
int StrengthenGrowthMediator::nextValue(const Hero& hero) const {
  if (_kind == GrowthKind::Quality) return HeroGrowth(world()).nextQuality(hero.getQuality());
  const bool last = step(hero).refusal == protocol::develop::kLevelLimit;
  return last ? 0 : hero.getStar() + 1;
}

void StrengthenGrowthMediator::show(bool hasRisen) {
  Hero* shown = hero();
  if (!shown) return;
  const HeroNumbers now = HeroNumbers::of(*shown);
  // If there is no next step, both sets of numbers stay equal.
  HeroNumbers then = now;
  // Tried on a copy of the player's data, because the step may also raise the collection, and with it all heroes.
  if (const int risen = nextValue(*shown); risen > 0) {
    Trial trial(world());
    if (_kind == GrowthKind::Star)
      trial.set(protocol::develop::heroPath(shown->getId(), "star"), risen);
    else
      trial.set(HeroGrowth(world()).nextQualityChanges(*shown));
    // The hero is looked up in the world of the trial, because `shown` still belongs to the real
    // one. The numbers are copied out before the trial ends with this block.
    then = HeroNumbers::of(*trial.world().get<HeroList>().getHeroById(shown->getId()));
  }
  _attributes->show(now, &then);
  showChange(*shown, hasRisen);
  showNews(*shown);
  showCosts(*shown);
}

void StrengthenGrowthMediator::showChange(const Hero& hero, bool hasRisen) {
  if (_kind == GrowthKind::Star) {
    const auto most = world().config().constant("Hero_Maxstar").asInt();
    return showStars(child("change.stars"), hero.getStar(), most, 44, hasRisen);
  }
  const auto name = [this](const char* path, int quality) {
    setText(path, get<HeroSystem>().getQualityName(quality));
    // An integer division: a quality of 42 gets the colour of 4.
    GameStyle::setQualityText(label(path), quality / 10);
  };
  const int then = nextValue(hero);
  name("change.from", hero.getQuality());
  child("change.arrow").setVisible(then > 0);
  child("change.to").setVisible(then > 0);
  if (then > 0) name("change.to", then);
}

// Tells whether the level needed for the next quality is above the limit for levels. If 40 is
// needed and the limit is 35, the answer is true; with a limit of 40 it is false. Special items
// count towards the limit only if the player's level is high enough and at least one of them is in
// the bag.
bool StrengthenGrowthMediator::waitsForPlayer(const Hero& hero) const {
  ConfigReader& config = world().config();
  const bool hasSpecialItems = get<DevelopSystem>().getPlayerLevel() >= config.constant("Hero_BuyExp_Level").integer();
  const bool canUseSpecial =
      hasSpecialItems && std::ranges::any_of(config.constant("Hero_ExpSPItem").items(), [this](const Value& id) {
        return get<BagSystem>().getItemCount(id.text()) > 0;
      });
  const HeroGrowth growth(world());
  return growth.levelForQuality(hero.getQuality()) > growth.levelLimit(canUseSpecial);
}

/// What this star gives to all heroes of the sect, in words; "" for nothing.
std::string StrengthenGrowthMediator::sectGain(const Hero& hero, int star) const {
  const Skill* skill = get<SkillSystem>().getVelarSkill(hero.getId());
  const auto steps = world().config().row<"HeroStarSkill">(hero.getConfig()["StarSkill"].view())["Upgrade"];
  const bool raises =
      std::ranges::any_of(steps.items(), [star](const Value& step) { return step["star"].integer() == star; });
  // It takes both the skill to describe and a step in the table for exactly this star.
  if (!skill || !raises) return {};
  // Asks for the effects one level above the skill's present one, since that is what the star
  // would bring. Only the first effect is told.
  const auto effects = skill->getSkillPrototype().getEffectDescs(skill->getLevel() + 1);
  return effects.empty() ? std::string() : text("Hero_StarRaises", Value::map({{"effect", effects.front()}}));
}

/// Says what the next step opens besides its numbers, or why it has to wait.
void StrengthenGrowthMediator::showNews(const Hero& hero) {
  std::string news;
  if (const int star = nextValue(hero); _kind == GrowthKind::Star && star > 0) {
    // A star that opens a skill is announced with the name of that skill; the gain for the sect is
    // looked up only if there is none.
    const std::string slot = hero.getHeroPrototype().getSlotIdByUnLockSkill(star);
    news = slot.empty() ? sectGain(hero, star)
                        : text("Hero_StarOpens",
                               Value::map({{"name", get<SkillSystem>().getSkillShowData(heroId(), slot).name}}));
  }
  // A slot counts if its quality is above the present one but not above the next. On a step from
  // 20 to 30, a slot for 30 is announced, while one for 20 is open already.
  if (const int then = nextValue(hero); _kind == GrowthKind::Quality && then > 0)
    for (const auto& slot : hero.getSoulSlotArray())
      if (const std::int64_t opens = slot->getConfig()["Quality"].integer(); opens > hero.getQuality() && opens <= then)
        news = text("Hero_QualityOpensShadow");
  // There is one line for both kinds of news, so the reason for waiting replaces whatever was
  // found above.
  if (step(hero).refusal == protocol::develop::kConditionMissing) {
    const int level = HeroGrowth(world()).levelForQuality(hero.getQuality());
    // The first test that holds decides. With level 40 needed and a player at level 38, the text
    // is the one for midnight, unless waitsForPlayer is true; with a player at level 40 it is the
    // plain one about the level.
    const char* why = waitsForPlayer(hero)                            ? "Hero_QualityNeedsPlayer"
                      : level > get<DevelopSystem>().getPlayerLevel() ? "Hero_QualityNeedsMidnight"
                                                                      : "Hero_QualityNeedsLevel";
    news = text(why, Value::map({{"level", level}}));
  }
  setText("news", news);
}

void StrengthenGrowthMediator::showCosts(const Hero& hero) {
  const GrowthStep wanted = step(hero);
  // After the last step, the node "last" takes the place of the costs and the button.
  const bool last = wanted.refusal == protocol::develop::kLevelLimit;
  child("last").setVisible(last);
  _costs->setVisible(!last);
  // Where a higher level is needed first, the button leads to the page for levels, or is off if exp items can't help.
  const bool waits = wanted.refusal == protocol::develop::kConditionMissing;
  view().child<Button>("foot.btn_up").setVisible(!last);
  view().child<Button>("foot.btn_up").setStyle(waits ? Button::Style::Quiet : Button::Style::Main);
  // True if the missing level is within the limit: the button then stays on under another label.
  // If the level is out of reach, the button is off and a tap on it only tells the reason.
  const bool leads = waits && !waitsForPlayer(hero);
  view().child<Button>("foot.btn_up").setEnabled(!waits || leads);
  const char* action = _kind == GrowthKind::Star ? "Hero_StarUp" : "Hero_QualityUp";
  setText("foot.btn_up", text(leads ? "Hero_LevelFirst" : action));
  _costs->show(wanted.costs, !waits);
}

void StrengthenGrowthMediator::onClickUp() {
  Hero* shown = hero();
  if (!shown) return;
  const GrowthStep wanted = step(*shown);
  // A missing condition is handled before the costs, so the player is sent to the page for levels
  // without being asked for goods that wouldn't help yet.
  if (wanted.refusal == protocol::develop::kConditionMissing) {
    showTip(label("news").text());
    return screen().openTab(StrengthenViewType::kLevel);
  }
  // Other refusals, such as the level limit, end here without a message. No request goes out
  // unless all the costs can be paid.
  if (wanted.refusal || !get<BagSystem>().checkCostEnough(wanted.costs, Shortage::Source)) return;
  if (_kind == GrowthKind::Star)
    get<HeroSystem>().requestHeroStarUp(heroId());
  else
    get<HeroSystem>().requestHeroEvolutionUp(heroId());
}

void StrengthenGrowthMediator::onRisen(const std::string& risen) {
  // The event names the hero who has risen, who needn't be the one on this page; the page may also
  // have no hero at all.
  if (risen != heroId() || !hero()) return;
  show(true);
  screen().getTextFloatWidget().floatText(text(_kind == GrowthKind::Star ? "Hero_StarRisen" : "Hero_QualityRisen"),
                                          "gold");
  // Read after the rise, so this is the new star, and the slot looked up with it is the one that
  // has just opened.
  const int star = hero()->getStar();
  const bool opened = _kind == GrowthKind::Star && !hero()->getHeroPrototype().getSlotIdByUnLockSkill(star).empty();
  // The popup for the new skill waits until the light is gone. The player may have turned to
  // another hero by then, so isWatched is asked at that moment, with the id and the star kept as
  // copies from the time of the rise.
  screen().getHeroShowWidget().playUpAnim(bind([this, risen, opened, star] {
    if (opened && isWatched(risen)) popup(kStrengthenLockSkillView, {risen, star});
  }));
}

}  // namespace qel
