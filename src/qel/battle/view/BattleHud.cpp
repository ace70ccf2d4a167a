#include "qel/battle/view/BattleHud.h"

#include <algorithm>
#include <cmath>

#include "common/Number.h"
#include "engine/Action.h"
#include "engine/Skin.h"
#include "engine/Stage.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Panel.h"
#include "engine/widgets/SkillCardWidget.h"
#include "engine/widgets/Sprite.h"
#include "qel/battle/core/BattleRules.h"
#include "qel/battle/core/ComboRecipes.h"
#include "qel/battle/view/BattleBubbles.h"
#include "qel/battle/view/BattleClock.h"
#include "qel/battle/view/BattleNumbers.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/utils/Audio.h"

namespace qel {

namespace {

// Seconds left on the clock from which on it is red and ticks.
constexpr int kUrgent = 10;
// From the edge of the screen to the middle of a combo's count.
constexpr float kComboEdge = 104;
// Pixels of a recipe's strip that lie under the combo's count.
constexpr float kUnderCount = 18;

std::string clockText(int seconds) {
  const std::string rest = std::to_string(seconds % 60);
  return std::to_string(seconds / 60) + ":" + (rest.size() < 2 ? "0" : "") + rest;
}

}  // namespace

BattleHud::BattleHud(Client& client, Node& view, Data data)
    : BaseWidget(client, view), _data(std::move(data)), _skipWait(_data.play.options.skipButton.wait) {
  showButtons();
  showConditions(_data.play.options.conditions, _data.play.options.chain);
  child("rival").setVisible(_data.play.options.rivalEnergy);
}

// --- buttons

void BattleHud::showButtons() {
  const BattlePlay& play = _data.play;
  const BattleOptions& options = play.options;
  const bool isRecord = !play.session, hasChoice = std::ranges::count(options.speeds, options.speed) > 0;
  _data.clock.setSpeed(hasChoice ? options.speed : options.speeds.front());
  _speedLock = options.speeds.size() == 1 ? text("Battle_OneSpeed") : options.speedButton.locked;
  const auto show = [this](const char* name, bool isShown, const std::string& locked = {}) {
    child(name).setVisible(isShown);
    if (!locked.empty()) child(name).setGray(true).setOpacity(150);
  };
  show("buttons.btn_pause", options.pauseButton.shown, options.pauseButton.locked);
  show("buttons.btn_speed", options.speedButton.shown, _speedLock);
  show("buttons.btn_auto", options.autoButton.shown && !isRecord, options.autoButton.locked);
  show("buttons.btn_skip", options.skipButton.shown || isRecord, options.skipButton.locked);
  show("buttons.btn_restart", play.restart != nullptr);
  show("buttons.btn_help", play.help != nullptr);
  setText("buttons.btn_speed", "×" + numberText(_data.clock.speed()));
  onTap("buttons.btn_speed", &BattleHud::changeSpeed);
  onTap("buttons.btn_restart", [this] { _data.play.restart(); });
  onTap("buttons.btn_help", [this] { _data.play.help(); });
}

bool BattleHud::checkUnlocked(const std::string& locked) const {
  if (!locked.empty()) _data.say(locked, {});
  return locked.empty();
}

void BattleHud::changeSpeed() {
  if (!checkUnlocked(_speedLock)) return;
  const std::vector<double>& speeds = _data.play.options.speeds;
  const auto after = [&speeds](double speed) {
    const auto faster = std::ranges::upper_bound(speeds, speed);
    return faster == speeds.end() ? speeds.front() : *faster;
  };
  const double speed = after(_data.clock.speed());
  _data.clock.setSpeed(speed);
  setText("buttons.btn_speed", "×" + numberText(speed));
  client().stage().protect(child("buttons.btn_speed"));
  _data.say("Battle_SpeedNow", Value::map({{"speed", speed}, {"next", after(speed)}}));
  if (_data.play.speedChanged) _data.play.speedChanged(speed);
}

bool BattleHud::maySkip() const {
  const BattleButton& button = _data.play.options.skipButton;
  if (!checkUnlocked(button.locked)) return false;
  if (_skipWait > 0) _data.say(button.waitTips, Value::map({{"time", std::ceil(_skipWait)}}));
  return _skipWait <= 0;
}

void BattleHud::advance(float seconds) {
  if (_skipWait <= 0) return;
  _skipWait -= seconds;
  const double left = std::ceil(std::max(0.0, _skipWait));
  setText("buttons.btn_skip", text("Battle_Skip") + (left > 0 ? " " + numberText(left) : ""));
}

void BattleHud::showAuto(bool on) {
  auto& button = view().child<Button>("buttons.btn_auto");
  button.setStyle(on ? Button::Style::Main : Button::Style::Quiet);
  // The button has the main style only to show that Auto is on. Main buttons are pressed by Enter, but here a player
  // who still presses it from the way into the fight would switch Auto off.
  button.setKey({});
}

void BattleHud::introduceAuto(std::function<void()> done) {
  child("buttons.btn_auto")
      .setScale(0)
      .run(sequence({scaleTo(0.35f, 1.15f).eased(Ease::outBack), delay(0.7f), scaleTo(0.25f, 1).eased(Ease::sine),
                     call(std::move(done))}));
}

// --- the state of the battle

void BattleHud::refresh(const BattleModel& battle, const BattlePlayerModel& player, const Moment& moment) {
  // A battle in turns has no limit, but the preparation of a turn has one.
  const double left = battle.timeLimit > 0 ? battle.timeLeft() : battle.turnEnds - battle.time;
  child("clock").setVisible(!moment.hasLesson && (battle.timeLimit > 0 || (!battle.turn.empty() && left > 0)));
  child("teams").setVisible(!moment.hasLesson);
  const int seconds = static_cast<int>(std::ceil(std::clamp(left, 0.0, rules::kLongestBattle) / 1000));
  if (seconds != _seconds) {
    if (seconds <= kUrgent && _seconds > seconds) get<Audio>().play("Se_Alert_CountDown");
    _seconds = seconds;
    setText("clock.time", clockText(seconds));
    child("clock.time").setColor(Color::hex(seconds <= kUrgent ? 0xFF9A7E : 0xFFFFFF));
  }
  refreshTeams(battle, player);
  refreshWave(battle, player);
  const BattlePlayerModel* acting = battle.phase == BattleModel::Phase::Over ? nullptr : battle.comboPlayer();
  refreshCombo(acting, acting == &player);
  placeCombo();
  refreshChain(player);
  refreshTurn(battle, player, moment);
  // Pixels from the upper edge, so that the sign is below the lesson's exercises.
  constexpr float kBelowNotes = 116;
  if (moment.hasLesson) child("turn").setPosition(view().size().width / 2, view().size().height - kBelowNotes);
}

void BattleHud::refreshTeams(const BattleModel& battle, const BattlePlayerModel& player) {
  // A team that still stands shows a little health, however little is left.
  const auto percent = [&battle](const BattlePlayerModel& team) {
    constexpr double kSliver = 4;
    const double health = 100 * battle.teamHealth(team);
    return static_cast<float>(health > 0 ? std::max(health, kSliver) : 0);
  };
  view().child<Bar>("teams.own").setPercent(percent(player));
  for (const BattlePlayerModel& other : battle.players) {
    if (other.id == player.id) continue;
    view().child<Bar>("teams.rival").setPercent(percent(other));
    if (other.energyCapacity <= 0) continue;
    const double whole = floorFixed(other.energy(battle.time) / 1000);
    setText("rival.points", numberText(whole));
    view().child<Bar>("rival.bar").setPercent(static_cast<float>(100000 * whole / other.energyCapacity));
  }
}

/// Shows the number of the rival's wave, or in turn-based battles that of the round.
void BattleHud::refreshWave(const BattleModel& battle, const BattlePlayerModel& player) {
  for (const BattlePlayerModel& other : battle.players) {
    if (other.id == player.id || other.waves <= 1 || other.wave == _wave) continue;
    _wave = other.wave;
    setText("wave.text", text("Battle_Wave", Value::map({{"wave", other.wave}, {"waves", other.waves}})));
  }
  const bool rounds = !battle.turn.empty();
  if (rounds) setText("wave.text", text("Battle_Round", Value::map({{"round", battle.round}})));
  child("wave").setVisible(rounds || _wave > 0);
}

/// Updates the sign that tells whose turn it is. It is hidden while a new wave enters.
void BattleHud::refreshTurn(const BattleModel& battle, const BattlePlayerModel& player, const Moment& moment) {
  const bool rounds = !battle.turn.empty();
  const bool own = hasTurn(battle, player) && (rounds || !moment.isBlocked);
  // The sign first comes when the cards can be tapped, and after a wave only when it is clear that the rival doesn't
  // begin.
  const bool isOpening = _turnText.empty() && (moment.isDealing || whyNotOpen(battle, player) == WhyNot::RivalFirst);
  const bool shown = rounds || (moment.showsTurn && whyNotNow(battle) == WhyNot::Nothing && !isOpening);
  const bool prepares = rounds && own && !battle.comboPlayer() && battle.time < battle.turnEnds;
  // A lesson waits for what it has asked for, so the player can't end the turn.
  const bool isTaught = own && moment.hasLesson;
  const bool mayStop = prepares || (!isTaught && (moment.waitsForPlayer || moment.hasDelayedUnique));
  const bool isLast = battle.isLastCombo();
  // Beside the button there is room for few words.
  const char* theirs = mayStop ? "Battle_TheirTurnNow" : isLast ? "Battle_TheirLastTurn" : "Battle_TheirTurn";
  const bool hasToWait = own && moment.hasToWait && !player.combo.running;
  const char* ours = hasToWait ? "Battle_WaitAMoment" : isLast ? "Battle_LastTurn" : "Battle_YourTurn";
  const std::string words = shown ? text(own ? ours : theirs) : "";
  if (words != _turnText) {
    _turnText = words;
    child("turn").setVisible(shown);
    const bool isLit = own && !hasToWait;
    view().child<Panel>("turn").setLook(isLit ? "lit" : "plum");
    view().child<Label>("turn.round").setStyle(Skin::text("heading 18", isLit ? Surface::Lit : Surface::Night));
    setText("turn.round", words);
  }
  if (!shown) return;
  // In the rival's turn the player has nothing to end, and only lets the battle go on.
  setText("turn.btn_done", own                   ? text("Battle_TurnDone")
                           : moment.goesOnIn > 0 ? text("Battle_ContinueIn", Value::map({{"num", moment.goesOnIn}}))
                                                 : text("Battle_Continue"));
  Button& done = view().child<Button>("turn.btn_done");
  done.setVisible(mayStop);
  // Seconds without a touch after which the button shines, because the player may think that the fight hangs. Earlier
  // it would distract from the cards, and an impatient Enter would end the turn.
  constexpr float kLook = 4;
  const bool shines = moment.hasDelayedUnique && client().stage().secondsStill() > kLook;
  const Button::Style style = shines ? Button::Style::Main : Button::Style::Quiet;
  if (done.style() != style) done.setStyle(style);
}

void BattleHud::refreshCombo(const BattlePlayerModel* acting, bool own) {
  const int count = acting ? acting->combo.count : 0;
  if (count == _count) return;
  Node& tag = child("combo");
  if (count > 1 && count > _count) {
    tag.setVisible(true);
    setText("combo.count", "×" + numberText(count));
    const double bonus = std::round(100 * acting->combo.bonus) / 100;
    child("combo.extra").setVisible(bonus > 0);
    setText("combo.extra", text("Battle_ComboHarm", Value::map({{"rate", numberText(1 + bonus)}})));
    _isComboOwn = own;
    tag.setScale(1.2f + 0.06f * static_cast<float>(std::min(count, 10)));
    tag.stopActions();
    tag.run(scaleTo(0.2f, 1).eased(Ease::outBack));
  } else if (_count > 1) {
    // The count stays for a second, so that its last value can be read.
    tag.run(sequence({delay(1), hide()}));
  }
  _count = count;
}

float BattleHud::asideForConditions(bool own) const { return !own && child("btn_goals").visible() ? 48 : 0; }

Vec2 BattleHud::comboPlace(bool own) const {
  const Size size = view().size();
  const Node& conditions = child("conditions");
  const float edge = kComboEdge + asideForConditions(own);
  if (own || !conditions.visible()) return {own ? edge : size.width - edge, size.height - 104};
  // The rival's count hangs beside the open conditions, below the number of the wave.
  return view().fromWorld({conditions.worldBounds().x, 0}) + Vec2{-74, size.height - 142};
}

float BattleHud::roomBeside(bool own) const {
  // A strip reaches at most as far as the middle of the screen, where the total damage is shown.
  constexpr float kWidest = 340, kGap = 80;
  // The width of the sign's longest text, which may come before the strip is gone.
  constexpr float kLongestSign = 212;
  const Node& turn = child("turn");
  const Vec2 count = comboPlace(own);
  // During a lesson the sign hangs lower, and not beside the count.
  const bool isBeside = turn.visible() && std::abs(turn.position().y - count.y) < turn.size().height;
  return isBeside ? std::abs(turn.position().x - count.x) - std::max(turn.size().width, kLongestSign) / 2 - kGap
                  : kWidest - asideForConditions(own);
}

void BattleHud::placeCombo() {
  child("combo").setPosition(comboPlace(_isComboOwn));
  const float end = child("combo").size().width / 2 - kUnderCount;
  if (Node* strip = view().find("recipe_own")) strip->setPosition(comboPlace(true) + Vec2{end, -8});
  if (Node* strip = view().find("recipe_theirs")) strip->setPosition(comboPlace(false) + Vec2{-end, -8});
}

std::vector<std::string> BattleHud::newRecipes() const {
  std::vector<std::string> recipes;
  // Each line reads like "Cards for 3-2-1: Their strongest may turn Dizzy".
  for (const int recipe : _newRecipes) {
    const std::string name = text("Battle_Recipe_" + std::to_string(recipe));
    recipes.push_back(text("Battle_Recipe", Value::map({{"costs", costsOf(recipe)}, {"name", name}})));
  }
  return recipes;
}

void BattleHud::noteRecipe(int recipe, bool left, bool isOwn) {
  // A record may name a recipe that this version doesn't know.
  if (costsOf(recipe).empty()) return;
  // The server stores a new recipe only when the fight is over, so `_newRecipes` has to remember it until then.
  const bool isKnown = world().get<Player>().getCombo()[comboEffectId(recipe)].integer() == Player::kComboKnown;
  const bool isNew = isOwn && !isKnown && _newRecipes.insert(recipe).second;
  // Drops recipes of the other side that still wait, because they belong to a turn that is over. New ones stay, because
  // they are told only once.
  std::erase_if(_recipes, [left](const Recipe& waiting) { return waiting.left != left && !waiting.isNew; });
  const std::string name = text("Battle_Recipe_" + std::to_string(recipe));
  _recipes.push_back({recipe, left, isNew, isNew ? text("Battle_Recipe_New", Value::map({{"name", name}})) : name});
  showRecipe();
}

void BattleHud::showRecipe() {
  // Seconds for which a recipe stays after it was read, for players who look up late.
  constexpr float kLate = 3;
  if (_isReadingRecipe || _recipes.empty()) return;
  for (const char* side : {"recipe_own", "recipe_theirs"})
    if (Node* before = view().find(side)) before->remove();
  const Recipe recipe = std::move(_recipes.front());
  _recipes.pop_front();
  _isReadingRecipe = true;
  Node& strip = addRecipeStrip(recipe);
  placeCombo();
  const auto read = [this] {
    _isReadingRecipe = false;
    showRecipe();
  };
  strip.run(sequence({scaleTo(0.22f, 1).eased(Ease::outBack), delay(secondsToRead(recipe.words)), call(read),
                      delay(kLate), scaleTo(0.14f, {0, 1}), removeSelf()}));
}

/// A strip with the recipe's costs as small cards, and with what they earn.
Node& BattleHud::addRecipeStrip(const Recipe& recipe) {
  constexpr float kHeight = 40, kPrice = 35, kEdge = 18;
  const bool left = recipe.left;
  Panel& strip = view().make<Panel>("tag");
  strip.setName(left ? "recipe_own" : "recipe_theirs");
  float x = left ? kUnderCount + kEdge / 2 : kEdge;
  for (const int cost : std::ranges::find(comboRecipes(), recipe.effect, &ComboRecipe::effect)->costs) {
    SkillCardWidget& price = strip.make<SkillCardWidget>(Size{25, 31});
    price.setCost(cost);
    price.setPosition(x + kPrice / 2, kHeight / 2 - 2);
    x += kPrice;
  }
  Label& label = strip.make<Label>(recipe.words, Skin::text("heading 18"));
  const float room = roomBeside(left) - x - kEdge;
  label.setWrapWidth(room);
  label.setFit({room, kHeight - 2});
  label.setPosition(x + 6 + label.size().width / 2, kHeight / 2 + 1);
  strip.setSize({x + 6 + label.size().width + (left ? kEdge : kUnderCount + kEdge / 2), kHeight});
  return strip.setAnchor({left ? 0.0f : 1.0f, 0.5f}).setZ(-1).setTouchable(false).setScale({0, 1});
}

void BattleHud::keepClear(BattleNumbers& numbers, BattleBubbles& bubbles) const {
  float lowest = view().size().height;
  for (const char* name : {"combo", "recipe_own", "recipe_theirs", "wave", "turn", "conditions"}) {
    const Node* sign = view().find(name);
    if (!sign || !sign->visible()) continue;
    // The sign's full area, even if it is still unrolling.
    const Size size = sign->size();
    const Vec2 at = sign->position() - Vec2{sign->anchor().x * size.width, sign->anchor().y * size.height};
    // Conditions hang lower than the other signs, but only in a corner, so balloons needn't stay below them.
    if (sign != &child("conditions")) lowest = std::min(lowest, at.y);
    numbers.giveWay(numbers.areaBetween(view().toWorld(at), view().toWorld(at + Vec2{size.width, size.height})));
  }
  bubbles.keepBelow(view().toWorld({0, lowest}).y);
}

void BattleHud::showConditions(std::vector<std::string> conditions, const BattleChain& chain) {
  if (!chain.wanted.empty()) conditions.push_back(chain.wanted);
  if (conditions.empty()) return;
  for (const std::string& condition : conditions) {
    Node& line = child("conditions").add(child("condition").clone());
    line.child<Label>("text").setText(condition);
  }
  onTap("btn_goals", &BattleHud::openConditions);
  openConditions();
}

void BattleHud::refreshChain(const BattlePlayerModel& player) {
  const BattleChain& chain = _data.play.options.chain;
  if (_isChainDone || chain.costs.empty() || player.combo.running || player.combo.costs != chain.costs) return;
  _isChainDone = true;
  Node& line = *child("conditions").children().back();
  line.child<Sprite>("icon").setPicture(Skin::sign("tick", 20, Color::hex(0xFFFFFF)));
  line.child<Label>("text").setText(chain.done);
  openConditions();
}

void BattleHud::openConditions() {
  // Seconds for which the conditions stay open.
  constexpr float kReading = 8;
  Node& button = child("btn_goals").setVisible(false);
  Node& card = child("conditions").setVisible(true).setScale({1, 0});
  card.stopActions();
  card.run(sequence({scaleTo(0.22f, 1).eased(Ease::outBack), delay(kReading), scaleTo(0.14f, {1, 0}), hide(),
                     call([&button] { button.setVisible(true); })}));
}

}  // namespace qel
