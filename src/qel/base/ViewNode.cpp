/*
 * Builds a view's node with its layout and mediator, and later ends them in order. of() counts on
 * the mediator's view being a direct child of its node.
 */
#include "qel/base/ViewNode.h"

#include "engine/Layout.h"
#include "qel/base/ViewRegistry.h"

namespace qel {

ViewNode& ViewNode::make(Client& client, const ViewInfo& info, Node& parent, int z) {
  auto node = std::make_unique<ViewNode>();
  node->setName(info.name).setAnchor({0, 0}).setSize(parent.size());
  Node& layout =
      node->add(info.layout.empty() ? buildLayout(Value::map({{"panel", ""}}), info.name) : loadLayout(info.layout));
  ViewNode& added = parent.add(std::move(node), z);
  added._mediator = info.make({client, layout, info});
  return added;
}

ViewNode& ViewNode::of(const BaseViewMediator& mediator) { return static_cast<ViewNode&>(*mediator.view().parent()); }

ViewNode::~ViewNode() = default;

void ViewNode::end() {
  if (_mediator->silenced()) return;
  _mediator->endPages();
  // Runs before the callbacks are silenced and the node is removed, so onRemove can still use
  // both.
  _mediator->onRemove();
  _mediator->silenceAll();
  remove();
}

}  // namespace qel
