/*
 * Collects events in one timeline per object and turns the whole record into plain data and back.
 * Recorded events hold their structs, which are written out as Values only when the record is
 * dumped. Restored events keep the name and the Value they were read with. The main line comes
 * first in both directions: the constructor creates it, and restoring refuses a record that begins
 * with another.
 */
#include "qel/battle/core/BattleRecorder.h"

#include <algorithm>

#include "qel/battle/core/BattleRules.h"

namespace qel {

namespace {

// Events that a fighter usually has in one battle.
constexpr std::size_t kUsualEvents = 100;

/// Leaves out empty members. Reading gives them back as they were.
Value withoutEmpty(const Value& value) {
  const auto isEmpty = [](const Value& value) {
    return value.isNull() || (value.isText() && value.view().empty()) ||
           ((value.isList() || value.isMap()) && value.empty());
  };
  if (value.isList()) {
    Value list = Value::list();
    // Items of a list stay even when empty, because dropping one would shift those behind it.
    for (const Value& item : value.items()) list.push(withoutEmpty(item));
    return list;
  }
  if (!value.isMap()) return value;
  Value map = Value::map();
  // Members are reduced before they are tested, so a map that holds nothing but empty text
  // disappears as well. Numbers and false are kept.
  for (const auto& [key, item] : value.members())
    if (Value kept = withoutEmpty(item); !isEmpty(kept)) map.set(key, std::move(kept));
  return map;
}

}  // namespace

RecordedEvent::RecordedEvent(int frame, std::string name, Value data)
    : _frame(frame), _data(std::make_shared<const Raw>(Raw{std::move(name), std::move(data)})) {}

BattleRecorder::BattleRecorder() { newTimeline(kBRMainLine, "BattleMainLine"); }

// For an id that exists already, `type` is ignored. The reference stays valid while further
// timelines are added, since a deque doesn't move its elements when it grows at the end.
Timeline& BattleRecorder::newTimeline(std::string_view id, std::string_view type) {
  for (Timeline& line : _timelines)
    if (line.id == id) return line;
  Timeline& line = _timelines.emplace_back(Timeline{std::string(id), std::string(type), {}});
  line.events.reserve(kUsualEvents);
  return line;
}

const Timeline* BattleRecorder::find(std::string_view id) const {
  for (const Timeline& line : _timelines)
    if (line.id == id) return &line;
  return nullptr;
}

Value BattleRecorder::dumpRecords() const {
  Value lines = Value::list();
  for (const Timeline& line : _timelines) {
    Value events = Value::list();
    for (const RecordedEvent& event : line.events) {
      Value entry = Value::list();
      entry.push(event.frame());
      entry.push(event.name());
      Value data = withoutEmpty(event.data());
      // An event without data takes just two entries, such as [90, "Die"].
      if (!data.empty()) entry.push(std::move(data));
      events.push(std::move(entry));
    }
    Value written = Value::map();
    written.set("id", line.id);
    written.set("type", line.type);
    written.set("events", std::move(events));
    lines.push(std::move(written));
  }
  Value records = Value::map();
  records.set("frames", _totalFrames);
  records.set("timelines", std::move(lines));
  return records;
}

// Builds the new timelines apart and swaps them in after the last check, so a refusal leaves the
// present record whole. Success replaces all timelines, and pointers to earlier ones must not be
// used any more.
bool BattleRecorder::restoreRecords(const Value& records) {
  if (!records["timelines"].isList()) return false;
  // The last frame that a battle can have. A record from outside may claim more.
  constexpr std::int64_t kLast =
      static_cast<std::int64_t>(rules::kLongestBattle / rules::kFrame) + rules::kFramesPerSecond;
  std::deque<Timeline> lines;
  for (const Value& written : records["timelines"].items()) {
    if (!written["id"].isText() || !written["events"].isList()) return false;
    Timeline& line = lines.emplace_back(Timeline{written["id"].text(), written["type"].text(), {}});
    for (const Value& event : written["events"].items()) {
      if (!event.at(0).isNumber() || !event.at(1).isText()) return false;
      // Clamped while still 64 bits wide, so that a huge number can't overflow int; frame -5
      // becomes 0.
      const auto frame = static_cast<int>(std::clamp<std::int64_t>(event.at(0).integer(), 0, kLast));
      line.events.emplace_back(frame, event.at(1).text(), event.at(2));
    }
  }
  if (lines.empty() || lines.front().id != kBRMainLine) return false;
  _timelines = std::move(lines);
  _totalFrames = static_cast<int>(std::clamp<std::int64_t>(records["frames"].integer(), 0, kLast));
  _frame = 0;
  return true;
}

}  // namespace qel
