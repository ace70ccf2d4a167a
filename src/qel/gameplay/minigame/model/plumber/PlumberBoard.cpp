#include "qel/gameplay/minigame/model/plumber/PlumberBoard.h"

#include <algorithm>
#include <cmath>

#include "config/ConfigReader.h"

namespace qel {
namespace {

// The two ends of each kind of pipe: u is up, r right, d down and l left. "fd" is a cross of two pipes.
constexpr std::array<std::string_view, 7> kPipes = {"ud", "lr", "fd", "lu", "ld", "ru", "rd"};
// The directions in which the water tap can point, in the order in which the table counts them, from 1.
constexpr std::string_view kTapDirections = "urld";
// The score of a pipe that water has reached.
constexpr int kPoints = 100, kPerfectPoints = 500;
// The chance that the next pipe is a perfect one, from 0 to 1.
constexpr double kPerfectRate = 0.025;

/// A part of the board where the water tap may stand. `directions` are those in which a tap may point there, and
/// `cross` is the index of the quarter where the board's first cross then lies.
struct Quarter {
  // The lower left square. A quarter is 5 columns wide and 3 rows high.
  int column, row;
  std::string_view directions;
  int cross;
};
constexpr std::array<Quarter, 4> kQuarters = {{{7, 5, "ld", 2}, {2, 5, "rd", 3}, {2, 2, "ur", 0}, {7, 2, "ul", 1}}};

char opposite(char direction) {
  switch (direction) {
    case 'u':
      return 'd';
    case 'd':
      return 'u';
    case 'l':
      return 'r';
    default:
      return 'l';
  }
}

PlumberBoard::Square neighbour(PlumberBoard::Square square, char direction) {
  return {square.column + (direction == 'r') - (direction == 'l'),
          square.row + (direction == 'u') - (direction == 'd')};
}

}  // namespace

PlumberBoard::PlumberBoard(ConfigReader& config, std::string_view pointId, int seed)
    : _random(seed),
      _point(config.requireRow<"PlumberPoint">(pointId)),
      _resetTimes(_point["CorrectTimes"].asInt()),
      _timeLeft(_point["GameDuration"].number()) {
  setupWaterTap(_point["InitialPlumber"]["init"]);
  updatePreviewPipe();
}

bool PlumberBoard::isInside(Square square) {
  return square.column >= 1 && square.column <= kColumns && square.row >= 1 && square.row <= kRows;
}

int PlumberBoard::getTimeLeft() const { return static_cast<int>(std::ceil(std::max(_timeLeft - 1e-6, 0.0))); }

void PlumberBoard::setupWaterTap(const Value& init) {
  Square cross;
  if (init.present()) {
    const auto whole = [&](const char* key) { return init[key].asInt(); };
    _tap = {whole("waterTapX"), whole("waterTapY")};
    _tapDirection = kTapDirections.at(static_cast<std::size_t>(whole("waterTapDir")) - 1);
    cross = {whole("crossX"), whole("crossY")};
  } else {
    const Quarter& quarter = kQuarters.at(static_cast<std::size_t>(_random.random(4)) - 1);
    const auto draw = [this](const Quarter& in) {
      const int column = _random.random(0, 4), row = _random.random(0, 2);
      return Square{in.column + column, in.row + row};
    };
    _tap = draw(quarter);
    _tapDirection = quarter.directions.at(static_cast<std::size_t>(_random.random(2)) - 1);
    cross = draw(kQuarters.at(static_cast<std::size_t>(quarter.cross)));
  }
  _board[index(_tap)].tap = true;
  Content& laid = _board[index(cross)];
  laid.code = "fd";
  laid.perfect = true;
  _head = _tap;
  _headDirection = _tapDirection;
}

void PlumberBoard::updatePreviewPipe() {
  ++_pipeNumber;
  const Value& scripted = _point["InitialPlumber"]["pipes"];
  if (_scripted < scripted.size()) {
    const Value& pipe = scripted.at(_scripted++);
    _next = {.code = pipe["dir"].text(), .perfect = pipe["surprise"].integer() == 1};
    return;
  }
  std::vector<double> bounds;
  for (const Value& rate : _point["InitialPlumber"]["pipeRate"].items())
    bounds.push_back(rate.number() + (bounds.empty() ? 0 : bounds.back()));
  const std::size_t drawn = static_cast<std::size_t>(_random.discreteRandom(bounds));
  _next.code = kPipes.at(drawn > kPipes.size() ? 0 : drawn - 1);
  _next.perfect = _random.random(100) <= kPerfectRate * 100;
}

bool PlumberBoard::layPipe(Square square) {
  if (isOver() || _finishing || !isInside(square) || !at(square).isEmpty()) return false;
  static_cast<Pipe&>(_board[index(square)]) = _next;
  updatePreviewPipe();
  // Running water reaches the new pipe in a later tick. Only stuck water has to be let in here.
  if (!_calculating && square == neighbour(_head, _headDirection)) calculateNext();
  return true;
}

std::optional<std::pair<std::string, char>> PlumberBoard::flowThrough(const std::string& code, char direction) const {
  if (code.starts_with("fd")) {
    const char sideways = '1', upright = '2';
    const char axis = direction == 'l' || direction == 'r' ? sideways : upright;
    if (code == "fd") return std::pair{code + axis, direction};
    if (code.back() == '3' || code.back() == axis) return {};
    return std::pair{std::string("fd3"), direction};
  }
  const std::size_t opening = code.find(opposite(direction));
  if (opening == std::string::npos) return {};
  return std::pair{code, code[1 - opening]};
}

bool PlumberBoard::calculateNext() {
  const Square square = neighbour(_head, _headDirection);
  _calculating = false;
  if (!isInside(square) || at(square).code.empty()) return false;
  const auto entered = flowThrough(at(square).code, _headDirection);
  if (!entered) return false;
  Content& pipe = _board[index(square)];
  pipe.code = entered->first;
  pipe.wet = true;
  _head = square;
  _headDirection = entered->second;
  const int score = pipe.perfect ? kPerfectPoints : kPoints;
  _score += score;
  _events.push_back({square, score});
  _calculating = true;
  _flow = kFlow;
  return true;
}

void PlumberBoard::tick() {
  if (_calculating && (_flow -= kTick) <= 0) calculateNext();
  if (!_timerPaused && !_finishing && (_timeLeft -= kTick) <= 0) finish();
  if (_finishing && !_calculating) end();
}

bool PlumberBoard::toggleSpanner() {
  if (_resetTimes == 0) return false;
  _holdsSpanner = !_holdsSpanner;
  return true;
}

bool PlumberBoard::removePipe(Square square) {
  if (!_holdsSpanner || _finishing || !isInside(square) || at(square).tap) return false;
  _holdsSpanner = false;
  if (at(square).isEmpty()) return false;
  --_resetTimes;
  _board[index(square)] = {};
  for (Content& content : _board) {
    content.wet = false;
    if (content.isCross()) content.code = "fd";
  }
  _score = 0;
  _head = _tap;
  _headDirection = _tapDirection;
  while (calculateNext()) {
  }
  // The water scored on these squares before, so the screen doesn't show the points again.
  _events.clear();
  return true;
}

bool PlumberBoard::isStuck() const {
  if (_calculating) return false;
  const auto free = [](const Content& content) { return content.isEmpty(); };
  if (std::ranges::none_of(_board, free)) return true;
  const Square next = neighbour(_head, _headDirection);
  return _resetTimes == 0 && !(isInside(next) && at(next).isEmpty());
}

}  // namespace qel
