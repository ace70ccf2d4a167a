/*
 * Tracks exp items on their way from the bag to the server. Feeding moves single items from `left`
 * to `given`, taking a batch moves them on to the unanswered ones, and an answer drops the batch
 * and counts anew. The hero itself isn't changed here; the expected level is worked out from these
 * counts on each call.
 */
#include "qel/gameplay/hero/controller/HeroFeeding.h"

#include <algorithm>
#include <stdexcept>

#include "config/ConfigReader.h"

namespace qel {

using Kind = StrengCostExpItemType;

// Unanswered batches survive the change of hero, so their items stay reserved.
void HeroFeeding::start(std::string heroId) {
  _heroId = std::move(heroId);
  _expItems.clear();
  for (const Kind kind : {Kind::kNormal, Kind::kSpecial})
    for (const Value& id : _world.config().constant(kind == Kind::kNormal ? "Hero_ExpItem" : "Hero_ExpSPItem").items())
      _expItems.push_back({.id = id.text(), .kind = kind});
  refresh();
}

void HeroFeeding::refresh() {
  for (ExpItem& item : _expItems) {
    item.exp = HeroGrowth(_world).extraExp(_world.config().row<"Item">(item.id)["Exp"].integer());
    item.held = _world.get<Bag>().count(item.id);
    // With 10 held, 4 unanswered and 7 given, 6 are free: `given` drops to 6 and `left` to 0.
    const std::int64_t free = std::max<std::int64_t>(item.held - unanswered(item.id), 0);
    item.given = std::min(item.given, free);
    item.left = free - item.given;
  }
}

std::int64_t HeroFeeding::unanswered(std::string_view itemId) const {
  std::int64_t sum = 0;
  for (const Batch& batch : _unanswered)
    for (const Amount& item : batch.items)
      if (item.id == itemId) sum += item.amount;
  return sum;
}

HeroFeeding::ExpItem& HeroFeeding::find(std::string_view id) {
  for (ExpItem& item : _expItems)
    if (item.id == id) return item;
  throw std::logic_error("No exp item: " + std::string(id));
}

const HeroFeeding::ExpItem& HeroFeeding::expItem(std::string_view id) const {
  return const_cast<HeroFeeding*>(this)->find(id);
}

bool HeroFeeding::hasLeft(Kind kind) const {
  return std::ranges::any_of(_expItems, [kind](const ExpItem& item) { return item.kind == kind && item.left > 0; });
}

HeroGrowth::ExpResult HeroFeeding::afterFeeding() const {
  const Hero* hero = _world.get<HeroList>().getHeroById(_heroId);
  if (!hero) return {};
  std::int64_t exp = 0;
  bool special = false;
  const auto count = [&](const ExpItem& item, std::int64_t amount) {
    exp += item.exp * amount;
    special = special || (amount > 0 && item.kind == Kind::kSpecial);
  };
  for (const ExpItem& item : _expItems) count(item, item.given);
  // Batches for other heroes reserve items, but add no experience to this one.
  for (const Batch& batch : _unanswered)
    if (batch.heroId == _heroId)
      for (const Amount& item : batch.items) count(expItem(item.id), item.amount);
  if (exp == 0) return {hero->getLevel(), hero->getExp(), hero->getExpPool()};
  const HeroGrowth growth(_world);
  // One special item is enough for the whole sum to be counted up to the special limit.
  return growth.afterExp(*hero, exp, growth.levelLimit(special));
}

HeroFeeding::Refusal HeroFeeding::refusal(std::string_view id) const {
  const ExpItem& wanted = expItem(id);
  if (wanted.left <= 0) return Refusal::NothingLeft;
  const HeroGrowth growth(_world);
  const HeroGrowth::ExpResult now = afterFeeding();
  const std::int64_t need = growth.needExp(now.level);
  if (need == 0) return Refusal::TopLevel;
  const int limit = growth.levelLimit(wanted.kind == Kind::kSpecial);
  // At the limit level the hero is full one point before the next level: with a need of 100, at
  // 99.
  const bool full = now.level > limit || (now.level == limit && now.exp >= need - 1);
  return full ? Refusal::Limit : Refusal::None;
}

HeroFeeding::Refusal HeroFeeding::feed(std::string_view id) {
  const Refusal refused = refusal(id);
  if (refused != Refusal::None) return refused;
  ExpItem& item = find(id);
  ++item.given;
  --item.left;
  return refused;
}

HeroFeeding::Batch HeroFeeding::takeBatch(Kind kind) {
  // An empty batch uses up a number too, but isn't kept as unanswered.
  Batch batch{++_lastBatch, _heroId, kind, {}};
  for (ExpItem& item : _expItems) {
    if (item.kind != kind || item.given == 0) continue;
    batch.items.push_back({item.id, item.given});
    // `left` needs no change, because the same amount now counts as unanswered.
    item.given = 0;
  }
  std::ranges::sort(batch.items, [](const Amount& a, const Amount& b) { return a.id < b.id; });
  if (!batch.items.empty()) _unanswered.push_back(batch);
  return batch;
}

void HeroFeeding::answered(const Batch& batch) {
  // The bag should have the server's new counts before this, or spent items would count as free
  // again.
  std::erase_if(_unanswered, [&](const Batch& one) { return one.number == batch.number; });
  refresh();
}

}  // namespace qel
