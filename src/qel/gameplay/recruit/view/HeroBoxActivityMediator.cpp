/*
 * Runs the page on which boxes are opened. setupView builds the page once and starts the timers of
 * the feed; refreshView rewrites prices and the promise when player data arrive. An opening goes
 * from doRecruit through the request to beginRecruit, then to revealNext once per box and once
 * more for the result popup, whose closing calls restoreUiPanels. _busy spans this whole path,
 * blocking a second opening and holding back refreshes, while _openedBoxes and _revealedBoxes
 * carry the rewards from step to step.
 */
#include "qel/gameplay/recruit/view/HeroBoxActivityMediator.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/CheckBox.h"
#include "engine/widgets/Label.h"
#include "legs/TimeUtil.h"
#include "qel/base/Events.h"
#include "qel/gameplay/common/CostWidget.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/api.h"
#include "qel/gameplay/hero/api.h"
#include "qel/gameplay/recruit/controller/RecruitDraws.h"
#include "qel/gameplay/recruit/model/HeroBoxReveal.h"
#include "qel/gameplay/recruit/view/HeroBoxActivityResultMediator.h"
#include "qel/gameplay/recruit/view/HeroBoxCanGetHeroMediator.h"
#include "qel/utils/Audio.h"
#include "qel/utils/Movements.h"

namespace qel {
namespace {

// Lines of the feed that are visible at a time.
constexpr std::size_t kLines = 3;

/// The row whose lamp announces a reward: 0 for a hero, 1 for hero pieces, 2 for other items.
std::size_t lampOf(World& world, const Reward& found) {
  // Pieces that replace a hero the player owns count as a hero here, so they light lamp 0 and not
  // lamp 1.
  if (isHeroReveal(world, found)) return 0;
  return getRecruitRewardType(world, found) == RecruitRewardType::kPiece ? 1 : 2;
}

/// The text for a hero's rarity. The player's own hero may have become rarer than the table says.
std::string rarityOf(const Actor& screen, std::string_view hero) {
  return screen.text("Rarity_" + std::to_string(screen.get<HeroSystem>().getHeroShowData(hero).rarity));
}

}  // namespace

// Looked up by id on each call and not stored. The result is null when the id leads to no activity
// or to one of another class, which is why refreshView, requestFeed and doRecruit, which run again
// later, test it.
const HeroBoxActivity* HeroBoxActivityMediator::boxes() const {
  return dynamic_cast<const HeroBoxActivity*>(get<ActivitySystem>().getActivityById(_data.activityId));
}

void HeroBoxActivityMediator::adjustLayout(const ViewFrame& frame) {
  BaseViewMediator::adjustLayout(frame);
  adaptBackground(view().find("backgroundBG"));
}

void HeroBoxActivityMediator::setupView(const HeroBoxes& data) {
  constexpr float kFeedEvery = 30, kLineEvery = 2;
  _data = data;
  // Without the activity nothing is built and no timer or event handler is set up.
  if (!boxes()) return;
  const std::string hero = boxes()->getHeroId();
  Node& place = child("stage.idle.hero");
  auto figure = std::make_unique<Figure>(hero, 1.225f);
  figure->play("win", true);
  place.add(std::move(figure)).setTouchable(false).setPosition(place.size().width / 2, 0);
  onTap(place, [this, hero] { popup(kNewHeroView, {.heroId = hero}); });
  setText("stage.idle.plate.name", get<HeroSystem>().getHeroName(hero).name);
  setText("stage.idle.plate.rarity", rarityOf(*this, hero));
  onTap("panels.preview_btn", [this] { popup(kRecruitPublicityView, {boxes()->getPool(0)}); });
  onTap("panels.canget", [this] { popup(kHeroBoxCangetHeroView, {boxes()->getObtainableHeroes()}); });
  // Ways count from 0 but the buttons from 1, so way 0 belongs to "panels.btn1". This loop must
  // run before refreshView, which uses the pointers in _costs.
  for (int way = 0; way < HeroBoxActivity::kWays; ++way) {
    const std::string button = "panels.btn" + std::to_string(way + 1);
    _costs[way] = &bindWidget<CostWidget>(button + ".cost", {});
    onTap(button, [this, way] { doRecruit(way); });
    redPoint(button, [this, way] { return boxes() && boxes()->getFreeTimes(way) > 0 && boxes()->isOpenToPlayer(); });
  }
  auto& coupons = view().child<CheckBox>("panels.CheckBox");
  // The state is set before the handler is connected, so that filling in the server's choice does
  // not send it back as a new request.
  coupons.setOn(boxes()->getUseSoulCoupon());
  keep(coupons.changed().connect([this](bool on) {
    get<ActivitySystem>().requestDoActivity(
        _data.activityId, Value::map({{"doActivityType", HeroBoxActivity::kChooseCoupons}, {"ifUseNewCoupon", on}}));
  }));
  onTap("stage.standby", [this] { revealNext(); });
  onTap("reveal", [this] { revealNext(); });
  mapEvent(EVT_PLAYER_SYNCHRONIZED, [this](const Value&) { refreshView(); });
  // showChances must precede refreshView: it adds the copy of "promise" to "cues", where
  // refreshView writes its text.
  showChances();
  showHeroes();
  showSaying(hero);
  refreshView();
  Movements::slideIn(child("stage.idle.plate"), {0, -60}, 0.2f);
  Movements::riseInTurn(child("panels"));
  requestFeed();
  // A new feed is requested every 30 and the lines move by one find every 2, so the list advances
  // about 15 places before an answer starts it again from the first find.
  askEvery(kFeedEvery, [this] { requestFeed(); });
  every(kLineEvery, [this] {
    ++_firstFind;
    showFeed();
  });
}

/// Shows one of the hero's sayings for some seconds.
void HeroBoxActivityMediator::showSaying(std::string_view hero) {
  constexpr float kFade = 0.2f, kStays = 5;
  const Value& lines = world().config().constant("DrawCard_Bubble")[hero];
  Node& bubble = child("stage.idle.bubble").setVisible(lines.size() > 0);
  // Leaves before the random draw, which needs at least one line to choose from.
  if (lines.size() == 0) return;
  // The draw is used as a number from 1 to the count of lines, hence the - 1 for the index.
  const int line = world().random().random(static_cast<int>(lines.size()));
  setText("stage.idle.bubble.words", text(lines.at(static_cast<std::size_t>(line - 1)).view()));
  bubble.setOpacity(0).run(sequence({fadeIn(kFade), delay(kStays), hide()}));
}

void HeroBoxActivityMediator::refreshView() {
  // While a box opens, the number of openings until the next sure hero would tell what is in it.
  if (!boxes() || _busy) return;
  setText("cues.promise",
          text("HeroBox_Promise", Value::map({{"name", get<RecruitDraws>().promisedName(boxes()->getHeroId())},
                                              {"num", boxes()->getPromise()}})));
  // The main button is the one for a single box while that is free, else the one for five boxes.
  const int best = boxes()->getPrice(0).id.empty() ? 0 : 1;
  // An empty id in the price means a free opening: the cost is hidden and the button says so. For
  // example, with one free single opening, button 1 is the main one and shows no cost, while
  // button 2 is plain and shows the price for five.
  for (int way = 0; way < HeroBoxActivity::kWays; ++way) {
    const HeroBoxActivity::Price price = boxes()->getPrice(way);
    const bool free = price.id.empty();
    view()
        .child<Button>("panels.btn" + std::to_string(way + 1))
        .setStyle(way == best ? Button::Style::Main : Button::Style::Plain);
    _costs[way]->setVisible(!free);
    if (!free) _costs[way]->setCost({.id = price.id, .amount = price.amount});
    setText("panels.btn" + std::to_string(way + 1) + ".what", text(free       ? "Tapgold_Tips12"
                                                                   : way == 0 ? "HeroBox_Once"
                                                                              : "HeroBox_Five"));
  }
}

void HeroBoxActivityMediator::showChances() {
  // lampOf returns a place in _chanceRows, so the rows of "proShow" have to come in its order:
  // hero, hero pieces, other items.
  for (const Value& chance : boxes()->getProShow().items()) {
    Node& row = child("cues").add(child("cue").clone()).setVisible(true);
    _chanceRows.push_back(&row);
    row.child<Label>("what").setText(text(chance["desc"].text()));
    // Rounds to whole percent, halves upwards: 0.125 is shown as 13%, and 0.004 as 0%.
    row.child<Label>("odds").setText(std::to_string(std::lround(chance["num"].number() * 100)) + "%");
  }
  child("cues").add(child("promise").clone()).setVisible(true);
  lightLamps({});
}

/// Lights the lamps of all rows, or only that of one row.
void HeroBoxActivityMediator::lightLamps(std::optional<std::size_t> only) {
  // Each row has three lamps and can light only the one with its own number: row 1 lights "on2".
  // With `only` = 1 that is the single lamp left on, and without `only` rows 0 to 2 each light
  // theirs. A fourth row would stay dark.
  for (std::size_t cue = 0; cue < _chanceRows.size(); ++cue)
    for (std::size_t colour = 0; colour < 3; ++colour)
      _chanceRows[cue]
          ->child("lamp.on" + std::to_string(colour + 1))
          .setVisible(colour == cue && (!only || *only == cue));
}

void HeroBoxActivityMediator::showHeroes() {
  for (const auto& [hero, star] : boxes()->getObtainableHeroes()) {
    Node& head = child("panels.canget.heroes").add(child("head").clone()).setVisible(true).setTouchable(false);
    head.child("face").add(makePortrait(hero, 46)).setPosition(23, 23);
    head.child<Label>("rarity").setText(rarityOf(*this, hero));
  }
}

void HeroBoxActivityMediator::requestFeed() {
  if (!boxes()) return;
  get<ActivitySystem>().requestDoActivity(
      _data.activityId, Value::map({{"doActivityType", HeroBoxActivity::kFeed}}), bind([this](const Value& answer) {
        // An answer replaces the old list as a whole. Each reward becomes a line of its own, so a
        // message with two rewards gives two finds with the same nickname.
        _finds.clear();
        for (const auto& message : readFields<std::vector<HeroBoxActivity::Message>>(answer["data"]["flowList"]))
          for (const Reward& found : message.rewardsNeedAnnounce) _finds.push_back({message.nickname, found});
        _firstFind = 0;
        showFeed();
      }),
      {}, Service::Waiting::Hidden);
}

/// Shows some lines of the feed, from _firstFind on. After the last find comes the first one.
void HeroBoxActivityMediator::showFeed() {
  Node& feed = child("panels.news.feed");
  feed.setVisible(!_finds.empty());
  feed.removeChildren();
  // With fewer than three finds there are fewer lines, so no find is shown twice at once. With
  // none the loop does not run, which also keeps the modulo below from dividing by zero.
  for (std::size_t line = 0; line < std::min(kLines, _finds.size()); ++line) {
    // _firstFind only grows between answers, and the modulo wraps it: with 5 finds and _firstFind
    // at 4, the lines show finds 4, 0 and 1.
    const auto& [finder, found] = _finds[(_firstFind + line) % _finds.size()];
    const std::string hero = getHeroOfReward(world(), found);
    Node& row = feed.add(child("message").clone()).setVisible(true);
    // Hero pieces also lead to a hero, so a line can have a portrait and still show the text with
    // the amount. Things without a hero get no portrait.
    if (!hero.empty()) row.child("head").add(makePortrait(hero, 38)).setPosition(19, 19);
    row.child<Label>("what").setText(isHeroReveal(world(), found)
                                         ? get<HeroSystem>().getHeroName(hero).name + " · " + rarityOf(*this, hero)
                                         : text("HeroBox_Snippets", Value::map({{"count", found.amount}})));
    row.child<Label>("who").setText(finder);
  }
}

void HeroBoxActivityMediator::doRecruit(int recruitType) {
  // Ignores taps from the moment a request is sent until its rewards have been shown or it has
  // failed.
  if (_busy || !boxes()) return;
  if (!boxes()->isOpenToPlayer())
    return showTip(text("HeroBox_Unclock_Tip", Value::map({{"viplevel", boxes()->getVipCondition()}})));
  const HeroBoxActivity::Price price = boxes()->getPrice(recruitType);
  // A free opening has no item to check and goes straight to the request.
  if (!price.id.empty() && !get<BagSystem>().checkCostEnough(price.id, price.amount, Shortage::Source)) return;
  // Set before the request, so that a second tap cannot send another one while the answer is on
  // its way. The second callback below clears it when no reveal follows, and then refreshes the
  // page, because refreshes were skipped in between.
  _busy = true;
  get<Audio>().play("Se_Click_Common_1");
  get<ActivitySystem>().requestDoActivity(
      _data.activityId,
      Value::map({{"doActivityType", HeroBoxActivity::kOpen},
                  {"ActivityHeroBoxId", boxes()->getActivityConfig()["ActivityHeroBoxId"]},
                  {"recruitType", recruitType}}),
      bind([this](const Value& answer) {
        beginRecruit(readFields<std::vector<Rewards>>(answer["data"]["rewardsList"]));
      }),
      bind([this] {
        _busy = false;
        refreshView();
      }));
}

/// Plays the animation before a box opens: a lamp announces the reward, and portraits of random heroes pass by. A tap
/// skips the animation.
void HeroBoxActivityMediator::beginRecruit(const std::vector<Rewards>& found) {
  // The animation is counted in frames of 1/30 second: the box opens after 76 of them, about 2.5
  // seconds.
  constexpr float kFrame = 1.0f / 30, kOpens = 76 * kFrame;
  _openedBoxes.clear();
  // Empty boxes are dropped, because bestOf needs at least one reward. The order is random, so it
  // is fixed here once, and the lamps, the reveal and the result popup all use the same one.
  for (const Rewards& box : found)
    if (!box.empty()) _openedBoxes.push_back(rebuildRewards(world(), box));
  _revealedBoxes = 0;
  if (_openedBoxes.empty()) return restoreUiPanels();
  setPanels(false);
  Node& standby = child("stage.standby");
  // The delay runs on the standby node itself. When a tap calls revealNext early, stopping that
  // node's actions also cancels the delay, so the next box is not opened by a late timer.
  standby.setVisible(true).run(sequence({delay(kOpens), call([this] { revealNext(); })}));
  lightLamps(lampOf(world(), bestOf(_openedBoxes.front())));
  showPassingHeroes(kFrame);
  child("stage.beam").setScale(Vec2{0.4f, 1}).run(scaleTo(kOpens, Vec2{1.3f, 1}).eased(Ease::inQuad));
  get<Audio>().play("Se_Effect_Card_1");
}

/// Lets the portraits of random heroes rise one by one, faster and faster.
void HeroBoxActivityMediator::showPassingHeroes(float frame) {
  // The frames at which the portraits appear. The gaps shrink from 9 frames to 3, and the array's
  // size is also the number of heroes requested, so the index i stays within it.
  constexpr int kAppear[] = {7, 16, 22, 28, 34, 40, 45, 48, 51, 54, 57, 60, 63, 66, 69, 72, 75, 78};
  constexpr std::size_t kWithSound = 7;
  constexpr float kPass = 0.36f, kSize = 104, kRise = 190;
  Node& portraits = child("stage.standby.passers");
  const std::vector<std::string> heroes =
      getRandomHeroList(world(), "DrawCard_RandomHero_Exhibition", std::size(kAppear));
  for (std::size_t i = 0; i < heroes.size(); ++i) {
    Node& portrait = portraits.add(makePortrait(heroes[i], kSize)).setOpacity(0).setTouchable(false);
    portrait.setPosition(0, 0).setScale(0.5f);
    portrait.run(sequence({delay(static_cast<float>(kAppear[i]) * frame), call([this, i] {
                             // Only the first seven portraits, up to frame 45, have a sound; the
                             // later ones follow each other every 3 frames, a tenth of a second.
                             if (i < kWithSound) get<Audio>().play("Se_Effect_Card_Hero");
                           }),
                           fadeIn(0.05f), together({moveBy(kPass, {0, kRise}), scaleTo(kPass, 1)}), fadeOut(0.12f),
                           removeSelf()}));
  }
}

/// The main reward of a box: the last one of a full box, else the first one.
const Reward& HeroBoxActivityMediator::bestOf(const Rewards& box) const {
  // Returns a reference into the box, which must not be empty. revealNext relies on this when it
  // tells the main reward from the others by address.
  return isFullHeroBox(box) ? box.back() : box.front();
}

void HeroBoxActivityMediator::revealNext() {
  constexpr float kJump = 0.4f, kNext = 0.1f;
  // Ends the opening animation, whether the delay or a tap led here. For later boxes these steps
  // find nothing left to stop.
  child("stage.standby").setVisible(false).stopActions();
  child("stage.standby.passers").removeChildren();
  child("stage.beam").stopActions();
  child("stage.beam").setScale(1);
  Node& reveal = child("reveal");
  // The call after the last box shows all results together, so five boxes take six calls. The
  // rewards are moved into the popup, and beginRecruit clears the list before the next opening.
  if (_revealedBoxes >= _openedBoxes.size()) {
    reveal.setVisible(false);
    popup(kHeroBoxActivityResultView, {std::move(_openedBoxes)}, [this](const None&) { restoreUiPanels(); });
    return;
  }
  const Rewards& box = _openedBoxes[_revealedBoxes++];
  // Touch stays off until the animation of this box is over, so an early tap cannot skip to the
  // next one.
  reveal.setVisible(true).setTouchable(false);
  const Reward& best = bestOf(box);
  lightLamps(lampOf(world(), best));
  const std::string hero = isHeroReveal(world(), best) ? getHeroOfReward(world(), best) : std::string();
  Node& thing = reveal.child("found.thing");
  thing.removeChildren();
  if (hero.empty()) {
    thing.add(get<IconFactory>().createRewardIcon(best, {.tips = false, .size = 150})).setPosition(5, 5);
  } else {
    auto figure = std::make_unique<Figure>(hero, 1.3f);
    figure->play("win", true);
    thing.add(std::move(figure)).setTouchable(false).setPosition(5, -130);
  }
  setText("reveal.found.name.text", revealedName(*this, best));
  // The other rewards come one by one: in a full box before the main reward, in a small box after it.
  Node& others = reveal.child("found.others");
  others.removeChildren();
  // A full box of 8 starts its seven other rewards at 0 to 0.6 seconds and the main one at 0.8. A
  // small box of 3 shows the main one at once and the others at 0.4 and 0.5.
  const float before = isFullHeroBox(box) ? kNext * static_cast<float>(box.size()) : 0;
  float wait = before > 0 ? 0 : kJump;
  for (const Reward& other : box) {
    // Compares addresses, not contents, so a second reward equal to the main one is still shown.
    if (&other == &best) continue;
    others.add(get<IconFactory>().createRewardIcon(other, {.tips = false, .size = 52}))
        .setTouchable(false)
        .setScale(0)
        .run(sequence({delay(wait), scaleTo(kNext, 1).eased(Ease::outBack)}));
    wait += kNext;
  }
  // The node is reused for each box, so what still runs on it is stopped before it grows from 0
  // again.
  thing.stopActions();
  thing.setScale(0).run(sequence({delay(before), scaleTo(kJump, 1).eased(Ease::outBack)}));
  get<Audio>().play(hero.empty() ? "Se_Alert_Card_Turn" : "Se_Effect_Card_Hero");
  // Waits for whichever ends later: 1.2 seconds for a full box of 8, where the main reward is
  // last, and 0.6 for a small box of 3, where the others are.
  after(std::max(before + kJump, wait), [this] { child("reveal").setTouchable(true); });
}

/// Hides all buttons while rewards are revealed, here and in the screen around this page.
void HeroBoxActivityMediator::setPanels(bool shown) {
  child("panels").setVisible(shown);
  child("stage.idle").setVisible(shown);
  // The callback is optional; without it only the parts of this page are switched.
  if (_data.setPanels) _data.setPanels(shown);
}

void HeroBoxActivityMediator::restoreUiPanels() {
  // Must precede refreshView, which does nothing while _busy is set. That refresh brings in the
  // prices and the promise held back during the reveal.
  _busy = false;
  lightLamps({});
  refreshView();
  requestFeed();
  // This must come last, because it removes this page if the activity has ended in the meantime.
  setPanels(true);
}

}  // namespace qel
