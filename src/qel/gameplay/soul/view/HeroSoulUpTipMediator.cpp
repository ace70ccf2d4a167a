/*
 * Shows one soul with its wearers, effects, limits and price, and sends the player's wishes about
 * it to HeroSoulSystem. enterWithData binds the widgets and handlers and draws what stays the
 * same; refresh draws the rest and runs again whenever the player's data is synchronized. What may
 * be done with the soul is worked out in one place, SoulOffer, and kept in _offer, which both the
 * drawing and the button handlers read. Changes of who wears the soul close the popup, while a
 * raised level leaves it open.
 */
#include "qel/gameplay/soul/view/HeroSoulUpTipMediator.h"

#include <algorithm>
#include <set>

#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Cell.h"
#include "engine/widgets/Cutout.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/RichText.h"
#include "engine/widgets/ScrollView.h"
#include "qel/base/AlertView.h"
#include "qel/base/Events.h"
#include "qel/gameplay/chat/api.h"
#include "qel/gameplay/common/FittingFigure.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/GrowthCostsWidget.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/StrengthWidget.h"
#include "qel/gameplay/develop/BagSystem.h"
#include "qel/gameplay/develop/HeroSystem.h"
#include "qel/gameplay/develop/model/PrototypeFactory.h"
#include "qel/gameplay/develop/model/hero/Hero.h"
#include "qel/gameplay/develop/model/hero/HeroNumbers.h"
#include "qel/gameplay/develop/model/skill/SkillPrototype.h"
#include "qel/gameplay/develop/model/soul/HeroSoulLibRow.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/soul/controller/TemplePlace.h"
#include "qel/gameplay/soul/view/SoulPopups.h"
#include "qel/utils/Audio.h"
#include "qel/utils/Movements.h"

namespace qel {
namespace {

// Puts ", " before a word only when something is already there: "A" and "B" give "A, B", and an
// empty list gives "".
std::string joined(const std::vector<std::string>& words) {
  std::string all;
  for (const std::string& word : words) all += (all.empty() ? "" : ", ") + word;
  return all;
}

}  // namespace

// Sets up what must happen once: widgets, handlers, limits and recipe. The widgets have to be
// bound before refresh, which uses _costs and _strength without a test.
void HeroSoulUpTipMediator::enterWithData(const OpenSoul& data) {
  _data = data;
  _costs = &bindWidget<GrowthCostsWidget>("card.costs");
  _costs->setPayButton(view().child<Button>("card.foot.okbtn"), true);
  _strength = &bindWidget<StrengthWidget>("card.strength");
  onTap("card.foot.okbtn", &HeroSoulUpTipMediator::onClickUp);
  onTap("card.foot.putbtn", &HeroSoulUpTipMediator::onClickPut);
  onTap("card.foot.rebirthbtn", [this] {
    // The slot is read from _offer at the time of the tap, so the popup gets the one found by the
    // latest refresh.
    popup(kHeroSoulRebirthTipView, {_data.heroId, _offer.slotId, _data.soulId});
  });
  onTap("card.foot.btn_share", [this] {
    showChatShare(*this, MessageType::kHeroSoul, Value::map({{"soulId", _data.soulId}}));
  });
  onTap("card.foot.btn_temple", [this] {
    if (const auto unlock = SystemKeeper(world()).isUnlock("Soul_Temple"); !unlock) return showTip(unlock.tip);
    close();
    push(kHeroSoulTempleView);
  });
  // No way to the soul temple when the popup was opened there.
  child("card.foot.btn_temple").setVisible(data.isTemple && !data.heroId.empty());
  showWhileHeld("card.head.btn_type", "note");
  const std::string& kind = world().config().row<HeroSoulLibRow>(_data.soulId).type;
  setText("note.text", text(world().config().constant("HeroSoul_UIDesc")[kind]["desc"].text()));
  // After these events the soul has another wearer or one fewer, and the opening data in _data may
  // no longer fit, so the popup closes instead of drawing itself again.
  for (const auto& event : {EVT_LINKHEROSOUL_SUCC, EVT_DOWNHEROSOUL_SUCC, EVT_DOWNPUTHEROSOUL_SUCC})
    mapEvent<SoulChanged>(event, [this](const SoulChanged&) { close(); });
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &HeroSoulUpTipMediator::refresh);
  showLimits();
  if (_data.isTemple) showRecipe();
  refresh();
}

void HeroSoulUpTipMediator::didFinishEnterTransition() {
  setClickEnv("soul.info_panel", "card.effects");
  setClickEnv("soul.up_btn", "card.foot.okbtn");
  notifyWaiting("enter_soul_up_view");
}

// Draws all that can change while the popup is open. _offer has to be renewed first, because
// showEffects, showStrength and the buttons below depend on it. The soul may not be owned; then
// own is null and the level plaque stays hidden.
void HeroSoulUpTipMediator::refresh() {
  _offer = SoulOffer::of(world(), _data);
  const HeroSoulItem* own = soul();
  const HeroSoulLibRow& row = world().config().row<HeroSoulLibRow>(_data.soulId);
  setText("card.name", HeroSoulItem::getName(world(), _data.soulId));
  setText("card.head.type", get<HeroSoulSystem>().getSoulTypeName(row.type));
  child("card.head.plaque").setVisible(own != nullptr);
  if (own) {
    setText("card.head.plaque.level", std::to_string(own->getLevel()));
    setText("card.head.plaque.most", "/" + std::to_string(own->getLevelMax()));
  }
  showWearers();
  showEffects();
  showStrength();
  _costs->setVisible(_offer.canLevel);
  // own is used without a test, which relies on canLevel being set only for a soul that the player
  // has.
  if (_offer.canLevel) _costs->show(own->getCostByUpLevel());
  child("card.foot.okbtn").setVisible(_offer.canLevel);
  child("card.foot.putbtn").setVisible(_offer.canPut);
  child("card.foot.rebirthbtn").setVisible(_offer.canReset);
  child("card.foot.btn_share")
      .setVisible(own && !_data.isStudy && !_data.isTemple && SystemKeeper(world()).canShow("SoulShareOne"));
  std::string hint;
  // Only one reason is shown, the strongest first: a soul that does not fit the hero is reported
  // even if the slot is locked too, since opening the slot would not help.
  if (!_offer.fits) {
    hint = text("Hero_Soul_Limit3");
  } else if (_offer.locked) {
    const Value& quality = world().config().row<"HeroSoulSlot">(_offer.slotId)["Quality"];
    hint = text("Hero_Soul_Unclock1", Value::map({{"quality", get<HeroSystem>().getQualityName(quality.asInt())}}));
  } else if (_offer.atMost && !_data.isStudy) {
    hint = text("Soul_AtMost");
  }
  setText("card.hint", hint);
  child("card.hint").setVisible(!hint.empty());
}

// Fills the fixed places on the wall from the list of wearers. With one wearer, place 1 is shown
// and the places after it are hidden; wearers beyond kMostWearers would not appear.
void HeroSoulUpTipMediator::showWearers() {
  std::vector<std::string> wearers;
  if (const HeroSoulItem* own = soul()) wearers = own->getUseHeros();
  constexpr int kPlaces = HeroSoulItem::kMostWearers;
  for (int place = 1; place <= kPlaces; ++place) {
    const auto index = static_cast<std::size_t>(place - 1);
    const bool worn = index < wearers.size();
    Node& side = child("wall.wearer" + std::to_string(place));
    side.setVisible(worn);
    if (!worn) continue;
    const std::string& hero = wearers[index];
    side.child<Cutout>("shadow").setCutout(soulShade(world(), _data.soulId));
    Node& stand = side.child("figure");
    // refresh comes here again and again, so the old figure has to go before a new one is added,
    // or the figures would pile up.
    stand.removeChildren();
    stand.add(fittingFigure(hero, 190, 1.0f));
    side.child<Label>("sign.name").setText(get<HeroSystem>().getHeroName(hero).name);
    side.child("sign.btn_down").setVisible(soul()->canLearn());
    // The hero's id is captured by value, because wearers is gone when the button is tapped.
    onTap(side.child("sign.btn_down"), [this, hero] { takeOff(hero); });
  }
  child("wall.nobody").setVisible(wearers.empty());
  view().child<Cutout>("wall.nobody.shade").setCutout(soulShade(world(), _data.soulId));
}

// Rebuilds the list of effect cards from two hidden templates. A soul whose effect is at level 3
// of 10 gets a "now" card for level 3 and a "full" card for level 10; in the temple the first card
// is left out, and at the highest level the second one is.
void HeroSoulUpTipMediator::showEffects() {
  const HeroSoulLibRow& row = world().config().row<HeroSoulLibRow>(_data.soulId);
  const SkillPrototype& skill = world().get<PrototypeFactory>().getSkillPrototype(row.soulSkill);
  Node& list = view().child<ScrollView>("card.effects").content();
  list.removeChildren();
  const auto add = [&](const char* title, int level) {
    // A soul that is not owned counts as level 0 here, so its card is made from the "full"
    // template.
    Node& card = list.add(child(level == (soul() ? soul()->getAttrLevel() : 0) ? "now" : "full").clone());
    card.setVisible(true);
    card.child<Label>("title").setText(text(title, Value::map({{"level", level}})));
    card.child<RichText>("text").setText(skill.getDesc(level));
  };
  const int most = row.levelMax;
  if (soul() && !_data.isTemple) add("Hero_Soul_UI28", soul()->getAttrLevel());
  if (!_offer.atMost) add("Hero_Soul_UI26", most);
}

/// Shows how the soul's next level would change the combat of a hero who wears it, or how putting it on would.
void HeroSoulUpTipMediator::showStrength() {
  const auto wearers = soul() ? soul()->getUseHeros() : std::vector<std::string>();
  // Outside the study view the numbers are about a hero who really wears the soul: the given one
  // if he does, else the first wearer. With no wearer the id becomes empty, no hero is found and
  // the widget is hidden.
  std::string heroId = _data.heroId;
  if (!_data.isStudy && std::ranges::find(wearers, heroId) == wearers.end())
    heroId = wearers.empty() ? "" : wearers.front();
  const Hero* hero = get<HeroSystem>().getHeroById(heroId);
  _strength->setVisible(hero && (_offer.canLevel || _offer.canPut));
  if (!hero) return;
  const std::int64_t now = HeroNumbers::of(*hero).combat;
  std::int64_t then = now;
  // Putting on comes before raising, so if both are possible the widget shows the gain from
  // wearing the soul at its present level.
  if (_offer.canPut) {
    const Value worn = Value::map({{"soulId", _data.soulId}});
    then = HeroNumbers::with(*hero, Value::map({{"souls", Value::map({{_offer.slotId, worn}})}})).combat;
  } else if (_offer.canLevel) {
    // then is captured by reference and read right after this call, so previewLevel must run the
    // function before it returns. Combat has to be computed inside that function, where the higher
    // level counts.
    get<HeroSoulSystem>().getSoulById(_data.soulId)->previewLevel(soul()->getLevel() + 1, [&] {
      then = HeroNumbers::of(*hero).combat;
    });
  }
  _strength->show(now, then);
}

/// Shows who may wear the soul. Holding the button lists these heroes.
void HeroSoulUpTipMediator::showLimits() {
  const std::vector<std::string>& flags = world().config().row<HeroSoulLibRow>(_data.soulId).limitFlags;
  child("card.limits").setVisible(!flags.empty());
  if (flags.empty()) return;
  std::vector<std::string> names, heroes;
  // A hero may belong to several flags but is listed once, at his first mention: flags with heroes
  // 1, 2 and 2, 3 give 1, 2, 3.
  std::set<std::string> seen;
  for (const std::string& flag : flags) {
    names.push_back(text(world().config().constant("HeroSoulLimit_Name")[flag].text()));
    for (const std::string& hero :
         readFields<std::vector<std::string>>(world().config().constant("SoulTagsToHeros")[flag]))
      if (seen.insert(hero).second) heroes.push_back(get<HeroSystem>().getHeroName(hero).name);
  }
  setText("card.limits.names", text("Soul_For", Value::map({{"names", joined(names)}})));
  child("card.limits.btn_who").setVisible(!heroes.empty());
  setText("who.text", joined(heroes));
  showWhileHeld("card.limits.btn_who", "who");
}

// Adds one entry for each place of the recipe without clearing older ones, so it must run only
// once per popup. That is why enterWithData calls it and refresh does not.
void HeroSoulUpTipMediator::showRecipe() {
  for (const TemplePlace& place : templePlaces(world(), _data.soulId)) {
    Node& entry = child("card.recipe").add(child("ingredient").clone()).setVisible(true);
    showTemplePlace(entry.child<Cell>("item"), get<IconFactory>(), place);
    entry.child<Label>("name").setText(place.name);
    entry.child<Label>("amount").setText("×" + GameStyle::amountText(place.needed));
  }
  child("card.recipe").setVisible(true);
}

// Tests the offer and the price again at the tap; the bag is asked only if the soul can be raised
// at all, which also keeps soul() from being used when it is null.
void HeroSoulUpTipMediator::onClickUp() {
  if (!_offer.canLevel || !get<BagSystem>().checkCostEnough(soul()->getCostByUpLevel(), Shortage::Source)) return;
  get<HeroSoulSystem>().requesUpHeroSoul(
      _data.soulId, bind([this] {
        get<Audio>().play("Se_Click_Levelup");
        for (const char* shown : {"wall.wearer1.shadow", "wall.wearer2.shadow", "card.head.plaque"})
          Movements::pop(child(shown));
      }));
}

// Returns the first slot of this hero that holds the soul. The empty result means that he does not
// wear it.
std::string HeroSoulUpTipMediator::slotOf(const std::string& heroId) const {
  for (const HeroSoulSlot* slot : get<HeroSoulSystem>().getSoulSlotArray(heroId))
    if (slot->getSoulId() == _data.soulId) return slot->getId();
  return {};
}

// Asks before the soul is taken off. The slot is looked up only when the player agrees, so a
// change made while the question was open is taken into account.
void HeroSoulUpTipMediator::takeOff(const std::string& heroId) {
  get<Audio>().play("Se_Effect_Blackboard");
  const Value words = Value::map({{"heroname", get<HeroSystem>().getHeroName(heroId).name},
                                  {"soulname", HeroSoulItem::getName(world(), _data.soulId)}});
  popup(kAlertView,
        {.title = text("Common_Notice"),
         .content = text("Hero_Soul_UI85", words),
         .sureBtn = true,
         .cancelBtn = true,
         .notMaskClose = true},
        [this, heroId](const AlertAnswer& answer) {
          if (answer.response == AlertResponse::kOK)
            get<HeroSoulSystem>().requesDownHeroSoul(heroId, slotOf(heroId), _data.soulId);
        });
}

// Puts the soul on at once if it has room for another wearer. Otherwise the player is asked
// whether it may be taken from its first wearer, and one request then does both steps.
void HeroSoulUpTipMediator::onClickPut() {
  get<Audio>().play("Se_Click_Unlock_Shenqi");
  if (soul()->canPut()) return get<HeroSoulSystem>().requesPutHeroSoul(_data.heroId, _offer.slotId, _data.soulId);
  // Needs at least one wearer, since front() of an empty list is undefined. The id is copied
  // because the answer comes after this method has returned.
  const std::string from = soul()->getUseHeros().front();
  const Value words = Value::map({{"heroname1", get<HeroSystem>().getHeroName(from).name},
                                  {"heroname2", get<HeroSystem>().getHeroName(_data.heroId).name}});
  popup(kAlertView, {.content = text("Hero_Soul_Change", words), .sureBtn = true, .cancelBtn = true},
        [this, from](const AlertAnswer& answer) {
          if (answer.response == AlertResponse::kOK)
            get<HeroSoulSystem>().requesDownAndPutHeroSoul(from, slotOf(from), _data.heroId, _offer.slotId,
                                                           _data.soulId);
        });
}

}  // namespace qel
