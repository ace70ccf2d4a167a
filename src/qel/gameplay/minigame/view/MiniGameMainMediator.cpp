/*
 * Lets the player pick a game on a turning wheel and shows a card about it. On entry `addCars`
 * builds the cars, since `choose` needs them; later a tap on a car or the end of a drag leads to
 * `choose` as well. `choose` sets `_chosen`, turns the wheel through `turnTo`, the one place that
 * writes `_turned`, and then repaints by `refresh` and `loadClubData`. What cars and card show is
 * read anew from `MiniGameSystem` at each repaint, so a synchronized player or a return to the
 * screen needs nothing but these two steps.
 */
#include "qel/gameplay/minigame/view/MiniGameMainMediator.h"

#include <cmath>
#include <iterator>
#include <numbers>

#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Layout.h"
#include "engine/Pictures.h"
#include "engine/Stage.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Cell.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "legs/DateText.h"
#include "legs/TimeUtil.h"
#include "qel/base/Events.h"
#include "qel/gameplay/activity/api.h"
#include "qel/gameplay/club/api.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/minigame/view/MiniGamePopups.h"
#include "qel/gameplay/minigame/view/MiniGameRankView.h"
#include "qel/gameplay/rank/model/RankModel.h"
#include "qel/gameplay/reward/model/Reward.h"
#include "qel/utils/Audio.h"

namespace qel {
namespace {

/// The cars in the order in which they hang on the wheel, clockwise from the card.
constexpr struct {
  std::string_view type;
  const char* picture;
} kCars[] = {{MiniGameType::kPlaneWar, "wheelCarRed"},  {MiniGameType::kSarvik, "wheelCarTeal"},
             {MiniGameType::kBreakout, "wheelCarGold"}, {MiniGameType::kProposal, "wheelCarViolet"},
             {MiniGameType::kCircus, "wheelCarBlue"},   {MiniGameType::kPlumber, "wheelCarRed"},
             {MiniGameType::kRfCard, "wheelCarTeal"},   {MiniGameType::kJump, "wheelCarGold"},
             {MiniGameType::kDarts, "wheelCarViolet"}};
// The distance of a car's position from `kHub`. The car beside the card stands at (280 + 206, 288)
// = (486, 288).
constexpr float kRadius = 206;
// The middle of the wheel, in its panel.
constexpr Vec2 kHub{280, 288};
// Nine entries give 40 degrees, or about 0.698 radians. That is just within `kNear`, so while one
// car stands beside the card, its neighbours are almost down to `kSmall`.
constexpr float kStep = 360.0f / std::size(kCars);
// The scale of cars that aren't beside the card.
constexpr float kSmall = 0.84f;
// Within so many radians from the card, a car grows to its full size.
constexpr float kNear = 0.7f;

}  // namespace

void MiniGameMainMediator::enterWithData(const OpenFairground& data) {
  showTopInfo(*this, text("MiniGame_Title"), {"IM_FairTimes", CurrencyIdKind::kActivity});
  addCars();
  Node& wheel = child("wheel");
  wheel.keep(wheel.touched().connect(bind([this](Node&, const Touch& touch) { drag(touch); })));
  // `chosen()` indexes `_cars` unchecked, so the test for an empty wheel has to come first.
  redPoint("game.prizes", [this] { return !_cars.empty() && get<MiniGameSystem>().hasPrizeToGet(chosen().type); });
  onTap("game.btn_help", &MiniGameMainMediator::onClickHelp);
  onTap("game.btn_play", &MiniGameMainMediator::onClickPlay);
  onTap("game.btn_best", &MiniGameMainMediator::onClickBest);
  onTap("game.prizes", &MiniGameMainMediator::onClickPrizes);
  onTap("game.btn_more", [this] { get<MiniGameSystem>().tryBuyTimes(chosen().id); });
  mapEvent<Value>(EVT_PLAYER_SYNCHRONIZED, [this](const Value&) { refresh(); });
  std::size_t first = 0;
  // `data.game` may be a type or an id. Without a match the first car is chosen; with several
  // matches the last one wins.
  for (std::size_t i = 0; i < _cars.size(); ++i)
    if (!data.game.empty() && (_cars[i].type == data.game || _cars[i].id == data.game)) first = i;
  choose(first, true);
  setClickEnv("MiniGameMainView.play_btn", "game.btn_play");
  notifyWaiting("enter_fairground_view");
}

// Gives a car to each entry of `kCars` that has an id in the tables or a state in
// `MiniGameSystem`. Must run before `choose`.
void MiniGameMainMediator::addCars() {
  const std::vector<std::string> ids = miniGameIds(world());
  // The settings of a game name its type in one of two places: directly as "GameType", or within
  // "MiniGameConfig".
  const auto typeOf = [this](const std::string& id) {
    const Value& settings = miniGameSettings(world(), id);
    return settings.has("GameType") ? settings["GameType"].text() : settings["MiniGameConfig"]["type"].text();
  };
  // One step before the card, because the loop adds a step before it uses the angle: the first
  // entry gets 0, the second 40.
  float angle = -kStep;
  for (const auto& [type, picture] : kCars) {
    // Added before the `continue` below, so an entry without a car leaves a gap and the others
    // keep their places.
    angle += kStep;
    const auto id = std::ranges::find_if(ids, [&](const std::string& one) { return typeOf(one) == type; });
    if (id == ids.end() && !get<MiniGameSystem>().stateOf(type)) continue;
    Node& node = child("wheel").add(child("car").clone(), 10);
    // A drag that begins on a car turns the wheel, too.
    node.setVisible(true).setSwallowing(false);
    // The handler remembers the index instead of a reference, because `_cars` still grows here and
    // may move its elements.
    const std::size_t place = _cars.size();
    onTap(node, [this, place] { choose(place, false); });
    redPoint(node.child("corner"), [this, type = std::string(type)] {
      const auto& games = get<MiniGameSystem>();
      return games.hasSomethingNew(type) || games.hasPrizeToGet(type);
    });
    setClickEnv("MiniGameMainView." + std::string(type), node);
    _cars.push_back({std::string(type), id == ids.end() ? "" : *id, angle, &node, picture});
  }
  // The layout runs now, because later it would move the cars from their places.
  qel::adjustLayout(child("wheel"));
}

/// Chooses a game: the wheel turns the short way round until its car stands beside the card.
void MiniGameMainMediator::choose(std::size_t car, bool atOnce) {
  if (_cars.empty()) return;
  // Changes before the wheel has turned, so `refresh` below already shows the card of the new
  // game.
  _chosen = car;
  const float wanted = -_cars[car].angle;
  // The remainder lies between -180 and 180. For a car at 320 degrees and an unturned wheel,
  // `wanted` is -320 and `way` is 40, not -320. `_turned` then ends at 40, which is the same
  // place; so angles may only be compared modulo 360.
  const float way = std::remainder(wanted - _turned, 360.0f), from = _turned;
  Node& wheel = child("wheel");
  // An earlier turn that still runs would go on writing `_turned` against the new one.
  wheel.stopActions();
  if (atOnce)
    turnTo(wanted);
  else
    wheel.run(progress(0.45f, [this, from, way](Node&, float share) { turnTo(from + way * Ease::outCubic(share)); }));
  refresh();
  loadClubData();
  if (atOnce) return;
  get<Audio>().play("Se_wheel");
  Node& card = child("game");
  // A second choice may come while the card still swings, so the old swing ends before the card is
  // tilted again.
  card.stopActions();
  card.setRotation(-3);
  card.run(rotateTo(0.5f, 0).eased(Ease::outElastic));
}

// Places all cars for a wheel turned by `degrees`. Only positions and scales change, so pictures
// and labels stay upright.
void MiniGameMainMediator::turnTo(float degrees) {
  _turned = degrees;
  for (const Car& car : _cars) {
    // Brought to between -pi and pi, so that its absolute value is the distance from the card on
    // either side.
    const float angle = std::remainder(car.angle + degrees, 360.0f) * std::numbers::pi_v<float> / 180;
    car.node->setPosition(kHub.x + kRadius * std::cos(angle), kHub.y - kRadius * std::sin(angle));
    // Falls evenly from 1 beside the card to `kSmall` at `kNear`. At 0.35 radians, half of that,
    // the scale is 0.84 + 0.16 * 0.5 = 0.92.
    car.node->setScale(kSmall + (1 - kSmall) * std::max(0.0f, 1 - std::abs(angle) / kNear));
  }
}

void MiniGameMainMediator::drag(const Touch& touch) {
  constexpr float kDragStart = 12;
  Node& wheel = child("wheel");
  if (touch.phase == Touch::Phase::Moved) {
    // Until the finger is 12 away from its start, the touch may still become a tap on a car.
    if (!_dragged && (touch.at - touch.start).length() < kDragStart) return;
    if (!std::exchange(_dragged, true)) {
      // A turn begun by `choose` would otherwise pull the wheel away from the finger.
      wheel.stopActions();
      // From now on the touch turns the wheel and taps no car.
      client().stage().claim(touch.id, wheel);
    }
    const auto angleOf = [&wheel](Vec2 at) { return Vec2::angle({1, 0}, wheel.fromWorld(at) - kHub); };
    // Previous minus current, since `_turned` counts clockwise and the angle the other way. The
    // remainder bridges the jump at half a turn: from 179 to -179 the difference is 358, which
    // becomes a turn of -2.
    return turnTo(_turned + std::remainder(angleOf(touch.previous) - angleOf(touch.at), 360.0f));
  }
  // Reached in every phase but `Moved`. Without a drag there is nothing to settle, and a tap is
  // left to the car's own handler.
  if (!std::exchange(_dragged, false)) return;
  const auto away = [this](const Car& car) { return std::abs(std::remainder(car.angle + _turned, 360.0f)); };
  const auto nearest =
      std::ranges::min_element(_cars, [&](const Car& one, const Car& other) { return away(one) < away(other); });
  // On an empty wheel `nearest` is the end, which gives index 0, and `choose` returns at once.
  choose(static_cast<std::size_t>(nearest - _cars.begin()), false);
}

std::string MiniGameMainMediator::whenBack(const Car& car) const {
  if (car.id.empty() || get<MiniGameSystem>().getGameById(car.id) || get<MiniGameSystem>().getActivityById(car.id))
    return {};
  const std::int64_t opens = activityWindow(world(), car.id).open;
  std::string day = text("MiniGame_Weekday_" + std::to_string(TimeUtil::localDate(opens).weekday));
  // A weekday alone is clear only within the next six days, as after seven it repeats. An opening
  // in three days shows just the weekday, one in eight days the date too.
  if (opens - world().get<TimeUtil>().now() > 6 * TimeUtil::kDaySeconds)
    day += ", " + TimeUtil::localDate(dates::kDay, opens);
  return text("MiniGame_Comes", Value::map({{"day", day}}));
}

// Keeps the chosen car and the angle of the wheel; only the contents may have changed meanwhile.
void MiniGameMainMediator::resumeWithData(const Payload&) {
  refresh();
  loadClubData();
}

void MiniGameMainMediator::refresh() {
  for (const Car& car : _cars) showCar(car);
  if (!_cars.empty()) showCard();
  // The red point on the card depends on the chosen game.
  refreshRedPoints();
}

// `car` must be an element of `_cars`, not a copy, because the chosen car is recognized by its
// address.
void MiniGameMainMediator::showCar(const Car& car) const {
  const auto state = get<MiniGameSystem>().stateOf(car.type);
  const bool locked =
      get<MiniGameSystem>().getGameById(car.id) && !get<MiniGameSystem>().isClubGameUnlock(car.type).first;
  // A game without a state takes its name and icon from its table row and is drawn grey.
  const bool away = !state;
  const auto& row = world().config().row<ActivityRow>(car.id);
  car.node->child<Sprite>("car").setPicture(Pictures::icon(away || locked ? "wheelCarShut" : car.picture, 126));
  car.node->child<Sprite>("icon").setPicture(Pictures::icon(locked ? "lock" : state ? state->icon : row.icon, 56));
  car.node->child("icon").setGray(away);
  car.node->child<Label>("plate.text").setText(text(state ? state->name : row.title));
  car.node->child("plate").setVisible(&car != &chosen());
  car.node->child("light").setVisible(&car == &chosen());
}

void MiniGameMainMediator::showCard() {
  const Car& car = chosen();
  const auto state = get<MiniGameSystem>().stateOf(car.type);
  const auto& row = world().config().row<ActivityRow>(car.id);
  setText("game.name", text(state ? state->name : row.title));
  setText("game.about", text(state ? state->desc : row.desc));
  child("game.btn_best").setVisible(state && !state->steps.empty());
  child("game.prizes").setVisible(state.has_value());
  // Hidden for now; `showPrizes` shows it again when the next prize depends on a score.
  child("game.from").setVisible(false);
  child("game.btn_more").setVisible(state && state->price.amount > 0);
  view().child<Button>("game.btn_play").setEnabled(state && !state->isClosed());
  child("game.btn_help").setVisible(state && !state->rules.empty());
  const std::string note = noteOn(car, state);
  setText("game.note", note);
  child("game.note").setVisible(!note.empty());
  // The texts below may keep values of another game, but the widgets that hold them were hidden
  // above.
  if (!state) return;
  setText("game.btn_best.best", GameStyle::amountText(state->best));
  setText("game.btn_more.left", text("MiniGame_PlaysLeft", Value::map({{"num", state->left}})));
  showPrizes(*state);
}

// The first case that applies wins, so the time until an activity leaves is shown only when
// nothing more pressing is to be said.
std::string MiniGameMainMediator::noteOn(const Car& car, const std::optional<MiniGameState>& state) const {
  if (!state) return whenBack(car);
  if (state->nextFree) return text("MiniGame_NextFree");
  if (state->isClosed()) return text(state->lastDay ? "MiniGame_LastPlay" : "MiniGame_Back");
  if (state->limitReached) return text(whyNoPrize(world()));
  if (!state->isActivity) return {};
  // From milliseconds to seconds, the unit of `kDaySeconds`.
  const double left = static_cast<double>(get<ActivitySystem>().getActivityRemainTime(car.id)) / 1000;
  const char* pattern = left > TimeUtil::kDaySeconds ? "${d} d ${H} h" : "${H} h ${M} min";
  return text("MiniGame_Leaves", Value::map({{"time", TimeUtil::formatTime(pattern, left)}}));
}

/// Shows the prize for the next score that the player hasn't reached, or for the last one. While today's limits aren't
/// reached, only what they still allow; afterwards the whole prize, as it will be tomorrow.
void MiniGameMainMediator::showPrizes(const MiniGameState& state) {
  Node& row = child("game.prizes.goods");
  row.removeChildren();
  auto& icons = get<IconFactory>();
  // An icon explains itself on a tap only where the tap doesn't open the list of goals.
  const IconStyle style{.tips = !hasPrizeList(), .size = 72};
  // With three steps, one of them reached, this is index 1, the second step; with all three
  // reached it stays at 2. Without steps the subtraction wraps to a huge number, so `forScore`
  // tests for that before it indexes.
  const std::size_t next = std::min<std::size_t>(state.reachedSteps(state.best), state.steps.size() - 1);
  const bool forScore = !state.steps.empty() && !state.steps[next].reward.empty();
  child("game.from").setVisible(forScore);
  if (forScore) {
    setText("game.from", text("MiniGame_From", Value::map({{"score", state.steps[next].score}})));
    const int left = world().get<ClubMiniGameList>().getPrizesLeft();
    Rewards prize = prizeOf(world(), state.steps[next], left > 0 ? left : kPrizesADay);
    if (!state.limitReached) {
      // Of a prize of 50 with a limit of 100 and 70 paid, 30 remain.
      for (Reward& one : prize)
        one.amount = std::min(one.amount, state.maxReward[one.code].integer() - state.paid[one.code].integer());
      std::erase_if(prize, [](const Reward& one) { return one.amount <= 0; });
    }
    return icons.fill(row, prize, style);
  }
  // No prize hangs on the next score, so the row shows what the game can still pay today, or its
  // full limits once they are reached.
  for (const auto& [code, most] : state.maxReward.members()) {
    const std::int64_t left = most.integer() - (state.limitReached ? 0 : state.paid[code].integer());
    if (left > 0) row.add(icons.createIcon(code, left, style));
  }
}

/// For a game that is always there, asks for the best score in the player's club. Also loads today's plays anew: the
/// club may have added some since the morning, and then the player needn't buy any.
void MiniGameMainMediator::loadClubData() {
  // Shows the record that is already held, until the answer to the request below brings a newer
  // one.
  showClubBest();
  auto& games = get<MiniGameSystem>();
  if (_cars.empty() || !games.getGameById(chosen().id) || !get<ClubSystem>().getHasJoinClub()) return;
  if (games.isClubGameUnlock(chosen().type).first) games.getClubGameInfo(chosen().id);
  // Only the first place is needed. `showClubBest` looks up the chosen game again, so a late
  // answer can't put one game's record on another's card.
  games.requestClubGameRankData(chosen().id, 1, 1, bind([this](const Value&) { showClubBest(); }));
}

void MiniGameMainMediator::showClubBest() {
  const BasicClubGame* game = _cars.empty() ? nullptr : get<MiniGameSystem>().getGameById(chosen().id);
  const BaseRankRecord* first =
      game && get<ClubSystem>().getHasJoinClub() ? game->getRankList()->getRecordByRank(1) : nullptr;
  child("game.club").setVisible(first != nullptr);
  if (!first) return;
  const std::string score = GameStyle::amountText(static_cast<std::int64_t>(first->getScore()));
  setText("game.club", text("MiniGame_Best_Club", Value::map({{"score", score}, {"name", first->getNickName()}})));
}

void MiniGameMainMediator::onClickHelp() {
  get<MiniGameSystem>().showRules(chosen().type, bind([this] { onClickPlay(); }));
}

// Also called from the rules popup, past the play button and its enabled state, so the plays are
// checked here. Without a play left it offers to buy one instead of starting.
void MiniGameMainMediator::onClickPlay() {
  auto& games = get<MiniGameSystem>();
  const Car& car = chosen();
  const auto state = games.stateOf(car.type);
  if (state && state->allowed > 0 && !state->canPlay()) return games.tryBuyTimes(car.id);
  if (state && state->isActivity) return games.tryEnterByActivity(car.id, true);
  games.tryEnterByClub(car.type, true);
}

void MiniGameMainMediator::onClickBest() {
  auto& games = get<MiniGameSystem>();
  const Car& car = chosen();
  if (games.getGameById(car.id)) return games.tryEnterClubGameRank(car.type);
  games.tryEnterActivityRank(car.id);
}

// Also decides in `showPrizes` whether the icons react to taps, so that a tap has one effect.
bool MiniGameMainMediator::hasPrizeList() const { return chosen().type != MiniGameType::kJump && !chosen().id.empty(); }

void MiniGameMainMediator::onClickPrizes() {
  if (chosen().type == MiniGameType::kPlaneWar && !get<ClubSystem>().getHasJoinClub())
    return showTip(text("MiniGame_NoClubPrizes"));
  if (hasPrizeList()) popup(kMiniGameRewardListView, {chosen().id});
}

}  // namespace qel
