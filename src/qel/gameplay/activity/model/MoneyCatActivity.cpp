/*
 * Joins the rows of the table with what the server keeps to tell which heaps the player can stake
 * and what they may bring. getHeaps builds the list anew for the current VIP level, whyClosed
 * judges one heap of it, and isFinished asks that for all of them.
 */
#include "qel/gameplay/activity/model/MoneyCatActivity.h"

#include <algorithm>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "qel/gameplay/develop/model/Player.h"

namespace qel {

const RowKind WealthyCatRow::kTable = readRows<WealthyCatRow>("WealthyCat");

void MoneyCatActivity::synchronize(const Value& data) {
  BaseActivity::synchronize(data);
  for (const auto& [id, got] : data["paid"].members()) _paid[std::string(id)] = got.integer();
  if (data.contains("trust")) _stakeable = data["trust"].integer();
}

void MoneyCatActivity::syncDeleteData(const Value& deleted) {
  BaseActivity::syncDeleteData(deleted);
  // Without its entry the heap has got 0 again, so it no longer counts as done.
  for (const auto& [id, mark] : deleted["paid"].members()) _paid.erase(std::string(id));
}

// With least 120 and most 150, a random number of 0.5 gives 120 + 15 = 135.
std::int64_t MoneyCatActivity::Heap::outcome(double random) const {
  return least + static_cast<std::int64_t>(floorFixed(static_cast<double>(most - least) * random));
}

std::vector<MoneyCatActivity::Heap> MoneyCatActivity::getHeaps() const {
  const int vipLevel = _world.get<Player>().getVipLevel();
  std::vector<Heap> heaps;
  for (const std::string& id : _world.config().getKeysOfTable("WealthyCat")) {
    const auto& row = _world.config().row<WealthyCatRow>(id);
    Heap heap{.id = id, .cost = row.costDiamond, .hoard = row.showDiamond, .vipLevel = row.unlockVipLevel};
    for (const WealthyCatRow::Band& band : row.timesConfig) {
      // Both ends of a band belong to it. If bands overlap, the last match wins; if none matches,
      // least and most stay 0. A cost of 100 with a range of 1.2 to 1.5 gives 120 and 150.
      if (vipLevel < band.vipLevel.at(0) || vipLevel > band.vipLevel.at(1)) continue;
      const auto times = [&](double factor) {
        return static_cast<std::int64_t>(floorFixed(static_cast<double>(heap.cost) * factor));
      };
      heap.least = times(band.range.at(0));
      heap.most = times(band.range.at(1));
    }
    if (const auto paid = _paid.find(id); paid != _paid.end()) heap.got = paid->second;
    heaps.push_back(std::move(heap));
  }
  std::ranges::sort(heaps, {}, &Heap::cost);
  return heaps;
}

// The first reason that holds is the answer, so a staked heap is Done even if the VIP level or the
// diamonds would fall short too.
MoneyCatActivity::Closed MoneyCatActivity::whyClosed(const Heap& heap) const {
  if (heap.got > 0) return Closed::Done;
  if (_world.get<Player>().getVipLevel() < heap.vipLevel) return Closed::LowVipLevel;
  return heap.cost > _stakeable ? Closed::TooFewBought : Closed::No;
}

bool MoneyCatActivity::isFinished() const {
  // Heaps that are closed for now count as well, so the activity can become unfinished again when
  // the VIP level or the stakeable diamonds rise.
  return std::ranges::none_of(getHeaps(), [this](const Heap& heap) { return whyClosed(heap) == Closed::No; });
}

}  // namespace qel
