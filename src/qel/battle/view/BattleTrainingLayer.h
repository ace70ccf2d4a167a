#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/Node.h"
#include "qel/battle/view/LessonModel.h"

namespace qel {

class Bar;

/// A lesson on the stage: a strip with the exercises and how they went, and frames around what to touch.
class BattleTrainingLayer : public Node {
 public:
  struct Context {
    std::function<std::string(std::string_view key)> text;
    std::function<Node*(const LessonCue& cue)> find;
  };
  explicit BattleTrainingLayer(Context context) : _context(std::move(context)) { setTouchable(false); }

  /// Frames the `reminders` while no exercise has anything to touch.
  void refresh(const LessonModel& lesson, const BattleModel& battle, std::string_view player,
               const std::vector<Node*>& reminders = {});

 private:
  void build(const LessonModel& lesson);
  Node& addNote(Node& strip, const LessonModel::Step& step);
  /// What can be touched now for the exercises that are expected, each thing once.
  std::vector<Node*> expected(const LessonModel& lesson, const BattleModel& battle, std::string_view player) const;
  void pointAt(const std::vector<Node*>& targets);

  Context _context;
  int _version = 0;
  Node* _strip = nullptr;
  // A time bar for each step; null for a step without a limit.
  std::vector<Bar*> _times;
  std::vector<Node*> _signs;
};

}  // namespace qel
