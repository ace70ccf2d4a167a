/*
 * Turns the config of a story into strips for one LoopGroupWidget, which then does all the moving.
 * Each strip's own values win over those of the node. The actions only pass on to the group, and
 * "resume" and "pause" are the same as "play" and "stop".
 */
#include "story/nodes/LoopNode.h"

#include <algorithm>

#include "qel/base/widgets/LoopWidget.h"

namespace qel {

LoopNode::LoopNode(RootNode& scene, std::string id, const Config& config) : StageNode(scene, std::move(id)) {
  const auto sizeOf = [](const std::vector<float>& size) { return size.size() == 2 ? Size{size[0], size[1]} : Size{}; };
  std::vector<LoopWidget::Config> strips;
  for (const Strip& strip : config.loopNodes) {
    // A strip's own speed wins, and its ratio is then ignored. Otherwise a node speed of 100 with
    // a ratio of 0.5 gives 50. The direction is clamped to 1 to 4 before the cast, so a config
    // with 7 gives 4.
    LoopWidget::Config own{.size = sizeOf(strip.size.size() == 2 ? strip.size : config.size),
                           .interval = strip.interval.value_or(config.interval),
                           .loopDir = static_cast<LoopDir>(std::clamp(strip.loopDir.value_or(config.loopDir), 1, 4)),
                           .res = strip.res,
                           .speed = strip.speed.value_or(config.speed * strip.speedRatio.value_or(1))};
    if (strip.startPos.size() == 2) own.startPos = {strip.startPos[0], strip.startPos[1]};
    strips.push_back(std::move(own));
  }
  _group = &make<LoopGroupWidget>(sizeOf(config.size), strips);
  setTouchable(false);
}

const ActionTable& LoopNode::table() {
  static const ActionTable kActions{{"play", actions::make(&LoopNode::play)},
                                    {"resume", actions::make(&LoopNode::play)},
                                    {"stop", actions::make(&LoopNode::stop)},
                                    {"pause", actions::make(&LoopNode::stop)},
                                    {"reverse", actions::make(&LoopNode::reverse)}};
  return kActions;
}

}  // namespace qel
