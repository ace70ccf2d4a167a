/*
 * Builds a show's levels one behind the other as a single row of obstacles, then lets Tandru run
 * along it in fixed ticks. A tick moves him first and then tests the obstacles that are still
 * ahead. One that was touched, missed or passed isn't tested again, which keeps it from paying or
 * hurting twice. A touch costs a life and stops everything for a while. The play ends with the
 * last life, or with a bonus at `_endX`.
 */
#include "qel/gameplay/minigame/model/circus/CircusGame.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "config/ConfigReader.h"

namespace qel {

CircusGame::CircusGame(ConfigReader& config, int show, int seed)
    : _config(config),
      _run(config.constant("MiniCircus_Run")),
      _random(seed),
      _role(config, 0),
      _lives(_run["lives"].asInt()) {
  const Value& shows = _run["shows"];
  const Value& levels = shows.at(static_cast<std::size_t>(std::clamp(show, 1, static_cast<int>(shows.size()))) - 1);
  for (const Value& level : levels.items()) buildLevel(level.view());
  _role.initBorn();
  _role.changeToState("runing");
  for (FireRingBigEnemy& obstacle : _obstacles) obstacle.tick(0, _role.getPositionX(), _run["speed"].number());
}

/// Adds the obstacles of a level. The table counts their places in field widths from the level's beginning.
void CircusGame::buildLevel(std::string_view pointId) {
  const auto level = _config.requireRow<"FireRingPoint">(pointId);
  const double near = _run["near"].number(), length = level["length"].number();
  std::vector<double> taken;
  // An obstacle that is too near to another one moves to the same place, so that one jump clears both.
  const auto place = [&](double at) {
    // With `near` 0.1 and 0.5 taken, 0.58 moves to 0.5. The tiny extra lets a gap of exactly
    // `near` count despite rounding.
    const auto close = [&](double other) { return std::abs(other - at) <= near + 1e-9; };
    const auto found = std::ranges::find_if(taken, close);
    return found == taken.end() ? at : *found;
  };
  // Counts of 2 and 1 make a bag of three, which is drawn empty before it is filled again, so the
  // mix of obstacles stays as the table has it.
  std::vector<std::string_view> bag;
  for (const Value& at : level["DistanceLocation"]["pos"].items()) {
    if (bag.empty())
      for (const auto& [element, count] : level["ElementLib_1"].members())
        bag.insert(bag.end(), static_cast<std::size_t>(count.integer()), element);
    const auto drawn = bag.begin() + _random.random(static_cast<int>(bag.size())) - 1;
    add(*drawn, _endX + at.number() * kFieldWidth);
    bag.erase(drawn);
    taken.push_back(at.number());
  }
  for (const Value& at : level["BrazierLocation"]["pos"].items()) {
    const double moved = place(at.number());
    add(randomElement(level["ElementLib_2"]), _endX + moved * kFieldWidth);
    if (moved == at.number()) taken.push_back(moved);
  }
  if (!level["TerminalLocation"].present())
    for (const Value& at : level["ArrowShow"].items()) add("Arrow", _endX + place(at.number() * length) * kFieldWidth);
  // This comes last, because the places above count from the old `_endX`. The next level begins
  // here, and after the last one it is the finish.
  _endX +=
      (level["TerminalLocation"].present() ? level["TerminalLocation"]["pos"].at(0).number() : length) * kFieldWidth;
}

void CircusGame::add(std::string_view elementId, double x) {
  _obstacles.emplace_back(_config, elementId, static_cast<int>(_obstacles.size()) + 1, x);
}

std::string_view CircusGame::randomElement(const Value& weights) {
  double all = 0;
  for (const auto& [element, weight] : weights.members()) all += weight.number();
  // With weights 1 and 3, a draw of 0.5 makes 2: the first leaves 1, the second goes below 0 and
  // is taken.
  double left = _random.rand() * all;
  std::string_view drawn;
  for (const auto& [element, weight] : weights.members()) {
    drawn = element;
    if ((left -= weight.number()) < 0) break;
  }
  return drawn;
}

void CircusGame::tap() {
  // changeToState() refuses a second jump in the air, so `_leap` isn't set back there.
  if (isOver() || isDown() || !_role.changeToState("jump")) return;
  _leap = 0;
}

void CircusGame::tick() {
  // While Tandru lies on the ground, nothing moves.
  if (_down > 0) {
    _down -= kTick;
    if (_down > 0) return;
    // The change must be forced, because changeToState() doesn't lead from "dead" to "runing".
    _role.changeForceToState("runing");
    _safe = _run["safe"].number();
  }
  _safe = std::max(0.0, _safe - kTick);
  moveRole();
  for (FireRingBigEnemy& obstacle : _obstacles) {
    obstacle.tick(kTick, _role.getPositionX(), _run["speed"].number());
    if (obstacle.state == FireRingBigEnemy::State::kAhead && !isDown()) checkObstacle(obstacle);
  }
  // Losing the last life in this tick goes first: then there is no `endScore`.
  if (_role.getPositionX() < _endX || isOver()) return;
  _ended = true;
  _score += _run["endScore"].asInt();
  end();
}

void CircusGame::moveRole() {
  _role.moveX(_run["speed"].number() * kTick);
  if (_role.getCurRoleState() != "jump") return;
  _leap += kTick;
  const double share = std::min(_leap / _run["time"].number(), 1.0);
  // A parabola: 0 at both ends, the full `high` at half the time, three quarters of it at a
  // quarter.
  _role.setPositionY(Animaltrainer::kGround + _run["high"].number() * 4 * share * (1 - share));
  if (share == 1) _role.changeForceToState("runing");
}

void CircusGame::checkObstacle(FireRingBigEnemy& obstacle) {
  // While `_safe` lasts, a touch does no harm, but the obstacle can still be passed or missed.
  if (_safe <= 0 && _role.collisionCheckRect(obstacle.boundBox())) return hurt(obstacle);
  const double x = obstacle.getPositionX() + obstacle.swing();
  if (x > _role.getPositionX()) return;
  const bool leaps =
      obstacle.isRing() ? _role.collisionCheckRect(obstacle.leapBox()) : _role.getCurRoleState() == "jump";
  if (!leaps)
    obstacle.state = FireRingBigEnemy::State::kMissed;
  else
    pass(obstacle);
}

void CircusGame::pass(FireRingBigEnemy& obstacle) {
  obstacle.state = FireRingBigEnemy::State::kPassed;
  // With a `time` of 0.8 the top of the leap is at 0.4. If `clean` is 0.05, passing a ring at 0.37
  // pays extra.
  const double beside = std::abs(_leap - _run["time"].number() / 2);
  const bool clean = obstacle.isRing() && beside <= _run["clean"].number();
  const int score = obstacle.point + (clean ? _run["cleanScore"].asInt() : 0);
  _score += score;
  _events.push_back({clean ? Event::kClean : Event::kPassed, obstacle.number, score});
}

void CircusGame::hurt(FireRingBigEnemy& obstacle) {
  obstacle.state = FireRingBigEnemy::State::kTouched;
  _events.push_back({Event::kHurt, obstacle.number});
  _role.changeForceToState("dead");
  _role.setPositionY(Animaltrainer::kGround);
  _down = _run["down"].number();
  if (--_lives == 0) end();
}

Value CircusGame::report() const { return Value::map({{"score", _score}, {"ended", _ended}}); }

}  // namespace qel
