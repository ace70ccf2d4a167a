#include "qel/gameplay/recruit/view/HeroBoxActivityMediator.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/widgets/Cell.h"
#include "engine/widgets/CheckBox.h"
#include "engine/widgets/Label.h"
#include "legs/TimeUtil.h"
#include "qel/base/Events.h"
#include "qel/gameplay/common/CostWidget.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/api.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/hero/api.h"
#include "qel/utils/Audio.h"

namespace qel {
namespace {

constexpr std::size_t kLines = 3;  // of the feed

/// The hero that a find is, or is a part of; "" for other things.
std::string heroOf(World& world, const Reward& found) {
  if (found.type == RewardType::kHero) return found.code;
  if (!found.heroId.empty()) return found.heroId;
  return world.config().getDataByNameIdAndKey("Item", found.code, "TargetId")["hero"].text();
}

bool isHero(const Reward& found) { return found.type == RewardType::kHero || !found.heroId.empty(); }

}  // namespace

const HeroBoxActivity* HeroBoxActivityMediator::boxes() const {
  return dynamic_cast<const HeroBoxActivity*>(get<ActivitySystem>().getActivityById(_id));
}

void HeroBoxActivityMediator::adjustLayout(const ViewFrame& frame) {
  BaseViewMediator::adjustLayout(frame);
  adaptBackground(view().find("backgroundBG"));
}

void HeroBoxActivityMediator::setupView(const OpenActivity& data) {
  constexpr float kFeedEvery = 30, kLineEvery = 2;
  _id = data.activityId;
  if (!boxes()) return;
  const std::string hero = boxes()->getHeroId();
  Node& place = child("stage.idle.hero");
  auto figure = std::make_unique<Figure>(hero, 1.225f);
  figure->play("win", true);
  place.add(std::move(figure)).setTouchable(false).setPosition(place.size().width / 2, 0);
  onTap(place, [this, hero] { popup(kNewHeroView, {.heroId = hero}); });
  onTap("panels.preview_btn",
        [this] { popup(kRecruitPublicityView, {boxes()->getHeroBoxConfig()["DrawPool"].at(0).text()}); });
  onTap("panels.canget", [this] { popup(kHeroBoxCangetHeroView, {boxes()->getObtainableHeroes()}); });
  for (int way = 0; way < HeroBoxActivity::kWays; ++way) {
    const std::string button = "panels.btn" + std::to_string(way + 1);
    _costs[way] = &bindWidget<CostWidget>(button + ".cost", {});
    onTap(button, [this, way] { doRecruit(way); });
    redPoint(button, [this, way] { return boxes() && boxes()->getFreeTimes(way) > 0; });
  }
  auto& coupons = view().child<CheckBox>("panels.CheckBox");
  coupons.setOn(boxes()->getUseSoulCoupon());
  keep(coupons.changed().connect([this](bool on) {
    get<ActivitySystem>().requestDoActivity(
        _id, Value::map({{"doActivityType", HeroBoxActivity::kChooseCoupons}, {"ifUseNewCoupon", on}}));
  }));
  onTap("reveal", [this] { revealNext(); });
  mapEvent(EVT_PLAYER_SYNCHRONIZED, [this](const Value&) { refreshView(); });
  showChances();
  showHeroes();
  refreshView();
  requestFeed();
  every(kFeedEvery, [this] { requestFeed(); });
  every(kLineEvery, [this] {
    ++_message;
    showFeed();
  });
}

void HeroBoxActivityMediator::refreshView() {
  if (!boxes()) return;
  for (int way = 0; way < HeroBoxActivity::kWays; ++way) {
    const HeroBoxActivity::Price price = boxes()->getPrice(way);
    const bool free = price.id.empty();
    _costs[way]->setVisible(!free);
    if (!free) _costs[way]->setCost({.id = price.id, .amount = price.amount});
    setText("panels.btn" + std::to_string(way + 1) + ".what", text(free       ? "Tapgold_Tips12"
                                                                   : way == 0 ? "HeroBox_Once"
                                                                              : "HeroBox_Five"));
  }
}

void HeroBoxActivityMediator::showChances() {
  int lamp = 0;
  for (const Value& chance : boxes()->getProShow().items()) {
    Node& row = child("cues").add(child("cue").clone()).setVisible(true);
    ++lamp;
    for (int other = 1; other <= 3; ++other) row.child("lamp.on" + std::to_string(other)).setVisible(other == lamp);
    row.child<Label>("what").setText(text(chance["desc"].text()));
    row.child<Label>("odds").setText(std::to_string(std::lround(chance["num"].number() * 100)) + " %");
  }
}

void HeroBoxActivityMediator::showHeroes() {
  for (const auto& [hero, star] : boxes()->getObtainableHeroes())
    child("panels.canget.heroes").add(makePortrait(hero, 46)).setTouchable(false);
}

void HeroBoxActivityMediator::requestFeed() {
  get<ActivitySystem>().requestDoActivity(
      _id, Value::map({{"doActivityType", HeroBoxActivity::kFeed}}), bind([this](const Value& answer) {
        _messages = readFields<std::vector<HeroBoxActivity::Message>>(answer["data"]["flowList"]);
        _message = 0;
        showFeed();
      }));
}

/// A few at a time, the newest first; they go round.
void HeroBoxActivityMediator::showFeed() {
  Node& feed = child("panels.feed");
  feed.setVisible(!_messages.empty());
  feed.removeChildren();
  for (std::size_t line = 0; line < std::min(kLines, _messages.size()); ++line) {
    const HeroBoxActivity::Message& message = _messages[(_message + line) % _messages.size()];
    if (message.rewardsNeedAnnounce.empty()) continue;
    const Reward& found = message.rewardsNeedAnnounce.front();
    const std::string hero = heroOf(world(), found);
    Node& row = feed.add(child("message").clone()).setVisible(true);
    if (!hero.empty()) row.child("head").add(makePortrait(hero, 38)).setPosition(19, 19);
    row.child<Label>("what").setText(isHero(found) ? get<HeroSystem>().getHeroName(hero).name
                                                   : text("HeroBox_Snippets", Value::map({{"count", found.amount}})));
    row.child<Label>("who").setText(message.nickname);
  }
}

void HeroBoxActivityMediator::doRecruit(int recruitType) {
  if (_busy || !boxes()) return;
  if (world().get<Player>().getVipLevel() < boxes()->getVipCondition())
    return showTip(text("HeroBox_Unclock_Tip", Value::map({{"viplevel", boxes()->getVipCondition()}})));
  const HeroBoxActivity::Price price = boxes()->getPrice(recruitType);
  if (!price.id.empty() && !get<BagSystem>().checkCostEnough(price.id, price.amount, Shortage::Source)) return;
  _busy = true;
  get<Audio>().play("Se_Click_Common_1");
  get<ActivitySystem>().requestDoActivity(
      _id,
      Value::map({{"doActivityType", HeroBoxActivity::kOpen},
                  {"ActivityHeroBoxId", boxes()->getActivityConfig()["ActivityHeroBoxId"]},
                  {"recruitType", recruitType}}),
      bind([this](const Value& answer) {
        beginRecruit(readFields<std::vector<Rewards>>(answer["data"]["rewardsList"]));
      }),
      bind([this] { _busy = false; }));
}

/// The trap shuts, lights up, and opens again.
void HeroBoxActivityMediator::beginRecruit(std::vector<Rewards> found) {
  constexpr float kStandBy = 1.2f;
  _found = std::move(found);
  _revealed = 0;
  child("panels").setVisible(false);
  child("stage.idle").setVisible(false);
  child("stage.standby").setVisible(true);
  Node& beam = child("stage.beam");
  beam.setScale(Vec2{0.4f, 1}).run(scaleTo(kStandBy, Vec2{1.3f, 1}).eased(Ease::inQuad));
  get<Audio>().play("Se_Effect_Card_1");
  after(kStandBy, [this] {
    child("stage.beam").setScale(1);
    revealNext();
  });
}

void HeroBoxActivityMediator::revealNext() {
  constexpr float kJump = 0.4f;
  Node& reveal = child("reveal");
  if (_revealed >= _found.size()) {
    reveal.setVisible(false);
    popup(kHeroBoxActivityResultView, {std::move(_found)}, [this](const None&) { restoreUiPanels(); });
    return;
  }
  const Rewards& box = _found[_revealed++];
  reveal.setVisible(!box.empty()).setTouchable(false);
  if (box.empty()) return revealNext();
  Node& thing = reveal.child("found.thing");
  thing.removeChildren();
  const std::string hero = isHero(box.front()) ? heroOf(world(), box.front()) : std::string();
  if (hero.empty()) {
    thing.add(get<IconFactory>().createRewardIcon(box.front(), {.tips = false, .size = 150})).setPosition(5, 5);
  } else {
    auto figure = std::make_unique<Figure>(hero, 1.3f);
    figure->play("win", true);
    thing.add(std::move(figure)).setTouchable(false).setPosition(5, -130);
  }
  setText("reveal.found.name.text",
          hero.empty() ? world().get<RewardSystem>().getName(box.front()) : get<HeroSystem>().getHeroName(hero).name);
  thing.setScale(0.2f).run(scaleTo(kJump, 1).eased(Ease::outBack));
  get<Audio>().play(hero.empty() ? "Se_Alert_Card_Turn" : "Se_Effect_Card_Hero");
  after(kJump, [this] { child("reveal").setTouchable(true); });
}

void HeroBoxActivityMediator::restoreUiPanels() {
  _busy = false;
  child("panels").setVisible(true);
  child("stage.idle").setVisible(true);
  child("stage.standby").setVisible(false);
  refreshView();
  requestFeed();
}

void HeroBoxActivityResultMediator::enterWithData(const HeroBoxResult& data) {
  constexpr std::size_t kPlaces = 5;
  std::string hero;
  Rewards things;
  for (const Rewards& box : data.rewardLists)
    for (const Reward& thing : box) {
      // The same thing of several boxes lies in one heap.
      const auto known = std::find_if(things.begin(), things.end(),
                                      [&](const Reward& other) { return !isHero(thing) && other.code == thing.code; });
      if (known != things.end())
        known->amount += thing.amount;
      else if (hero.empty() && isHero(thing))
        hero = heroOf(world(), thing);
      else
        things.push_back(thing);
    }
  Node& middle = child("main.star.middle");
  if (hero.empty() && !things.empty()) {
    middle.add(get<IconFactory>().createRewardIcon(things.front(), {.size = 130})).setPosition(5, 5);
    setText("main.name.text", world().get<RewardSystem>().getName(things.front()));
    things.erase(things.begin());
  } else if (!hero.empty()) {
    auto figure = std::make_unique<Figure>(hero, 1.08f);
    figure->play("win", true);
    middle.add(std::move(figure)).setTouchable(false).setPosition(5, -102);
    setText("main.name.text", get<HeroSystem>().getHeroName(hero).name);
  }
  for (std::size_t place = 0; place < kPlaces; ++place) {
    auto& cell = view().child<Cell>("main.star.reward_" + std::to_string(place + 1));
    cell.setVisible(place < things.size());
    if (place < things.size()) get<IconFactory>().show(cell, things[place]);
  }
  child("main.rays").run(repeatForever(rotateBy(60, 360)));
  onTap("main.btn_sure", [this] { close(); });
  get<Audio>().play("Se_Alert_New_Reward");
}

void HeroBoxCanGetHeroMediator::enterWithData(const HeroBoxHeroes& data) {
  ConfigReader& config = world().config();
  for (const auto& [hero, star] : data.heroes) {
    Node& row = child("main.list").add(child("cell").clone()).setVisible(true);
    get<IconFactory>().show(row.child<Cell>("icon"), HeroIcon{.id = hero, .star = star});
    row.child<Label>("Text_name").setText(get<HeroSystem>().getHeroName(hero).name);
    row.child<Label>("rarity").setText(
        text("Rarity_" + config.getDataByNameIdAndKey("HeroBase", hero, "Rarity").text()));
    for (const Value& soul : config.getDataByNameIdAndKey("HeroSoulRecommend", hero, "HeroSoul").items())
      row.child("soul").add(
          get<IconFactory>().createRewardIcon({.type = RewardType::kHeroSoul, .code = soul.text()}, {.size = 56}));
  }
}

}  // namespace qel
