/*
 * Passes a script's change of texture on to the scene; the node keeps no picture of its own.
 */
#include "story/nodes/BackgroundNode.h"

#include "story/RootNode.h"

namespace qel {

void BackgroundNode::changeTexture(const ImageNode::Change& args) { getScene().setPlace(args.image); }

const ActionTable& BackgroundNode::table() {
  static const ActionTable kActions{{"changeTexture", actions::make(&BackgroundNode::changeTexture)}};
  return kActions;
}

}  // namespace qel
