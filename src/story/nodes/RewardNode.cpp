/*
 * Fills a row with reward icons for a story step and keeps the step open until a touch ends on the
 * node.
 */
#include "story/nodes/RewardNode.h"

#include "engine/Layout.h"
#include "qel/base/Client.h"
#include "qel/base/ScreenLayers.h"
#include "qel/gameplay/common/IconFactory.h"

namespace qel {

RewardNode::RewardNode(RootNode& scene, std::string id, const Config&) : FrontNode(scene, std::move(id)) {
  addFilling(*this, loadLayout("asset/ui/RewardsShow.csb"));
  setVisible(false);
}

void RewardNode::show(const Show& args, ActionDefinition::Done done) {
  setVisible(true);
  _done = std::move(done);
  Node& row = child("main.rewards");
  row.removeChildren();
  client().get<IconFactory>().fill(row, args.rewards);
  adjustLayoutAround(row);
}

bool RewardNode::onTouch(const Touch& touch) {
  if (touch.phase != Touch::Phase::Ended || !_done) return true;
  // The node is hidden and _done emptied before the callback runs, so a show() started from it
  // stays visible and keeps its own callback.
  setVisible(false);
  std::exchange(_done, {})();
  return true;
}

const ActionTable& RewardNode::table() {
  static const ActionTable kActions{{"show", actions::make(&RewardNode::show)}};
  return kActions;
}

}  // namespace qel
