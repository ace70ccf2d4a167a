/*
 * Keeps what the player holds, as entries with a stored count and a time in milliseconds, and
 * works out from them what is there now. Entries come and go through PlayerSync. For currencies
 * that recover, the stored count doesn't move as time passes: count() adds the steps since the
 * entry's time whenever it is asked, and the other recovery methods start from the same rule and
 * time. changed() goes the other way and folds what has recovered into a new entry, which takes
 * effect only when it is applied through PlayerSync.
 */
#include "qel/gameplay/develop/model/bag/Bag.h"

#include <algorithm>
#include <tuple>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "legs/ResetRow.h"
#include "legs/TimeUtil.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/develop/model/hero/HeroGrowth.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"

namespace qel {
namespace {

// Currencies that recover by themselves, with the row of "Reset" that says how fast.
constexpr std::pair<std::string_view, std::string_view> kRecovering[] = {
    {CurrencyIdKind::kPower, "Power_Recover"},
    {CurrencyIdKind::kSkillPoint, "SkillPoint_Recover"},
    {CurrencyIdKind::kVigour, "Adventure_Vigour"},
    {CurrencyIdKind::kVitality, "Adventure_Vitality"},
};

std::string_view resetRow(std::string_view id) {
  for (const auto& [currency, row] : kRecovering)
    if (currency == id) return row;
  return {};
}

}  // namespace

// Adds up amounts of the same id, in the order in which the ids first appear: 300 and 500 of one
// id become 800. Amounts of zero or less are dropped, so they can't lower another cost.
Amounts merged(const Amounts& amounts) {
  Amounts sum;
  for (const Amount& one : amounts) {
    if (one.amount <= 0) continue;
    const auto same = std::ranges::find_if(sum, [&](const Amount& other) { return other.id == one.id; });
    if (same == sum.end())
      sum.push_back(one);
    else
      same->amount += one.amount;
  }
  return sum;
}

Bag::Bag(World& world) : _world(world) {
  auto& sync = world.get<PlayerSync>();
  _connections.push_back(sync.onChange("bag", [this](const Value& bag) { synchronize(bag); }));
  _connections.push_back(sync.onDelete("bag", [this](const Value& bag) { remove(bag); }));
  _connections.push_back(sync.onChange("timeRecord", [this](const Value& records) {
    for (const auto& [type, record] : records.members())
      if (record.contains("time")) _times[std::string(type)] = record["time"].asInt();
  }));
}

// A change may name only some fields of an entry. Count and time keep their old values when they
// are missing, and the Item is made only once.
void Bag::synchronize(const Value& bag) {
  for (const auto& [id, data] : bag.members()) {
    if (!data.isMap()) continue;
    BagEntry& entry = _entries[std::string(id)];
    if (!entry.item) entry.item = std::make_unique<Item>(_world, std::string(id));
    entry.count = data["count"].integer(entry.count);
    entry.time = data["time"].integer(entry.time);
  }
}

// Only a mark that is no map removes the entry. A map names something inside the entry, which
// stays.
void Bag::remove(const Value& bag) {
  for (const auto& [id, mark] : bag.members())
    if (const auto found = _entries.find(id); found != _entries.end() && !mark.isMap()) _entries.erase(found);
}

// Null for whatever doesn't recover. That answer is kept as well, as a rule with 0 seconds, so the
// configuration is read once for each id.
const Bag::Recovery* Bag::recovery(std::string_view id) const {
  const auto known = _recoveries.find(id);
  if (known != _recoveries.end()) return known->second.seconds > 0 ? &known->second : nullptr;
  Recovery recovery;
  if (const std::string_view row = resetRow(id); !row.empty()) {
    const Value& rule = _world.config().row<ResetRow>(row).resetSystem;
    recovery = {rule["cd"].number(), rule["addValue"].integer(1)};
  }
  const Recovery& kept = _recoveries.emplace(id, recovery).first->second;
  return kept.seconds > 0 ? &kept : nullptr;
}

double Bag::secondsToUse(std::string_view id) const {
  const BagEntry* entry = getEntryById(id);
  if (!entry || entry->time <= 0 || recovery(id)) return 0;
  if (_world.get<TimeUtil>().isAhead(entry->time / 1000)) return 0;
  const double since = static_cast<double>(_world.serverMillis() - entry->time) / 1000;
  // With a cooldown of 30 seconds and the entry's time 12 seconds ago, 18 are left.
  return std::max(entry->item->getCoolDown() - since, 0.0);
}

std::int64_t Bag::recoveryLimit(std::string_view id) const {
  return recoveryLimit(id, _world.get<Player>().getLevel());
}

// Meant for currencies that recover, since others have no row in kRecovering. The methods here
// that use the limit check recovery() first.
std::int64_t Bag::recoveryLimit(std::string_view id, int playerLevel) const {
  ConfigReader& config = _world.config();
  if (id == CurrencyIdKind::kPower) return config.row<"Level">(std::to_string(playerLevel))["PowerLimit"].integer();
  std::int64_t limit = config.row<ResetRow>(resetRow(id)).resetSystem["storage"].integer();
  if (id == CurrencyIdKind::kVitality)
    for (const Value& step : config.constant("Adventure_VitalityMaxLimit").items())
      if (playerLevel >= step["level"].integer()) limit = step["limit"].integer();
  return limit;
}

std::int64_t Bag::holdingLimit(std::string_view id) const {
  if (id == CurrencyIdKind::kPower) return _world.config().constant("Power_MaxHold").integer();
  const std::int64_t pile = _world.config().row<"Item">(id)["MaxPile"].integer();
  // Without a pile size the limit is 2^52, which a double still holds exactly.
  return pile > 0 ? pile : std::int64_t{1} << 52;
}

std::int64_t Bag::recovered(const BagEntry& entry, const Recovery& recovery, std::int64_t limit) const {
  // A count above the limit, from a gift for example, stays as it is. This also keeps the upper
  // bound of the clamp below from becoming negative.
  if (entry.time <= 0 || entry.count >= limit) return 0;
  const double steps = floorFixed(static_cast<double>(_world.serverMillis() - entry.time) / (recovery.seconds * 1000));
  // With 90 of 100 and 1 every 360 seconds, 2400 seconds bring 6 full steps and so 6 more; 7200
  // seconds would bring 20 but are cut to 10. A time that lies ahead gives negative steps, which
  // become 0.
  return std::clamp<std::int64_t>(static_cast<std::int64_t>(steps) * recovery.step, 0, limit - entry.count);
}

std::int64_t Bag::count(std::string_view id) const {
  const auto found = _entries.find(id);
  if (found == _entries.end()) return 0;
  const Recovery* rule = recovery(id);
  return found->second.count + (rule ? recovered(found->second, *rule, recoveryLimit(id)) : 0);
}

// What can be given away without slowing down a hero. Pieces of a hero that the player doesn't
// have give 0, as do those still needed for a star; otherwise 50 pieces with 30 needed leave 20.
std::int64_t Bag::spare(std::string_view id) const {
  const BagEntry* entry = getEntryById(id);
  if (!entry || entry->item->getType() != ItemType::kHeroPiece) return count(id);
  const Hero* hero = _world.get<HeroList>().getHeroById(entry->item->getTargetId()["hero"].view());
  if (!hero) return 0;
  const HeroGrowth::PiecesNeeded needed = HeroGrowth(_world).piecesNeeded(*hero);
  return needed.forStar ? 0 : std::max<std::int64_t>(entry->count - needed.amount, 0);
}

std::int64_t Bag::recoveredInAll() const {
  std::int64_t sum = 0;
  for (const auto& [id, row] : kRecovering)
    if (const BagEntry* entry = getEntryById(id)) sum += count(id) - entry->count;
  return sum;
}

double Bag::secondsToRecover(std::string_view id) const {
  const Recovery* rule = recovery(id);
  const BagEntry* entry = getEntryById(id);
  if (!rule || !entry || count(id) >= recoveryLimit(id)) return 0;
  const double since = std::max(static_cast<double>(_world.serverMillis() - entry->time) / 1000, 0.0);
  // Takes the full steps off the time passed: at 360 seconds a step, 800 seconds are two steps and
  // 80 seconds, so 280 remain.
  return rule->seconds - (since - floorFixed(since / rule->seconds) * rule->seconds);
}

double Bag::secondsUntil(std::string_view id, std::int64_t amount) const {
  const Recovery* rule = recovery(id);
  const std::int64_t missing = amount - count(id);
  // 0 means either that the amount is there already or that waiting never brings it, because it
  // lies above the limit.
  if (!rule || missing <= 0 || amount > recoveryLimit(id)) return 0;
  // The first step is counted by secondsToRecover(), the others here. If 5 are missing at 2 a
  // step, (5 - 1) / 2 = 2 more steps follow the first, and the three bring 6.
  const std::int64_t laterSteps = (missing - 1) / rule->step;
  return secondsToRecover(id) + static_cast<double>(laterSteps) * rule->seconds;
}

// What the limit has cut off since the entry's time: 8 steps of 1 on top of 95 of 100 fill the 5
// that fit and lose 3.
std::int64_t Bag::lostRecovery(std::string_view id) const {
  const Recovery* rule = recovery(id);
  const BagEntry* entry = getEntryById(id);
  if (!rule || !entry || entry->time <= 0) return 0;
  const double steps = floorFixed(static_cast<double>(_world.serverMillis() - entry->time) / (rule->seconds * 1000));
  const std::int64_t room = std::max<std::int64_t>(recoveryLimit(id) - entry->count, 0);
  return std::max<std::int64_t>(static_cast<std::int64_t>(steps) * rule->step - room, 0);
}

// The entry as "bag" would hold it after the count changes by `by`, without touching this bag. The
// new count includes what has recovered so far and doesn't go below 0.
Value Bag::changed(std::string_view id, std::int64_t by) const {
  const std::int64_t now = _world.serverMillis();
  const std::int64_t held = count(id);
  Value entry = Value::map({{"count", std::max<std::int64_t>(held + by, 0)}});
  const Recovery* rule = recovery(id);
  const BagEntry* known = getEntryById(id);
  if (!rule) {
    // An item that is still cooling down keeps its time. `known` can't be null here, because
    // secondsToUse() is 0 without an entry.
    if (secondsToUse(id) > 0) entry.set("time", known->time);
    return entry;
  }
  // A full currency starts to recover when some is spent. Otherwise the time already waited for the next step still
  // counts.
  const bool waiting = known && known->time > 0 && held < recoveryLimit(id);
  // The recovered steps are in the new count already, so the time must move past them or they
  // would count twice. In the example of 800 seconds at 360 a step, 80 have been waited, and the
  // new time is 80 seconds ago.
  const double waited = waiting ? rule->seconds - secondsToRecover(id) : 0;
  entry.set("time", now - static_cast<std::int64_t>(waited * 1000));
  return entry;
}

const BagEntry* Bag::getEntryById(std::string_view id) const {
  const auto found = _entries.find(id);
  return found == _entries.end() ? nullptr : &found->second;
}

std::vector<std::string> Bag::getRedPocketEntryIds() const {
  std::vector<std::string> ids = getAllEntryIds();
  std::erase_if(ids,
                [this](const std::string& id) { return getEntryById(id)->item->getType() != ItemType::kRedPocket; });
  return ids;
}

std::vector<std::string> Bag::getAllEntryIds() const {
  // Red points call this often, so each row is read once instead of in every comparison.
  std::vector<std::tuple<int, int, std::string_view>> places;
  for (const auto& [id, entry] : _entries)
    if (entry.count > 0 && entry.item->isVisible())
      places.emplace_back(entry.item->getTabType(), entry.item->getSort(), id);
  // Sorted by tab, then by sort number, then by id, so that ties always come out in the same
  // order.
  std::ranges::sort(places);
  std::vector<std::string> ids;
  for (const auto& [tab, sort, id] : places) ids.emplace_back(id);
  return ids;
}

// Names only the first cost that falls short, and by how much; empty when all can be paid. Costs
// of one id are merged first: 300 and 500 with 600 held lack 200, though each alone could be paid.
std::optional<Amount> Bag::shortage(const Amounts& costs) const {
  for (const Amount& cost : merged(costs))
    if (const std::int64_t held = count(cost.id); held < cost.amount) return Amount{cost.id, cost.amount - held};
  return {};
}

int Bag::getTimes(std::string_view timeRecordType) const {
  const auto found = _times.find(timeRecordType);
  return found == _times.end() ? 0 : found->second;
}

}  // namespace qel
