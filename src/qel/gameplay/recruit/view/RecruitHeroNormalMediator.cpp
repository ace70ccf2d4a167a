/*
 * Builds posters with two draw buttons each and keeps prices, free draws, notes and the hero on
 * the stage current. setupView fills _offers once through addPoster and addOffer; refreshView then
 * updates every offer from the player's data. A tap hands the pool's id to RecruitDraws, and
 * EVT_PLAYER_SYNCHRONIZED brings the page up to date afterwards. Between such events
 * watchFreeDraws compares the stored free flags with the clock every second. Pool ids are a
 * poster's name with "Once" or "Ten", and refreshNotes rebuilds them from the node names.
 */
#include "qel/gameplay/recruit/view/RecruitHeroNormalMediator.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Backdrop.h"
#include "engine/Pictures.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/CheckBox.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "legs/TimeUtil.h"
#include "qel/base/Events.h"
#include "qel/gameplay/common/FittingFigure.h"
#include "qel/gameplay/develop/BagSystem.h"
#include "qel/gameplay/develop/HeroSystem.h"
#include "qel/gameplay/develop/model/recruit/Recruit.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/recruit/api.h"
#include "qel/gameplay/recruit/controller/RecruitDraws.h"
#include "qel/gameplay/recruit/view/DrawPriceWidget.h"
#include "qel/gameplay/recruit/view/LimitHeroBoxMediator.h"

namespace qel {
namespace {

// Seconds until another hero shows himself.
constexpr float kHeroSeconds = 7;
// The height serves twice: it sizes the figure and is the distance that it falls onto the podium.
constexpr float kHeroHeight = 290, kMaxScale = 2;

}  // namespace

void RecruitHeroNormalMediator::adjustLayout(const ViewFrame& frame) {
  BaseViewMediator::adjustLayout(frame);
  adaptBackground(view().find("backgroundBG"));
}

void RecruitHeroNormalMediator::setupView(const RecruitPools& pools) {
  // Must be set first, because heroUp() finds the activity through it, and the boxes, the notes
  // and the hero all follow from heroUp().
  _activityId = pools.activityId;
  if (!_activityId.empty()) {
    addPoster("HeroUp_", "casting");
  } else {
    if (!pools.equipOnly) {
      addPoster("HeroDiamond", "IM_DiamondDraw");
      addPoster("HeroGold", "IM_GoldDraw");
    }
    addPoster("Equip", "wardrobe");
  }
  _canSaveCoupons = _activityId.empty() && !pools.equipOnly;
  child("rack").setVisible(pools.equipOnly);
  auto& coupons = view().child<CheckBox>("coupons");
  // The box and the stored flag are opposites: ticked means that coupons are spent. It is set
  // before the handler is connected, so that the initial state isn't written back.
  coupons.setOn(!get<RecruitDraws>().savesCoupons());
  keep(coupons.changed().connect([this](bool pay) {
    get<RecruitDraws>().setSavesCoupons(!pay);
    refreshView();
  }));
  child("btn_box").setVisible(!pools.equipOnly);
  onTap("btn_box", [this] { heroUp() ? popup(kLimitHeroBoxView, {_activityId}) : popup(kRecruitHeroBoxView); });
  redPoint("btn_box", [this] {
    const std::vector<Recruit::Box> all = boxes();
    return std::ranges::any_of(all, [](const Recruit::Box& box) { return box.state == RecruitBoxState::kCanReceive; });
  });
  // Each branch above adds a poster, so there is a first offer. It is a "Once" pool, for example
  // HeroDiamondOnce on the full page.
  onTap("btn_rates", [this] { popup(kRecruitPublicityView, {_offers.front().poolId}); });
  mapEvent(EVT_PLAYER_SYNCHRONIZED, [this](const Value&) { refreshView(); });
  every(1, [this] { watchFreeDraws(); });
  // An activity has a single hero, who is shown once below and needs no timer.
  if (!heroUp()) every(kHeroSeconds, [this] { showNextHero(); });
  refreshView();
  showNextHero();
}

// The name has three uses: "Equip" names the node, gives the title key Recruit_Equip and begins
// the pool ids EquipOnce and EquipTen. A new poster needs all of them to match.
void RecruitHeroNormalMediator::addPoster(const char* name, const char* icon) {
  Node& poster = child("posters").add(child("poster").clone());
  poster.setVisible(true).setName(name);
  poster.child<Sprite>("icon").setPicture(Pictures::icon(icon, 54));
  poster.child<Label>("title").setText(text(std::string("Recruit_") + name));
  addOffer(poster, "btn_once", std::string(name) + "Once");
  addOffer(poster, "btn_ten", std::string(name) + "Ten");
}

// The handlers copy the pool's id instead of referring to the Offer, because _offers may move its
// elements while it grows. "Once" is added before "Ten", and refreshView relies on that order for
// the last offer.
void RecruitHeroNormalMediator::addOffer(Node& poster, const char* name, const std::string& poolId) {
  auto& button = poster.child<Button>(name);
  _offers.push_back({poolId, &button, &bindWidget<DrawPriceWidget>(button.child("cost"))});
  onTap(button, [this, poolId] { get<RecruitDraws>().draw(poolId); });
  redPoint(button, [this, poolId] { return Recruit(world()).isFree(poolId); });
  setClickEnv("recruit." + poolId, button);
}

void RecruitHeroNormalMediator::refreshView() {
  bool hasBest = false;
  for (Offer& offer : _offers) {
    // Stored for watchFreeDraws, which takes a difference from this value as the sign that the
    // page is out of date.
    offer.free = Recruit(world()).isFree(offer.poolId);
    offer.price->show(get<RecruitDraws>().price(offer.poolId).costs);
    const char* draws = offer.poolId.ends_with("Once") ? "Recruit_Once" : "Recruit_Ten";
    // The first free draw has the main button. When none is free, the second button of a page with only two has it.
    const bool best = !hasBest && (offer.free || (_offers.size() == 2 && &offer == &_offers.back()));
    hasBest = hasBest || best;
    offer.button->setStyle(best ? Button::Style::Main : Button::Style::Plain);
    offer.button->child<Label>("what").setText(offer.free ? get<RecruitDraws>().freeDrawText(offer.poolId)
                                                          : text(draws));
  }
  const bool hasCoupons = get<BagSystem>().getItemCount("IM_DiamondDraw") > 0;
  child("saving").setVisible(_canSaveCoupons && hasCoupons);
  const std::vector<Recruit::Box> all = boxes();
  // The number of the next draw. After 9 draws it is 10, so the hint shows if a box is due at
  // exactly 10; a box at 20 doesn't count yet.
  const int next = (heroUp() ? heroUp()->getDrawTimes() : Recruit(world()).boxTimes()) + 1;
  child("box_near").setVisible(child("btn_box").visible() && std::ranges::any_of(all, [next](const Recruit::Box& box) {
                                 return box.times == next;
                               }));
  refreshNotes();
}

// Null when the id isn't found or belongs to another kind of activity; callers then fall back to
// the pools that are always open. It is looked up anew each time, so no pointer is kept.
const LimitHeroUpActivity* RecruitHeroNormalMediator::heroUp() const {
  return dynamic_cast<const LimitHeroUpActivity*>(get<ActivitySystem>().getActivityById(_activityId));
}

std::vector<Recruit::Box> RecruitHeroNormalMediator::boxes() const {
  return heroUp() ? heroUp()->getTimesBoxList() : Recruit(world()).boxes();
}

/// The text on a poster that tells what its pool promises.
std::string RecruitHeroNormalMediator::noteOf(const std::string& poster) const {
  const std::string promise = get<RecruitDraws>().promiseText(poster + "Once");
  if (!promise.empty()) return promise;
  return text(_activityId.empty() ? "Recruit_" + poster + "_Note" : "Activity_Over");
}

/// Writes on each poster what its pool promises, and when the next free draw comes; on a locked one what unlocks it.
void RecruitHeroNormalMediator::refreshNotes() {
  const Recruit recruit(world());
  for (const auto& poster : child("posters").children()) {
    // The "Once" pool speaks for the whole poster: its unlock condition hides or shows both
    // buttons, and its free draw gives the countdown.
    const std::string poolId = poster->name() + "Once";
    const auto unlock = SystemKeeper(world()).isUnlock(recruit.pool(poolId)["Unlock"].view());
    for (const char* button : {"btn_once", "btn_ten"}) poster->child(button).setVisible(unlock.unlocked);
    const std::int64_t free = recruit.nextFreeTime(poolId);
    // From milliseconds to seconds: a time 5400000 ms ahead gives 5400. Zero or less means that
    // there is nothing to wait for, and the countdown is left out.
    const double left = static_cast<double>(free - world().serverMillis()) / 1000;
    const Value words = Value::map({{"time", TimeUtil::formatTime("${HH}:${MM}:${SS}", left)}});
    auto& note = poster->child<Label>("note");
    const std::string now = unlock ? noteOf(poster->name()) + (left > 0 ? " " + text("Recruit_FreeIn", words) : "")
                                   : text("Recruit_Locked", Value::map({{"condition", unlock.missing}}));
    // This runs every second, and often nothing has changed, so the label is touched only for a
    // new text.
    if (note.text() != now) note.setText(now);
  }
}

/// A free draw comes with time, without new data, so this runs every second.
void RecruitHeroNormalMediator::watchFreeDraws() {
  const Recruit recruit(world());
  // While all flags agree, only the countdowns need new text. After a difference refreshView
  // stores the new flags, so the next second is cheap again.
  if (std::ranges::all_of(_offers, [&](const Offer& offer) { return offer.free == recruit.isFree(offer.poolId); }))
    return refreshNotes();
  refreshView();
  refreshRedPoints();
}

void RecruitHeroNormalMediator::showNextHero() {
  const Value& heroes = world().config().constant("DrawCard_RandomHero_Exhibition");
  // Also keeps the modulo below from dividing by zero.
  if (heroes.empty()) return;
  // The counter runs on and the remainder wraps it: three heroes come as 0, 1, 2, 0. With an
  // activity it isn't used.
  const std::string id = heroUp() ? heroUp()->getHeroId() : heroes.at(_nextHero++ % heroes.size()).text();
  auto& place = view().child<Backdrop>("backgroundBG");
  if (_figure) _figure->remove();
  _figure = &place.add(fittingFigure(id, kHeroHeight, kMaxScale));
  const Vec2 podium = place.podium();
  _figure->setPosition(podium.x, podium.y + kHeroHeight);
  // "win" starts only after the fall of 0.3 seconds. The pointer is copied, so the call means this
  // figure even if _figure has changed.
  _figure->run(
      sequence({moveTo(0.3f, podium).eased(Ease::inCubic), call([figure = _figure] { figure->play("win"); })}));

  const Value& words = world().config().constant("DrawCard_Bubble")[id];
  setText("speech.bubble.name", get<HeroSystem>().getHeroName(id).name);
  // Only the first line listed for a hero is used; a hero without any gets an empty bubble.
  setText("speech.bubble.words", words.empty() ? "" : text(words.at(0).text()));
}

}  // namespace qel
