#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/Node.h"
#include "qel/battle/view/LessonModel.h"

namespace qel {

class Bar;

/// A lesson on the stage: the exercises as a strip with what they come to, and a sign that points at what to touch.
class BattleTrainingLayer : public Node {
 public:
  struct Eyes {
    std::function<std::string(std::string_view key)> text;
    std::function<Node*(const Cue& cue)> find;
  };
  explicit BattleTrainingLayer(Eyes eyes) : _eyes(std::move(eyes)) { setTouchable(false); }

  void refresh(const LessonModel& lesson, const BattleModel& battle, std::string_view player);

 private:
  void build(const LessonModel& lesson);
  Node& addTile(Node& strip, const LessonModel::Step& step);
  void point(const LessonModel& lesson, const BattleModel& battle, std::string_view player);

  Eyes _eyes;
  int _version = 0;
  Node* _strip = nullptr;
  std::vector<Bar*> _times;  // one a step; null without a limit
  Node* _sign = nullptr;
};

}  // namespace qel
