/*
 * Shows one sect with its catalog and postures, and lets the player raise them. The whole state of
 * the choice is `_tab` and `_chosen`, both counted from 1; sect(), chosenPosture() and nextStep()
 * derive the rest from them at each call. showSect and choose change the two numbers and call
 * refresh, which redraws everything from the model. onClickUp only sends a request: the new level
 * appears when EVT_PLAYER_SYNCHRONIZED calls refresh again. enterWithData must come first, because
 * it makes the nodes and widgets that refresh writes to.
 */
#include "qel/gameplay/sect/view/SectListMediator.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "engine/Pictures.h"
#include "engine/Stage.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Cell.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "legs/TimeUtil.h"
#include "protocol/develop.h"
#include "qel/base/Events.h"
#include "qel/base/widgets/TabBtnWidget.h"
#include "qel/gameplay/common/AttrIcon.h"
#include "qel/gameplay/common/FittingFigure.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/GrowthCostsWidget.h"
#include "qel/gameplay/common/StrengthWidget.h"
#include "qel/gameplay/common/TimeAgo.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/BagSystem.h"
#include "qel/gameplay/develop/model/Trial.h"
#include "qel/gameplay/develop/model/effect/AttrType.h"
#include "qel/gameplay/develop/model/hero/HeroBaseRow.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/sect/SectGrowth.h"
#include "qel/gameplay/develop/model/skill/SkillPrototype.h"
#include "qel/gameplay/develop/model/team/CombatSystem.h"
#include "qel/gameplay/reward/model/Reward.h"
#include "qel/utils/Audio.h"
#include "qel/utils/Movements.h"

namespace qel {
namespace {

using namespace protocol::develop;

/// The icon of a sect: "sect3" for "Sect_3".
std::string iconOf(const Sect& sect) { return "sect" + sect.id.substr(sect.id.find('_') + 1); }

// Heroes write their sect as "SECT3" and sects have ids such as "Sect_3", so both are turned into
// the icon name "sect3" and compared there. A hero without a sect gives "", which matches none.
bool isInSect(const HeroBaseRow& hero, const Sect& sect) { return sectIcon(hero.sectType) == iconOf(sect); }

/// The names of the player's heroes in a sect: "Panko, Selza".
std::string heroNamesOf(World& world, const Sect& sect) {
  std::string names;
  for (const std::string& id : world.get<HeroList>().getOwnHeroIds()) {
    if (isInSect(world.config().row<HeroBaseRow>(id), sect))
      names += (names.empty() ? "" : ", ") + RewardSystem(world).getName({.type = RewardType::kHero, .code = id});
  }
  return names;
}

/// The hero who shows the postures: one that the player owns, else the first hero of the sect.
std::string modelOf(World& world, const Sect& sect) {
  std::string model;
  for (const HeroBaseRow& hero : world.config().rows<HeroBaseRow>()) {
    if (!isInSect(hero, sect)) continue;
    // An owned hero ends the search at once, while the first hero of the sect is only remembered,
    // since an owned one may still follow. The result is "" when no row belongs to the sect.
    if (world.get<HeroList>().hasHero(hero.id)) return hero.id;
    if (model.empty()) model = hero.id;
  }
  return model;
}

// The figure's pose for each posture, in order.
constexpr const char* kPoses[] = {"ready", "cast", "strike", "run", "hurt", "win"};

}  // namespace

void SectListMediator::enterWithData(const OpenSect& data) {
  showTopInfo(*this, text("Unlock_Sect_Name"),
              {CurrencyIdKind::kStone, CurrencyIdKind::kDiamond, CurrencyIdKind::kGold});
  _strength = &bindWidget<StrengthWidget>("card.strength");
  _costs = &bindWidget<GrowthCostsWidget>("card.foot.costs");
  _costs->setPayButton(view().child<Button>("card.foot.btn_up"), true);
  const auto& sects = get<SectSystem>().getSectListOj().getSects();
  const Sect* named = get<SectSystem>().getSectById(data.sectId);
  // An id that isn't found is treated like a missing one. `shown` must refer to an object of the
  // list itself, because the loop below finds its tab by comparing addresses.
  const Sect& shown = named ? *named : SectGrowth(world()).nextToGrow();
  std::vector<TabItem> tabs;
  for (const auto& sect : sects) {
    if (sect.get() == &shown) _tab = static_cast<int>(tabs.size()) + 1;
    // The check for news keeps the id and looks the sect up at each call, so the tab holds no
    // pointer into the list.
    tabs.push_back({sect->getName(), "", "",
                    [this, id = sect->id] { return SectGrowth(world()).canGrow(*get<SectSystem>().getSectById(id)); }});
  }
  onTap("school.book", [this] { choose(0); });
  // These nodes are made once and serve all tabs, so the code relies on each sect having as many
  // postures as the first. showPosture and the tutorial find them by the names "pose1", "pose2"
  // and so on.
  for (std::size_t place = 1; place <= sects.front()->postures.size(); ++place) {
    Node& posture = child("school.poses").add(child("pose").clone()).setVisible(true);
    posture.setName("pose" + std::to_string(place));
    onTap(posture, [this, place] { choose(static_cast<int>(place)); });
  }
  onTap("card.foot.btn_up", &SectListMediator::onClickUp);
  setClickEnv("sectList.tabs", "tabs");
  setClickEnv("sectList.book_1", "school.book");
  setClickEnv("sectBook.posture", "school.poses.pose1");
  setClickEnv("sectPosture.up_btn", child("card.foot.btn_up"), [this] {
    // A tutorial doesn't end a cool-down, because that costs diamonds.
    if (nextStep().refusal != kCoolingDown) onClickUp();
  });
  // showSect is reached only through this widget. It needs the posture nodes, `_strength` and
  // `_costs`, so the tabs are bound after them.
  bindWidget<TabBtnWidget>(
      "tabs", {.btnDatas = std::move(tabs), .onClickTab = [this](int tab) { showSect(tab); }, .selected = _tab});
  // refresh leaves `_tab` and `_chosen` alone, so the same card stays open after a step.
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &SectListMediator::refresh);
}

void SectListMediator::didFinishLaunching() { notifyWaiting("enter_sect_book_view"); }

// `_tab` must lie between 1 and the number of sects; nothing here checks it.
const Sect& SectListMediator::sect() const {
  return *get<SectSystem>().getSectListOj().getSects()[static_cast<std::size_t>(_tab - 1)];
}

// Place 3 is `postures[2]`, and 0 has no posture.
const SectPosture* SectListMediator::chosenPosture() const {
  return _chosen ? sect().postures[static_cast<std::size_t>(_chosen - 1)].get() : nullptr;
}

// Both the drawing and the tap take their step from here, so the button acts on the same choice
// that the card shows.
GrowthStep SectListMediator::nextStep() const {
  const SectGrowth growth(world());
  return chosenPosture() ? growth.postureStep(*chosenPosture()) : growth.catalogStep(sect());
}

void SectListMediator::showSect(int tab) {
  _tab = tab;
  // The chosen place belonged to the sect shown before, so each change of tab goes back to the
  // catalog.
  _chosen = 0;
  // One hero stands in for all postures of the sect and differs only in the pose.
  const std::string model = modelOf(world(), sect());
  const auto& poses = child("school.poses").children();
  for (std::size_t place = 0; place < poses.size(); ++place) {
    Node& stand = poses[place]->child("model");
    stand.removeChildren();
    // The remainder lets the poses start again when there are more postures than poses: the
    // seventh, with `place` 6, gets 6 % 6 = 0 and so "ready".
    stand.add(fittingFigure(model, 84, 1)).setPose(kPoses[place % std::size(kPoses)]);
  }
  refresh();
}

void SectListMediator::choose(int place) {
  _chosen = place;
  refresh();
  // Sent after refresh, which has by then registered the button as a target for a catalog at level
  // 0.
  if (!chosenPosture()) notifyWaiting("enter_sect_posture_info_view");
}

// Draws the book, all postures, the card and the button anew. It runs after each choice, after
// each synchronization and at the end of a cool-down, so it must not depend on what was drawn
// before.
void SectListMediator::refresh() {
  const SectCatalog& catalog = sect().catalog;
  const int level = catalog.getLevel(), most = catalog.getMaxLevel();
  view().child<Sprite>("school.book.page.sign").setPicture(Pictures::icon(iconOf(sect()), 84));
  setText("school.book.page.name", catalog.getName());
  setText("school.book.page.motto", text(sect().config["PostureDesc"].view()));
  setText("school.book.page.level", std::to_string(level) + "/" + std::to_string(most));
  child("school.book.chosen").setVisible(_chosen == 0);
  // The mark on the book asks for the catalog's step even while a posture is chosen, and takes the
  // contents of the bag into account.
  child("school.book.news").setVisible(SectGrowth(world()).catalogStep(sect()).possible(world().get<Bag>()));
  for (std::size_t place = 1; place <= sect().postures.size(); ++place) showPosture(static_cast<int>(place));
  chosenPosture() ? showPostureCard(*chosenPosture()) : showCatalogCard();
  showStep(nextStep());
  // At level 0 a tutorial can point at the button, because the catalog comes before all postures.
  if (!chosenPosture() && level == 0) setClickEnv("sectList.read_btn", "card.foot.btn_up");
  if (chosenPosture() && nextStep().refusal == 0) notifyWaiting("enter_sect_posture_up_view");
}

// `place` counts from 1, as `_chosen` and the node names do.
void SectListMediator::showPosture(int place) {
  const SectPosture& posture = *sect().postures[static_cast<std::size_t>(place - 1)];
  Node& shown = child("school.poses.pose" + std::to_string(place));
  Cell& cell = shown.child<Cell>("cell");
  GameStyle::setUnowned(shown.child("model"), posture.getLock() == SectLockType::kLock);
  // The cell's scale of qualities starts one higher: quality 2 of a posture is 3 here.
  cell.setQuality(posture.getQuality() + 1);
  // A posture that isn't learnt yet shows no number instead of "0".
  cell.setCount(posture.getLevel() ? std::to_string(posture.getLevel()) : "");
  cell.setChosen(place == _chosen);
  cell.setRedPoint(SectGrowth(world()).postureStep(posture).possible(world().get<Bag>()));
  shown.child<Label>("plate.name").setText(posture.getName());
}

// `most` must be above 0, because the bar divides by it: level 3 of 12 fills 25 percent.
void SectListMediator::showLevel(int level, int most) {
  setText("card.head.plaque.level", std::to_string(level));
  setText("card.head.plaque.most", "/" + std::to_string(most));
  Bar& bar = view().child<Bar>("card.bar");
  bar.setSteps(most);
  bar.setPercent(100 * static_cast<float>(level) / static_cast<float>(most));
}

void SectListMediator::showCatalogCard() {
  const SectCatalog& catalog = sect().catalog;
  // At the top there is no next level to look up. The empty second map then makes showGains leave
  // out the arrow and the second number, and the hint about the next page is hidden below.
  const bool last = catalog.getLevel() >= catalog.getMaxLevel();
  setText("card.head.name", text("Sect_School", Value::map({{"sect", sect().getName()}})));
  showLevel(catalog.getLevel(), catalog.getMaxLevel());
  // A player without a hero of this sect gets a text that needs no names.
  const std::string heroes = heroNamesOf(world(), sect());
  setText("card.whom", text(heroes.empty() ? "Sect_ForPupils" : "Sect_Pupils",
                            Value::map({{"sect", sect().getName()}, {"heroes", heroes}})));
  const std::string effect = catalog.getConfig()["Attr"].text();
  showGains(
      catalog.getAttrMap(),
      last ? std::nullopt : AttrEffectFormula::getAttrMapByEffectId(world().config(), effect, catalog.getLevel() + 1),
      1);
  std::string poses;
  // The catalog's next level may unlock things whose ids aren't postures; the lookup gives null
  // for them and they are passed over.
  for (const SectCatalog::Unlock& unlock : catalog.getNextLevelUnlock())
    if (const SectPosture* next = get<SectSystem>().getSectListOj().getPostureById(unlock.unlockId))
      poses += (poses.empty() ? "" : ", ") + next->getName();
  setText("card.more.when", text(poses.empty() ? "Sect_NextPage" : "Sect_NewPose"));
  setText("card.more.what", poses.empty() ? text("Sect_PosesGetBetter") : poses);
  child("card.more").setVisible(!last);
}

void SectListMediator::showPostureCard(const SectPosture& posture) {
  // A finer quality changes no number.
  const bool grows = posture.getLevel() < posture.getMaxLevel() && !posture.getCurQualityUp();
  setText("card.head.name", posture.getName());
  showLevel(posture.getLevel(), posture.getMaxLevel());
  setText("card.whom", text("Sect_ForAll"));
  // At level 0 there are no present values, and showGains writes 0 for them. The factor adds the
  // sect's buff to both columns: a buff of 0.1 turns 200 into 220.
  showGains(posture.getLevel() ? posture.getAttrMapByEvn(true) : std::nullopt,
            grows ? posture.getAttrMapByEvn(true, posture.getLevel() + 1) : std::nullopt, 1 + sect().postureBuff());
  // The next step of the special skill, or the last one when all are reached.
  const Value& steps = posture.getConfig()["SpSkill"]["level"];
  // With four steps and skill level 2 this is step 3; at skill level 4 it stays 4. Without steps
  // it is 0, and the part about the skill is hidden.
  const int step = std::min(posture.getSpSkillLevel() + 1, static_cast<int>(steps.size()));
  child("card.more").setVisible(step > 0);
  // Must come before the lookup, since `step - 1` would be no valid index for 0.
  if (step == 0) return;
  const Value from = steps.at(static_cast<std::size_t>(step - 1));
  // A step above the posture's level names the level it needs. One that is already reached says
  // instead for whom it works.
  setText("card.more.when", from.integer() > posture.getLevel()
                                ? text("Sect_FromLevel", Value::map({{"level", from}}))
                                : text("Sect_ForPupils", Value::map({{"sect", sect().getName()}})));
  setText("card.more.what", SkillPrototype::getEffectDescByEffectId(world(), posture.getSpAttrId(), step));
}

void SectListMediator::showGains(const SectPosture::AttrMap& now, const SectPosture::AttrMap& then, double factor) {
  Node& rows = child("card.gains");
  // Clearing comes before the early return, so the rows of an earlier card don't stay when there
  // is nothing to show.
  rows.removeChildren();
  // The next level decides which rows there are, so an attribute that first appears there gets a
  // row too, with 0 as its present value. The present map serves when there is no next level.
  const SectPosture::AttrMap& known = then ? then : now;
  if (!known) return;
  const auto shown = [&](std::string_view type, const SectPosture::AttrMap& map) {
    return "+" + HeroAttrTypeConfig::changePercentAttrNumStr(type, map ? map->attrMap[type] * factor : 0);
  };
  for (const auto& attr : known->attrList) {
    Node& row = rows.add(child("gain").clone()).setVisible(true);
    row.child<Sprite>("icon").setPicture(Pictures::icon(attrIcon(attr.attrType), 30));
    row.child<Label>("name").setText(HeroAttrTypeConfig::getAttName(world().strings(), attr.attrType));
    row.child<Label>("now").setText(shown(attr.attrType, now));
    row.child("arrow").setVisible(then.has_value());
    row.child("then").setVisible(then.has_value());
    row.child<Label>("then").setText(shown(attr.attrType, then));
  }
}

std::string SectListMediator::refusalText(const GrowthStep& step) const {
  // A cool-down gives no words here because showStep writes its running time itself.
  if (step.refusal == 0 || step.refusal == kCoolingDown) return {};
  if (step.refusal == kLevelLimit) return text("Sect_AllLearnt");
  // Reaching this with the catalog chosen means that the player's level is too low; the needed
  // level is read from the first unlock condition of the sect.
  if (!chosenPosture()) {
    const Value& level = sect().config["UnlockCondition"].at(0)["factor1"].at(0);
    return text("Sect_OpensAtLevel", Value::map({{"level", level}}));
  }
  // A locked posture waits for a level of the catalog. The refusals that are left concern the
  // posture that has to be learnt before it.
  if (step.refusal == kLocked)
    return text("Sect_OnPage",
                Value::map({{"level", chosenPosture()->getConfig()["UnlockCondition"].at(0)["CatalogLevel"]}}));
  // When the configuration names no posture that can be found, a general text is used.
  const SectPosture* before =
      get<SectSystem>().getSectListOj().getPostureById(chosenPosture()->getConfig()["PrePosture"].view());
  return before ? text("Sect_LearnFirst", Value::map({{"pose", before->getName()}})) : text("Sect_NotYet");
}

// Raises the level by one in a Trial and reads the results from the models of that trial world. It
// assumes that a next level exists; showStep calls it only when the step raises a level.
SectListMediator::AfterStep SectListMediator::afterStep() const {
  Trial trial(world());
  // The path follows the layout of the player's data, for example
  // "sectInfo.sects.Sect_3.catalog.level" behind the prefix.
  const std::string path = kDevelop + "sectInfo.sects." + sect().id;
  if (chosenPosture())
    trial.set(path + ".postures." + chosenPosture()->getId() + ".level", chosenPosture()->getLevel() + 1);
  else
    trial.set(path + ".catalog.level", sect().catalog.getLevel() + 1);
  // The objects behind sect() and chosenPosture() still have the old level, so both are looked up
  // again by id in the trial world.
  SectList& sects = trial.world().get<SectList>();
  return {CombatSystem(trial.world()).topHeroesCombat(),
          chosenPosture() ? sects.getPostureById(chosenPosture()->getId())->getCDData().cd
                          : sects.getSectById(sect().id)->catalog.getCDData().cd};
}

// Draws the lower part of the card in one of three states: refused with a reason and no button,
// cooling down with a running time and the price to end it, or ready with the costs of the step.
void SectListMediator::showStep(const GrowthStep& step) {
  const bool coolsDown = step.refusal == kCoolingDown;
  const std::string id = chosenPosture() ? chosenPosture()->getId() : sect().id;
  const std::string why = refusalText(step);
  // An empty `why` also covers a cool-down, so the gain in combat is shown while the player waits.
  // A finer quality raises no level and therefore gets the zeros of an empty AfterStep.
  const bool rises = why.empty() && !(chosenPosture() && chosenPosture()->getCurQualityUp());
  const AfterStep then = rises ? afterStep() : AfterStep();
  // One text line serves the reason, the time that is left and the rest that will follow the step.
  child("card.why").setVisible(!why.empty() || coolsDown || then.coolDown > 0);
  child("card.foot").setVisible(why.empty());
  _strength->show(static_cast<std::int64_t>(CombatSystem(world()).topHeroesCombat()),
                  static_cast<std::int64_t>(then.combat));
  // Stop the old countdown before the return below; otherwise it would go on writing its time over
  // the text of the newly chosen card.
  _coolDown.stop();
  if (!why.empty()) return setText("card.why", why);
  // During a cool-down the price is that of ending it, which matches what a tap on the button then
  // does.
  _costs->show(coolsDown ? SectGrowth(world()).coolDownStep(id).costs : step.costs);
  // The cool-down is tested first because it changes the meaning of the button for catalog and
  // posture alike.
  setText("card.foot.btn_up", text(coolsDown                                               ? "Sect_GoOnNow"
                                   : chosenPosture() && chosenPosture()->getCurQualityUp() ? "Sect_Perfect"
                                   : chosenPosture()                                       ? "Sect_Practise"
                                                                                           : "Sect_Read"));
  if (!coolsDown && then.coolDown > 0)
    setText("card.why", text("Sect_WillRest", Value::map({{"time", timeSpan(world(), then.coolDown)}})));
  if (!coolsDown) return;
  // `id` is captured by value, so the countdown keeps asking for the item it was started for.
  _coolDown.start(
      client().stage().scheduler(), [this, id] { return get<SectSystem>().getSectListOj().secondsToRaise(id); },
      [this](double left) {
        // At the end a refresh takes the next step anew and so brings back the normal costs and
        // button text.
        if (left <= 0) return refresh();
        const std::string time = TimeUtil::formatTime("${HH}:${MM}:${SS}", left);
        setText("card.why", text("Sect_Rests", Value::map({{"time", time}})));
      });
}

void SectListMediator::onClickUp() {
  // The step is worked out again at the tap, since the bag or the cool-down may have changed after
  // the last drawing.
  const GrowthStep step = nextStep();
  const std::string id = chosenPosture() ? chosenPosture()->getId() : sect().id;
  const auto done = [this] {
    get<Audio>().play("Se_Click_Levelup");
    Movements::pop(child("card.head.plaque"));
  };
  // The same button ends a cool-down. This raises no level, so it goes without the sound and the
  // movement of `done`.
  if (step.refusal == kCoolingDown) {
    if (get<BagSystem>().checkCostEnough(SectGrowth(world()).coolDownStep(id).costs, Shortage::Source))
      get<SectSystem>().requestEndCd(id);
    return;
  }
  // The refusal is tested first, so the costs of a step that can't be taken are never checked. A
  // refusal of 0 doesn't mean that the player can pay.
  if (step.refusal != 0 || !get<BagSystem>().checkCostEnough(step.costs, Shortage::Source)) return;
  chosenPosture() ? get<SectSystem>().requestUpPosture(id, bind(done))
                  : get<SectSystem>().requestUpCatalog(id, bind(done));
}

}  // namespace qel
