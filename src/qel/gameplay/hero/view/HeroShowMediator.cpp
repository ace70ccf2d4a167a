/*
 * Fills the page about one hero, which has two faces: "owned" with numbers, advice and equipment,
 * and "stranger" with the cost of getting the hero, skills and souls. refreshView picks the face
 * by whether hero() is null, and runs at setup and after each synchronization of the player's
 * data. Rows of equipment and skills are built once and then refilled, so their tap handlers ask
 * for heroId() only when tapped. Souls are built anew each time.
 */
#include "qel/gameplay/hero/view/HeroShowMediator.h"

#include <algorithm>
#include <array>

#include "config/ConfigReader.h"
#include "engine/Clip.h"
#include "engine/Pictures.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Cell.h"
#include "engine/widgets/Label.h"
#include "qel/base/Events.h"
#include "qel/base/ViewNode.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/ItemTipsView.h"
#include "qel/gameplay/develop/BagSystem.h"
#include "qel/gameplay/develop/EquipSystem.h"
#include "qel/gameplay/develop/HeroSystem.h"
#include "qel/gameplay/develop/SkillSystem.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/PrototypeFactory.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/equip/HeroEquip.h"
#include "qel/gameplay/develop/model/hero/Hero.h"
#include "qel/gameplay/develop/model/hero/HeroBaseRow.h"
#include "qel/gameplay/develop/model/hero/HeroGrowth.h"
#include "qel/gameplay/develop/model/hero/HeroPrototype.h"
#include "qel/gameplay/develop/model/hero/Relation.h"
#include "qel/gameplay/develop/model/skill/SkillPrototype.h"
#include "qel/gameplay/develop/model/soul/HeroSoulItem.h"
#include "qel/gameplay/develop/model/soul/HeroSoulLibConfig.h"
#include "qel/gameplay/develop/model/soul/HeroSoulLibRow.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/equip/api.h"
#include "qel/gameplay/hero/controller/BestAdvice.h"
#include "qel/gameplay/hero/view/HeroAttrWidget.h"
#include "qel/gameplay/hero/view/SkillTexts.h"
#include "qel/gameplay/luckybag/api.h"
#include "qel/utils/LocalStorage.h"

namespace qel {

void HeroShowMediator::setupView() {
  // Must come before refreshView below, which uses this widget at once.
  _attributes = &bindWidget<HeroAttrWidget>("owned.attributes");
  onTap("stranger.join.btn_join", &HeroShowMediator::onClickMake);
  onTap("stranger.join.btn_debris", [this] { popup(kAllPowerfulTabView, {heroId()}); });
  setClickEnv("heroshow.compare_btn", "stranger.join.btn_join");
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &HeroShowMediator::refreshIfShown);
  mapEvent(EVT_LUCKBAG_DIFFSTATE, [this](const None&) {
    // The state may change while another page is in front; then nothing is announced.
    if (ViewNode::of(*this).visible()) get<LuckBagSystem>().announce();
  });
  refreshView();
}

void HeroShowMediator::refreshView() {
  // Only a change of hero makes the widget forget, and it must do so before it gets the new hero's
  // numbers. A refresh of the same hero leaves its memory alone.
  if (_shownHero != heroId()) _attributes->forget();
  _shownHero = heroId();
  const Hero* own = hero();
  child("owned").setVisible(own != nullptr);
  child("stranger").setVisible(own == nullptr);
  setText("about", get<HeroSystem>().getHeroShowData(heroId()).roleDesc);
  if (own) return showOwned(*own);
  showNotOwned();
}

void HeroShowMediator::showOwned(const Hero& hero) {
  _attributes->show(HeroNumbers::of(hero));
  showAdvice(hero);
  showEquipment(hero);
}

/// Shows the step that would help this hero most now. A tap leads there.
void HeroShowMediator::showAdvice(const Hero& hero) {
  const HeroAdvice advice = bestAdvice(client(), hero, screen());
  child("owned.advice").setVisible(advice.gain > 0);
  // Without a gain the advice is hidden, and its text and tap may stay as they were.
  if (advice.gain <= 0) return;
  setText("owned.advice.text", text("Hero_Advice", Value::map({{"what", advice.what}, {"num", advice.gain}})));
  onTap("owned.advice", advice.open);
}

/// Shows each piece of equipment with the hero's relation to it.
void HeroShowMediator::showEquipment(const Hero& hero) {
  Node& grid = child("owned.ties");
  const bool open = SystemKeeper(world()).isUnlock("Hero_Equip").unlocked;
  for (const auto& equip : hero.getEquips()) {
    const int place = equip->getIndex();
    // Places count from 1, and the grid grows by at most one tie per piece. The pieces must
    // therefore come in order without gaps: with one tie in the grid, place 3 would add the second
    // and then reach for a third.
    if (static_cast<int>(grid.children().size()) < place) {
      Node& added = grid.add(child("tie").clone());
      added.setVisible(true).setName("tie" + std::to_string(place));
      // Captures the place and not the piece, because the tie stays when the page turns to another
      // hero.
      onTap(added.child("item"), [this, place] { openEquipment("Hero_Equip", EquipViewType::kLevel, place); });
      setClickEnv("equip.equip_" + std::to_string(place), added.child("item"));
      onTap(added.child("btn_tie"), [this, place] { openEquipment("Hero_Relation", EquipViewType::kEvolve, place); });
    }
    Node& tie = *grid.children()[static_cast<std::size_t>(place - 1)];
    Cell& cell = tie.child<Cell>("item");
    cell.setPicture(Pictures::get(equip->getIcon()));
    cell.setQuality(HeroEquip::getColorIndex(equip->getQuality()));
    // While equipment is locked, a cell shows a lock and neither level nor red point. It can still
    // be tapped, and then tells how to unlock it.
    cell.setCount(open ? std::to_string(equip->getLevel()) : "");
    cell.setLocked(!open);
    const EquipSystem& costumes = get<EquipSystem>();
    cell.setRedPoint(open && (costumes.hasLevelUpTip(hero.getId(), equip->getId()) ||
                              costumes.hasSingleEquipRedPointByHeroId(hero.getId(), equip->getId())));
    const Relation* relation = hero.getRelationById(equip->getRelationId());
    tie.child<Label>("btn_tie.title").setText(equip->getName());
    // A relation that isn't there and one that isn't active look the same: both show the text for
    // no tie.
    tie.child<Label>("btn_tie.level")
        .setText(relation && relation->getIsActive()
                     ? text("Hero_TieLevel",
                            Value::map({{"level", relation->getLevel()}, {"most", relation->getMaxLevel()}}))
                     : text("Hero_TieNone"));
    tie.child("btn_tie.news")
        .setVisible(get<HeroSystem>().hasRedPointByRelationId(hero.getId(), equip->getRelationId()));
  }
  if (open) showFirstOpen();
}

void HeroShowMediator::showFirstOpen() {
  // The key contains noteId, so notes with different ids don't mix.
  const std::string seen = "EquipSystemFirstOpen" + client().noteId();
  if (client().storage().boolean(seen)) return;
  for (const auto& tie : child("owned.ties").children()) {
    Node& item = tie->child("item");
    // The shine of this piece has not ended yet.
    if (item.find("firstOpen")) continue;
    auto& shine = item.make<Clip>("icon_zhuangbeikaiqiguangxiao");
    shine.setName("firstOpen").setPosition(item.size().width / 2, item.size().height / 2);
    // The note is stored when a shine ends, not when it starts, so leaving the page early lets it
    // play again next time. The first piece to finish settles it for all. remove() comes last,
    // since `shine` must not be used after it.
    shine.atEnd([this, seen, &shine] {
      client().storage().set(seen, true);
      shine.remove();
    });
    shine.playOnce();
  }
}

// The function is only checked for its unlock, while `page` picks what opens. As a tie's item and
// its button name different functions, one may open the screen while the other still shows a tip.
void HeroShowMediator::openEquipment(const char* function, EquipViewType page, int place) {
  const auto unlock = SystemKeeper(world()).isUnlock(function);
  if (!unlock) return showTip(unlock.tip);
  push(kEquipView, {heroId(), place, static_cast<int>(page)});
}

void HeroShowMediator::showNotOwned() {
  const Amount cost = HeroGrowth(world()).composeCost(heroId());
  const std::int64_t held = get<BagSystem>().getItemCount(cost.id);
  const bool enough = held >= cost.amount;
  get<IconFactory>().show(view().child<Cell>("stranger.join.item"), cost.id, 0, {.size = 84});
  // Holding 30 of 50 gives 60 percent. The smaller number caps 80 of 50 at 100, and the divisor of
  // at least 1 keeps a cost of 0 from dividing by zero.
  view()
      .child<Bar>("stranger.join.bar")
      .setPercent(100.0f * static_cast<float>(std::min(held, cost.amount)) /
                  static_cast<float>(std::max<std::int64_t>(cost.amount, 1)));
  setText("stranger.join.count", GameStyle::amountText(held) + " / " + GameStyle::amountText(cost.amount));
  // The same comparison as in onClickMake, so the text tells which of its two ways a tap will
  // take.
  setText("stranger.join.btn_join", text(enough ? "Hero_Join" : "Hero_FindSnippets"));
  child("stranger.join.btn_join.news").setVisible(enough);
  showSkills();
  showSouls();
  // Looks up the hero's star skill at its highest level. Only the first effect is shown, and
  // without effects the text is emptied, which also clears the last hero's.
  const auto star = world().config().row<"HeroStarSkill">(world().config().row<HeroBaseRow>(heroId()).starSkill);
  const auto effects = world()
                           .get<PrototypeFactory>()
                           .getSkillPrototype(star["StarSkill"].view())
                           .getEffectDescs(star["LevelMax"].asInt(1));
  setText("stranger.star", effects.empty() ? "" : text("Hero_AtFullStars", Value::map({{"effect", effects.front()}})));
}

void HeroShowMediator::showSkills() {
  constexpr std::size_t kShown = 4;
  Node& row = child("stranger.skills");
  std::vector<std::string> slots = get<SkillSystem>().getSkillShowList();
  // A plain resize to kShown would pad a short list with empty slots. This way 6 slots become 4,
  // and 3 stay 3.
  slots.resize(std::min(slots.size(), kShown));
  for (std::size_t i = 0; i < slots.size(); ++i) {
    // The tap is attached only when the cell is made, so refreshes don't add handlers. The popup
    // gets all shown slots and a position counted from 1: the first cell sends 1.
    if (row.children().size() <= i)
      onTap(row.make<Cell>(72), [this, slots, i] {
        popup(kSkillShowTipView, {heroId(), slots, static_cast<int>(i) + 1});
      });
    auto& cell = row.children()[i]->as<Cell>();
    showSkillIcon(cell, get<SkillSystem>().getSkillShowData(heroId(), slots[i]));
    // Has to follow showSkillIcon, so that no count set there remains.
    cell.setCount("");
  }
}

/// Shows the hero's fixed souls.
void HeroShowMediator::showSouls() {
  // `auto` makes this a list of its own, so the sorting below leaves the prototype's order alone.
  auto souls = world().get<PrototypeFactory>().getHeroPrototype(heroId()).getOwnSoulList();
  // Sorts by kind in the order of kKinds, then by falling index, hence the minus sign. A kTalent
  // soul with index 2 ranks (0, -2), before one with index 1 at (0, -1), and a kAnger soul starts
  // with 1. An unlisted kind gets 3 and goes last.
  const auto rank = [this](const HeroPrototype::OwnSoul& soul) {
    constexpr std::array kKinds = {HeroSoulType::kTalent, HeroSoulType::kAnger, HeroSoulType::kHalo};
    const std::string& kind = world().config().row<HeroSoulLibRow>(soul.soulId).type;
    return std::pair(std::ranges::find(kKinds, kind) - kKinds.begin(), -soul.index);
  };
  std::ranges::sort(souls, [&](const auto& a, const auto& b) { return rank(a) < rank(b); });
  Node& row = child("stranger.souls");
  // Removing the old cells also drops their taps, which hold the souls of the hero shown before.
  row.removeChildren();
  for (const HeroPrototype::OwnSoul& soul : souls) {
    const HeroSoulLibRow& config = world().config().row<HeroSoulLibRow>(soul.soulId);
    Cell& cell = row.make<Cell>(56);
    cell.setIcon("soul" + HeroSoulLibConfig(world()).getAnimal(soul.soulId));
    cell.setQuality(config.quality);
    // Soul and skill are captured by value, because the sorted list is gone by the time of a tap.
    onTap(cell, [this, soul, skill = config.soulSkill] {
      const Value where = Value::map({{"soulId", soul.soulId}, {"heroId", heroId()}, {"slotId", soul.slotId}});
      // If the link doesn't open, a tip with the soul's name and its first effect at level 1 takes
      // its place.
      if (openLink("view://HeroSoulUpTipView&viewType=popup&showSlotLock=true", where)) return;
      const auto effects = world().get<PrototypeFactory>().getSkillPrototype(skill).getEffectDescs(1);
      showTip(text("Hero_SoulOf", Value::map({{"name", HeroSoulItem::getName(world(), soul.soulId)},
                                              {"effect", effects.empty() ? "" : effects.front()}})),
              3);
    });
  }
}

// Cost and stock are read again at the tap. With too few pieces the tap shows where to find them
// and sends no request.
void HeroShowMediator::onClickMake() {
  const Amount cost = HeroGrowth(world()).composeCost(heroId());
  if (get<BagSystem>().getItemCount(cost.id) < cost.amount)
    return popup(kSourceView, {.id = cost.id, .needNum = cost.amount, .hasWipeTip = true});
  const auto stars = world().config().row<HeroBaseRow>(heroId()).baseStar;
  // Id and stars are captured before the request, so the recruit screen shows the hero that was
  // asked for, even if the page has turned to another by then.
  get<BagSystem>().requestComposeHero(
      cost.id, bind([this, id = heroId(), stars] {
        push(kRecruitShowHeroView, {{.type = RewardType::kHero, .code = id, .amount = stars}, {}});
      }));
}

}  // namespace qel
