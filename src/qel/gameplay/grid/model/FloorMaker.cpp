/*
 * Builds a random floor from a recipe and repeats this until the floor can be solved. make() goes
 * through the recipes to try, and makeUnchecked() does one attempt: it reads the drawing, turns
 * it, deals the letters for the digits, and then places the elements that the kit gives. Attempts
 * may turn and deal differently, so a recipe that failed once may succeed the next time.
 */
#include "qel/gameplay/grid/model/FloorMaker.h"

#include <algorithm>
#include <map>
#include <stdexcept>

#include "common/OneOf.h"
#include "common/Shuffle.h"
#include "config/ConfigReader.h"

namespace qel {
namespace {

// How many floors are made from a drawing before another drawing is tried, because none of them had a way out.
constexpr int kTries = 20;

bool holds(const Value& list, std::string_view text) {
  return std::ranges::any_of(list.items(), [&](const Value& item) { return item.view() == text; });
}

/// The letters of a drawing. The cell at GridPos{x, y} has letter [x - 1][y - 1].
using Drawing = std::vector<std::string>;

// The drawing is square, as wide as it has rows. The last row gets y = 0: of the rows "abc",
// "def", "ghi", g lands in [0][0] and c in [2][2].
Drawing read(const Value& rows) {
  Drawing drawing(rows.size(), std::string(rows.size(), '#'));
  for (std::size_t x = 0; x < rows.size(); ++x)
    for (std::size_t y = 0; y < rows.size(); ++y) drawing[x][y] = rows.at(rows.size() - 1 - y).view().at(x);
  return drawing;
}

Drawing turn(const Drawing& drawing) {
  Drawing turned = drawing;
  for (std::size_t x = 0; x < drawing.size(); ++x)
    for (std::size_t y = 0; y < drawing.size(); ++y) turned[drawing.size() - 1 - y][x] = drawing[x][y];
  return turned;
}

Drawing mirror(const Drawing& drawing) {
  Drawing mirrored = drawing;
  for (std::size_t x = 0; x < drawing.size(); ++x)
    for (std::size_t y = 0; y < drawing.size(); ++y) mirrored[y][x] = drawing[x][y];
  return mirrored;
}

// Indexes count from 0, and the diagonal still belongs to the lower half: with size 5, a start at
// [1][3] passes and one at [2][3] doesn't.
bool beginsInLowerHalf(const Drawing& drawing) {
  for (std::size_t x = 0; x < drawing.size(); ++x)
    if (const std::size_t y = drawing[x].find('S'); y != std::string::npos) return x + y < drawing.size();
  return false;
}

}  // namespace

std::string FloorMaker::chooseRecipe(const Value& kinds, const Value& used) const {
  std::vector<std::string> all, fresh;
  for (const std::string& id : _tables.config->getKeysOfTable("GridRecipe")) {
    if (!holds(kinds, _tables.config->row<"GridRecipe">(id)["Kind"].view())) continue;
    all.push_back(id);
    if (!holds(used, id)) fresh.push_back(id);
  }
  const std::vector<std::string>& from = fresh.empty() ? all : fresh;
  if (from.empty()) throw std::runtime_error("no drawing of a floor has one of these kinds");
  return oneOf(_random, from);
}

// Each recipe gets up to kTries attempts, the wished one first, then the others of its Kind, and
// is checked with its own number of keys. With three recipes of a kind, the exception comes after
// 60 failed attempts.
GridFloor FloorMaker::make(std::string_view id, bool turned) const {
  const Value& kind = _tables.config->requireRow<"GridRecipe">(id)["Kind"];
  std::vector<std::string> alike{std::string(id)};
  for (const std::string& other : _tables.config->getKeysOfTable("GridRecipe"))
    if (other != id && _tables.config->row<"GridRecipe">(other)["Kind"] == kind) alike.push_back(other);
  for (const std::string& one : alike) {
    const auto recipe = _tables.config->requireRow<"GridRecipe">(one);
    const int keys = recipe["Keys"].asInt();
    for (int i = 0; i < kTries; ++i)
      if (GridFloor floor = makeUnchecked(recipe, turned); floor.isSolvable(keys)) return floor;
  }
  throw std::runtime_error("floor without a way out: " + std::string(id));
}

GridFloor FloorMaker::makeUnchecked(RowOf<"GridRecipe"> recipe, bool turned) const {
  Drawing drawing = read(recipe["Rows"]);
  if (turned) {
    if (_random.random(2) == 1) drawing = mirror(drawing);
    // After these turns, at most two more bring the start into the lower half. With size 5, a
    // start at [4][3] goes to [1][4], which is still too far, and then to [0][1].
    for (int turns = _random.random(0, 3); turns > 0; --turns) drawing = turn(drawing);
    while (!beginsInLowerHalf(drawing)) drawing = turn(drawing);
  }
  std::map<char, std::string> lots;
  for (const auto& [digit, letters] : recipe["Lots"].members()) {
    std::string& lot = lots[digit.front()] = letters.text();
    std::size_t places = 0;
    for (const std::string& column : drawing)
      places += static_cast<std::size_t>(std::ranges::count(column, digit.front()));
    // Dots fill the lot up to the number of its cells: "rk" for five cells becomes "rk...". A lot
    // with more letters than cells keeps them all, and chance decides which are left over. So
    // pop_back() below never meets an empty lot.
    lot.resize(std::max(lot.size(), places), '.');
    std::vector<char> dealt(lot.begin(), lot.end());
    shuffle(dealt, _random);
    lot.assign(dealt.begin(), dealt.end());
  }

  Value cells = Value::list();
  for (const std::string& column : drawing) {
    Value list = Value::list();
    for (const char letter : column)
      list.push(letter == '#'   ? Value::map({{"state", GridState::kFog}, {"hole", 1}})
                : letter == 'S' ? Value::map({{"state", GridState::kOpen}})
                                : Value::map({{"state", GridState::kFog}}));
    cells.push(std::move(list));
  }
  GridFloor floor(_tables);
  floor.sync(cells);
  for (std::size_t x = 0; x < drawing.size(); ++x)
    for (std::size_t y = 0; y < drawing.size(); ++y) {
      char letter = drawing[x][y];
      if (const auto lot = lots.find(letter); lot != lots.end()) {
        letter = lot->second.back();
        lot->second.pop_back();
      }
      if (letter == '#' || letter == 'S' || letter == '.' || (letter >= '0' && letter <= '9')) continue;
      Value element = _kit(letter);
      if (!element.isMap()) continue;
      // The element for D asks for as many keys as make() assumes when it checks the floor.
      if (letter == 'D') element.set("needKeys", recipe["Keys"]);
      floor.put({static_cast<int>(x) + 1, static_cast<int>(y) + 1}, element);
    }
  floor.liftFog();
  return floor;
}

// A kit whose list for the letter is empty counts as not having it, and the next kit is asked.
std::string randomElementId(const std::vector<const Value*>& kits, char letter, GeneralRandom& random) {
  for (const Value* kit : kits)
    if (const Value& ids = (*kit)[std::string_view(&letter, 1)]; ids.size() > 0) return oneOf(random, ids).text();
  return {};
}

}  // namespace qel
