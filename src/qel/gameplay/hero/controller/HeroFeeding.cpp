#include "qel/gameplay/hero/controller/HeroFeeding.h"

#include <algorithm>
#include <stdexcept>

#include "config/ConfigReader.h"

namespace qel {

using Kind = StrengCostExpItemType;

void HeroFeeding::start(std::string heroId) {
  _heroId = std::move(heroId);
  _drinks.clear();
  for (const Kind kind : {Kind::kNormal, Kind::kSpecial})
    for (const Value& id : _world.config().constant(kind == Kind::kNormal ? "Hero_ExpItem" : "Hero_ExpSPItem").items())
      _drinks.push_back({.id = id.text(), .kind = kind});
  refresh();
}

void HeroFeeding::refresh() {
  for (Drink& drink : _drinks) {
    drink.exp = HeroGrowth(_world).extraExp(_world.config().getDataByNameIdAndKey("Item", drink.id, "Exp").integer());
    drink.held = _world.get<Bag>().count(drink.id);
    const std::int64_t free = std::max<std::int64_t>(drink.held - underWay(drink.id), 0);
    drink.drunk = std::min(drink.drunk, free);
    drink.left = free - drink.drunk;
  }
}

std::int64_t HeroFeeding::underWay(std::string_view itemId) const {
  std::int64_t sum = 0;
  for (const Batch& batch : _underWay)
    for (const Amount& item : batch.items)
      if (item.id == itemId) sum += item.amount;
  return sum;
}

HeroFeeding::Drink& HeroFeeding::find(std::string_view id) {
  for (Drink& drink : _drinks)
    if (drink.id == id) return drink;
  throw std::logic_error("No hero drinks " + std::string(id));
}

const HeroFeeding::Drink& HeroFeeding::drink(std::string_view id) const {
  return const_cast<HeroFeeding*>(this)->find(id);
}

HeroGrowth::Fed HeroFeeding::fed() const {
  const Hero* hero = _world.get<HeroList>().getHeroById(_heroId);
  if (!hero) return {};
  std::int64_t exp = 0;
  bool special = false;
  const auto count = [&](const Drink& drink, std::int64_t amount) {
    exp += drink.exp * amount;
    special = special || (amount > 0 && drink.kind == Kind::kSpecial);
  };
  for (const Drink& drink : _drinks) count(drink, drink.drunk);
  for (const Batch& batch : _underWay)
    if (batch.heroId == _heroId)
      for (const Amount& item : batch.items) count(drink(item.id), item.amount);
  if (exp == 0) return {hero->getLevel(), hero->getExp(), hero->getExpPool()};
  const HeroGrowth growth(_world);
  return growth.fed(*hero, exp, growth.levelLimit(special));
}

HeroFeeding::Refusal HeroFeeding::refusal(std::string_view id) const {
  const Drink& wanted = drink(id);
  if (wanted.left <= 0) return Refusal::NothingLeft;
  const HeroGrowth growth(_world);
  const HeroGrowth::Fed now = fed();
  const std::int64_t need = growth.needExp(now.level);
  if (need == 0) return Refusal::TopLevel;
  const int limit = growth.levelLimit(wanted.kind == Kind::kSpecial);
  const bool full = now.level > limit || (now.level == limit && now.exp >= need - 1);
  return full ? Refusal::Limit : Refusal::None;
}

HeroFeeding::Refusal HeroFeeding::feed(std::string_view id) {
  const Refusal refused = refusal(id);
  if (refused != Refusal::None) return refused;
  Drink& drink = find(id);
  ++drink.drunk;
  --drink.left;
  return refused;
}

HeroFeeding::Batch HeroFeeding::takeBatch(Kind kind) {
  Batch batch{++_batches, _heroId, kind, {}};
  for (Drink& drink : _drinks) {
    if (drink.kind != kind || drink.drunk == 0) continue;
    batch.items.push_back({drink.id, drink.drunk});
    drink.drunk = 0;
  }
  std::sort(batch.items.begin(), batch.items.end(), [](const Amount& a, const Amount& b) { return a.id < b.id; });
  if (!batch.items.empty()) _underWay.push_back(batch);
  return batch;
}

void HeroFeeding::answered(const Batch& batch) {
  std::erase_if(_underWay, [&](const Batch& one) { return one.number == batch.number; });
  refresh();
}

// --- ExpBar

ExpBar::Step ExpBar::follow(const HeroGrowth::Fed& target, std::int64_t need) {
  constexpr int kFramesPerLevel = 9;
  if (level > target.level || (level < target.level && need <= 0)) {
    *this = {target.level, target.exp};
    return Step::Moves;
  }
  if (level < target.level) {
    const int frames = std::max(kFramesPerLevel - (target.level - level), 2);
    exp += std::max<std::int64_t>(need / frames, 1);
    if (exp < need) return Step::Moves;
    exp = 0;
    ++level;
    return Step::LevelUp;
  }
  if (exp == target.exp) return Step::Rests;
  exp = target.exp < exp ? target.exp : exp + std::max<std::int64_t>((target.exp - exp) / 5, 1);
  return Step::Moves;
}

// --- FeedPace

namespace {

/// The list that holds for a level: that of the last entry which begins at or below it.
template <class Number>
std::vector<Number> listFor(const Value& entries, int level, const char* field) {
  const Value* found = nullptr;
  for (const Value& entry : entries.items())
    if (!found || entry["level"].integer() <= level) found = &entry;
  std::vector<Number> list;
  if (found)
    for (const Value& number : (*found)[field].items()) list.push_back(static_cast<Number>(number.number()));
  return list;
}

}  // namespace

FeedPace::FeedPace(const Value& row, int level)
    : _thresholds(listFor<int>(row["ExpConsumeRate"], level, "count")),
      _intervals(listFor<double>(row["ExpConsumeSpeed"], level, "speed")),
      _batches(listFor<int>(row["ExpConsumeConut"], level, "count")) {
  if (_intervals.empty()) _intervals = {0.2};
  if (_batches.empty()) _batches = {1};
}

namespace {

/// The number of the band that a count lies in; the last one holds for all beyond.
template <class Number>
Number ofBand(const std::vector<Number>& numbers, std::vector<int>::const_iterator band,
              const std::vector<int>& thresholds) {
  if (band == thresholds.end()) return numbers.back();
  return numbers[std::min<std::size_t>(static_cast<std::size_t>(band - thresholds.begin()), numbers.size() - 1)];
}

}  // namespace

// At a threshold the interval is the next one already, while the batch still is the old one.
double FeedPace::interval(int count) const {
  return ofBand(_intervals, std::upper_bound(_thresholds.begin(), _thresholds.end(), count), _thresholds);
}

int FeedPace::batch(int count) const {
  const bool last = !_thresholds.empty() && count >= _thresholds.back();
  const auto band = last ? _thresholds.end() : std::lower_bound(_thresholds.begin(), _thresholds.end(), count);
  return ofBand(_batches, band, _thresholds);
}

bool FeedPace::isThreshold(int count) const {
  return std::find(_thresholds.begin(), _thresholds.end(), count) != _thresholds.end();
}

}  // namespace qel
