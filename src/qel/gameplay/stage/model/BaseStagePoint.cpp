/*
 * Joins a point's fixed table row with the progress that the server reports. The constructor looks
 * the row up once and keeps a reference to it; sync then changes only the progress. Whether the
 * point is open is not stored but worked out on each call from the map, the point before and the
 * player's level.
 */
#include "qel/gameplay/stage/model/BaseStagePoint.h"

#include <stdexcept>

#include "common/Number.h"
#include "common/Steps.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/reward/model/RewardRow.h"
#include "qel/gameplay/stage/model/BaseStageMap.h"
#include "qel/gameplay/stage/model/StagePointRow.h"

namespace qel {
namespace {

// Throws instead of returning a null row, because the point keeps this reference for life and
// reads its fields without checking again.
const Value& rowOf(World& world, std::string_view table, const std::string& id) {
  if (id.empty()) throw std::logic_error("error:pointId=nil");
  const Value& row = world.config().getRecordById(table, id);
  if (row.isNull()) throw std::logic_error("error:config=nil, pointId=" + id + " in " + std::string(table));
  return row;
}

}  // namespace

const RowKind StagePointRow::kTable = readRows<StagePointRow>("StagePoint");

// The row is looked up with _id, since id has been moved from by then. This relies on _id being
// declared before _config.
BaseStagePoint::BaseStagePoint(World& world, std::string_view table, std::string id, int index,
                               const BaseStageMap& owner)
    : _world(world), _id(std::move(id)), _index(index), _owner(owner), _config(rowOf(world, table, _id)) {
  if (_config.has("Element")) _box = createPointBox(_config["Element"], *this);
}

Unlock BaseStagePoint::isUnlock() const {
  if (!_owner.isUnlock()) return {false, {}};
  // Point 1 asks for index 0, gets null and so has no earlier point to wait for.
  const BaseStagePoint* before = _owner.getPointByIndex(_index - 1);
  if (before && !before->isPass()) return {false, _world.strings().get("Stage_Elite_Text1")};
  if (_world.get<Player>().getLevel() < getOpenLevel())
    return {false, _world.strings().get("STAGE_NO_OPEN_NOTICE01", Value::map({{"level", getOpenLevel()}}))};
  return {};
}

void BaseStagePoint::sync(const Value& data) {
  // The mere presence of isPass counts, whatever its value. Nothing here sets _pass back to false.
  if (data.has("isPass") || data["stars"].number() > 0) _pass = true;
  if (data.has("stars")) _starCount = stepsOf(data["stars"]);
  // The keys are the star numbers and the values are ignored. Stars are only added, so data that
  // names fewer of them takes none away.
  for (const auto& [star, kept] : data["gameStars"].members())
    _gameStars.insert(static_cast<int>(parseNumber(star).value_or(0)));
  if (_box && data.has("boxReward")) _box->sync(data["boxReward"]);
  for (const auto& [key, entry] : data["runBoxes"].members()) {
    const std::size_t slot = static_cast<std::size_t>(parseNumber(key).value_or(0));
    if (slot >= _runBoxList.size() || !_runBoxList[slot]) {
      // A wandering box looks like the box of the point where it started.
      const Value& element = _world.config().row<StagePointRow>(entry["initialPoint"].view()).element;
      // The limit of 32 keeps a stray key from growing the list without bound. Key 5 on an empty
      // list resizes it to 6 and leaves slots 0 to 4 null, which is why readers must check
      // entries.
      if (!element.isMap() || slot > 32) continue;
      if (slot >= _runBoxList.size()) _runBoxList.resize(slot + 1);
      _runBoxList[slot] = std::make_unique<RunPointBox>(element, *this);
    }
    _runBoxList[slot]->sync(entry);
  }
}

const Value& BaseStagePoint::getShowRewards() const { return rewardContent(_config["ShowItem"].view()); }

const Value& BaseStagePoint::rewardContent(std::string_view rewardId) const {
  return _world.config().row<RewardRow>(rewardId).content.written();
}

std::string BaseStagePoint::text(std::string_view field) const {
  const std::string_view key = _config[field].view();
  return key.empty() ? std::string() : _world.strings().get(key);
}

}  // namespace qel
