#pragma once

#include <optional>
#include <string>
#include <vector>

#include "qel/base/widgets/LoopGroupWidget.h"
#include "story/StageNode.h"

namespace qel {

/// Strips of pictures that pass by again and again, see LoopWidget.
class LoopNode : public StageNode {
 public:
  struct Strip {
    std::string res;
    std::vector<float> startPos, size;
    // What is missing here is taken from Config. `loopDir` is a LoopDir.
    std::optional<float> speedRatio, interval, speed;
    std::optional<int> loopDir;
    FIELDS(res, startPos, size, speedRatio, interval, speed, loopDir)
  };
  struct Config : StageNodeProps {
    int loopDir = 1;
    float interval = 0, speed = 0;
    std::vector<Strip> loopNodes;
    template <class F>
    void fields(F& f) {
      StageNodeProps::fields(f);
      f("loopDir", loopDir), f("interval", interval), f("speed", speed), f("loopNodes", loopNodes);
    }
  };
  LoopNode(RootNode& scene, std::string id, const Config& config);
  void play() { _group->play(); }
  void stop() { _group->stop(); }
  void reverse() { _group->reverse(); }

  static const ActionTable& table();
  const ActionTable& actions() const override { return table(); }

 private:
  LoopGroupWidget* _group;
};

}  // namespace qel
