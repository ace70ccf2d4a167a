#pragma once

#include <deque>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "common/Fields.h"

namespace qel {

/// Ids of two timelines: the battle as a whole, and what guided battles tell the player.
inline constexpr const char* kBRMainLine = "$MAIN";
inline constexpr const char* kBRGuideLine = "$GUIDE";

/// One event of a battle's record. It holds the struct that was recorded. An event that was read from saved data holds
/// a Value until as() asks for the struct.
class RecordedEvent {
 public:
  template <class E>
  RecordedEvent(int frame, E&& event)
      : _frame(frame),
        _type(&type<std::remove_cvref_t<E>>()),
        _data(std::make_shared<const std::remove_cvref_t<E>>(std::forward<E>(event))) {}
  /// Restores an event from the name and data that were saved.
  RecordedEvent(int frame, std::string name, Value data);

  int frame() const { return _frame; }
  std::string_view name() const { return _type ? _type->name : std::string_view(raw().name); }

  /// The data if this is an event of type E, else null.
  template <class E>
  const E* as() const {
    if (_type == &type<E>()) return static_cast<const E*>(_data.get());
    if (_type || raw().name != E::kName) return nullptr;
    _data = std::make_shared<const E>(readFields<E>(raw().data));
    _type = &type<E>();
    return static_cast<const E*>(_data.get());
  }
  Value data() const { return _type ? _type->write(_data.get()) : raw().data; }

 private:
  struct Type {
    std::string_view name;
    Value (*write)(const void* data);
  };
  struct Raw {
    std::string name;
    Value data;
  };
  template <class E>
  static const Type& type() {
    static constexpr Type type{E::kName, [](const void* data) { return writeFields(*static_cast<const E*>(data)); }};
    return type;
  }
  const Raw& raw() const { return *static_cast<const Raw*>(_data.get()); }

  int _frame;
  // Null while the data is a Raw.
  mutable const Type* _type = nullptr;
  mutable std::shared_ptr<const void> _data;
};

/// All that happened to one object of a battle: a player, a fighter, or the battle itself.
struct Timeline {
  std::string id;
  std::string type;
  std::vector<RecordedEvent> events;
};

/// Records a battle, frame by frame, for the battle scene, for the server and for replays.
class BattleRecorder {
 public:
  BattleRecorder();

  void gotoFrame(int frame) { _frame = frame; }
  int currentFrame() const { return _frame; }
  int totalFrames() const { return _totalFrames; }

  /// Returns the timeline with that id, and creates it when there is none yet.
  Timeline& newTimeline(std::string_view id, std::string_view type);
  const Timeline* find(std::string_view id) const;
  /// In order of creation, the main line first.
  const std::deque<Timeline>& timelines() const { return _timelines; }

  template <class E>
  void record(Timeline& line, E&& event) {
    line.events.emplace_back(_frame, std::forward<E>(event));
    _totalFrames = std::max(_totalFrames, _frame);
  }
  template <class E>
  void record(std::string_view id, E&& event) {
    record(newTimeline(id, ""), std::forward<E>(event));
  }
  /// Records an event by its name, as scripts do.
  void record(std::string_view id, std::string name, Value data) {
    newTimeline(id, "").events.emplace_back(_frame, std::move(name), std::move(data));
    _totalFrames = std::max(_totalFrames, _frame);
  }

  /// As plain data, to be sent and stored.
  Value dumpRecords() const;
  /// False when `records` is no battle record; then nothing changes.
  bool restoreRecords(const Value& records);

 private:
  int _frame = 0;
  int _totalFrames = 0;
  // A deque, because fighters and players keep pointers to their timelines.
  std::deque<Timeline> _timelines;
};

}  // namespace qel
