/*
 * Plays the run tick by tick: time brings points and new storeys, the player moves, then the
 * street moves, and at last contacts are settled. Taps are either obeyed at once or kept in
 * `_tapped` until the player runs again. The factory owns the things on the street, `_data`
 * collects score, energy and pick-ups, and `_events` tells what happened. `report` sums up the
 * play, and `isPossible` checks such a report against the configured limits.
 */
#include "qel/gameplay/minigame/model/sarvik/SarvikGameController.h"

#include <algorithm>

#include "config/ConfigReader.h"

namespace qel {
namespace {

// Seconds before Sarvik lands in which a tap already counts.
constexpr double kTapAhead = 0.1;
// Seconds until the first line of gold or diamonds in a storey, and between two lines.
constexpr double kFirstLine = 1.5, kLineGap = 4;

// Spikes never get here, because `checkContact` doesn't let them be beaten. That leaves only
// eagles for the default.
const char* enemyId(SarvikModelType type) {
  switch (type) {
    case SarvikModelType::kEnemyNinja:
      return "ninja";
    case SarvikModelType::kWolf:
      return "wolf";
    default:
      return "eagle";
  }
}

}  // namespace

SarvikGameController::SarvikGameController(ConfigReader& config, int seed)
    : _config(config), _run(config.constant("NinjaJump_Run")), _random(seed) {
  _player.setHp(2);
  enterStorey(1);
}

void SarvikGameController::enterStorey(int storey) {
  _storey = storey;
  _inStorey = 0;
  _nextLine = kFirstLine;
  _factory.enter(storeyRow(), _run["gift"].text());
  // Lines of gold and diamonds are set anew, so those left from the last storey lapse. Covers and
  // gifts in the factory add up instead.
  _gold = storeyRow()["gold"].asInt();
  _diamond = storeyRow()["diamond"].asInt();
  _events.push_back({.kind = Event::kStorey, .number = storey});
}

void SarvikGameController::tap() {
  if (isOver()) return;
  if (_player.getState() == SarvikModelState::kRun)
    _player.createJumpAnim();
  else if (_player.flightLeft() <= kTapAhead)
    _tapped = true;
}

void SarvikGameController::tick() {
  addScore("second", kTick);
  _inStorey += kTick;
  if (_inStorey >= _run["seconds"].number()) {
    // After the last storey the play ends at once, without another move or contact.
    if (_storey == storeys()) {
      addScore("top");
      return end();
    }
    enterStorey(_storey + 1);
  }
  _player.step(kTick);
  // The skill waits until he is running, so it never breaks off a jump. The equality suffices
  // because `addEnergy` caps the energy at this very value.
  if (_player.getState() == SarvikModelState::kRun && _data.getEnergy() == SarvikConfig::skillCondition) {
    _data.setEnergy(0);
    // A tap kept from the flight is dropped, or he would jump right after the skill.
    _tapped = false;
    _player.createUnigueAnim(_random);
    _events.push_back({.kind = Event::kUniqueSkill, .x = _player.x(), .y = _player.y()});
  }
  // The state is tested first, so a kept tap isn't used up while he is still in the air.
  if (_player.getState() == SarvikModelState::kRun && std::exchange(_tapped, false)) _player.createJumpAnim();
  addLines();
  _factory.update(kTick, rate(), _player.getState() == SarvikModelState::kUnigue);
  // A contact can end the play in the middle of the list, and the things after it must then no
  // longer count. `checkContact` may mark things but must not add or remove them, as that would
  // upset this loop.
  for (SarvikModelBasic& thing : _factory.getEnemyList())
    if (!thing.met && !isOver()) checkContact(thing);
}

void SarvikGameController::addLines() {
  if (_gold + _diamond == 0) return;
  _nextLine -= kTick;
  if (_nextLine > 0) return;
  _nextLine = kLineGap;
  // Gold goes first. With one line of each, gold comes about 1.5 seconds into the storey and
  // diamonds 4 seconds later.
  const bool gold = _gold > 0;
  --(gold ? _gold : _diamond);
  const std::string kind = gold ? "NinjaJump_Gold" : "NinjaJump_Diamond";
  _factory.addEnemy(gold ? SarvikModelType::kRewardCoin : SarvikModelType::kRewardDiamond,
                    _config.constant(kind + "Reward").text(), _config.constant(kind + "Num").asInt());
}

void SarvikGameController::checkContact(SarvikModelBasic& thing) {
  const GameBox box = _player.getBoundingBox();
  if (thing.type == SarvikModelType::kRewardCoin || thing.type == SarvikModelType::kRewardDiamond) {
    const std::vector<GameBox> pieces = thing.pieces();
    // Touching a single piece picks up the whole line, which scores and counts once.
    if (std::ranges::any_of(pieces, [&](const GameBox& piece) { return piece.touches(box); })) pickUp(thing, "line");
    return;
  }
  if (!thing.getBoundingBox().touches(box)) return;
  if (thing.type == SarvikModelType::kOwnerReward) return pickUp(thing, "gift");
  // `met` is only set where something happens, so Sarvik can still beat an enemy that he has run through unhurt.
  if (thing.type == SarvikModelType::kOwnerProtectionCover) {
    thing.met = true;
    // Sets the same value as at the start, so several covers don't add up.
    _player.setHp(2);
    thing.state = SarvikModelState::kDie;
    return addEvent(Event::kCovered, thing);
  }
  const bool isUniqueSkill = _player.getState() == SarvikModelState::kUnigue;
  const bool spikes = thing.type == SarvikModelType::kEnemyEave;
  if (!spikes && (isUniqueSkill || _player.getState() == SarvikModelState::kJump)) {
    thing.met = true;
    addScore("kill");
    _data.addEnemy(enemyId(thing.type));
    // Enemies beaten during the skill score but give no energy, so the skill can't charge the next
    // one.
    if (!isUniqueSkill) _data.addEnergy(1);
    thing.state = SarvikModelState::kDie;
    return addEvent(Event::kBeaten, thing, _run["score"]["kill"].asInt());
  }
  // Reached by spikes in any state, and by other enemies when he is neither jumping nor using the
  // skill. Leaving `met` unset means the contact is tested again on the next tick, and it can hurt
  // once the protection is over.
  if (isUniqueSkill || _player.invincible()) return;
  thing.met = true;
  _player.hurt(1);
  addEvent(Event::kHurt, thing);
  if (!_player.isDied()) return;
  _player.createDiedAnim();
  end();
}

// `what` is the key in "score", while the thing's own `rewardId` is what gets counted. Setting
// `met` keeps the thing from being picked up twice.
void SarvikGameController::pickUp(SarvikModelBasic& thing, const char* what) {
  thing.met = true;
  thing.state = SarvikModelState::kDie;
  addScore(what);
  _data.addReward(thing.rewardId);
  addEvent(Event::kPicked, thing, _run["score"][what].asInt());
}

Value SarvikGameController::report() const {
  Value picks = Value::map();
  for (const auto& [reward, count] : _data.getRewardIds()) picks.set(reward, count);
  int beaten = 0;
  for (const auto& [enemy, count] : _data.getEnemyList()) beaten += count;
  return Value::map({{"score", getScore()}, {"maxPointId", maxPointId()}, {"killEnemy", beaten}, {"picks", picks}});
}

// Works out from the table alone what could be reached. The storey bounds the pick-ups and the
// least time, and the time bounds the remaining score.
bool SarvikGameController::isPossible(ConfigReader& config, const Value& report, double seconds) {
  const Value& run = config.constant("NinjaJump_Run");
  // The pick-ups up to the end of the reported storey, by their rows of "Reward".
  std::map<std::string, std::int64_t> left;
  bool reached = false;
  double needed = 0;
  for (const Value& storey : run["storeys"].items()) {
    // Added before the storey is compared, so the pick-ups of the reported storey count too, but
    // its seconds don't. With 20 seconds a storey, reaching the third takes at least 40.
    left[run["gift"].text()] += storey["gift"].integer();
    left[config.constant("NinjaJump_GoldReward").text()] += storey["gold"].integer();
    left[config.constant("NinjaJump_DiamondReward").text()] += storey["diamond"].integer();
    reached = storey["id"] == report["maxPointId"];
    if (reached) break;
    needed += run["seconds"].number();
  }
  // An unknown storey id is refused here, because the loop then ends without a match.
  if (!reached || seconds < needed) return false;
  // The rest of the score, without enemies and pick-ups, has to come from the seconds played and from the end of the
  // street.
  const Value& points = run["score"];
  const auto beaten = report["killEnemy"].integer();
  double rest = report["score"].number() - static_cast<double>(beaten) * points["kill"].number();
  const Value& picks = report["picks"];
  for (const auto& [reward, count] : picks.members()) {
    // A reward that isn't in the table gets a limit of 0, so a count above that is refused.
    if (count.integer() < 0 || count.integer() > left[std::string(reward)]) return false;
    rest -= count.number() * points[reward == run["gift"].view() ? "gift" : "line"].number();
  }
  const double way = static_cast<double>(run["storeys"].size()) * run["seconds"].number();
  const double most = std::min(seconds, way) * points["second"].number() + (seconds < way ? 0 : points["top"].number());
  // A negative number of kills would raise `rest`, so it is refused as well.
  return beaten >= 0 && rest >= 0 && rest <= most;
}

}  // namespace qel
