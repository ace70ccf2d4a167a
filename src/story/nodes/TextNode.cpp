/*
 * Shows a caption by passing the work to a Narration child, which gets a callback for the letter
 * sound. Scripts reach it through the action table: typeOut looks its words up by key, while
 * setText takes them as they stand. Taps arrive through completeText.
 */
#include "story/nodes/TextNode.h"

#include "story/StoryContext.h"
#include "story/StoryTexts.h"
#include "story/nodes/Narration.h"
#include "story/nodes/TalkBox.h"

namespace qel {

TextNode::TextNode(RootNode& scene, std::string id, const Config&)
    : StageNode(scene, std::move(id)), _narration(make<Narration>([this] { letterSound(client(), false); })) {
  setTouchable(false);
}

void TextNode::setVolatileProps(const StageNodeProps& props) {
  StageNode::setVolatileProps(props);
  if (props.size.size() == 2) _narration.setWrapWidth(props.size[0]);
  // The first number of the given size serves as wrap width, so the size is cleared again after
  // the base class has read the props.
  setSize({});
}

ActionDefinition::Stop TextNode::typeOut(const TypeOut& args, ActionDefinition::Done done) {
  setOpacity(255);
  _narration.typeOut(storyText(context(), args.content), args.interval, std::move(done));
  return [this] { _narration.stop(); };
}

bool TextNode::completeText() { return _narration.completeText(); }

void TextNode::setText(const SetText& args) { _narration.setText(args.content); }

const ActionTable& TextNode::table() {
  static const ActionTable kActions{{"typeOut", actions::make(&TextNode::typeOut)},
                                    {"setText", actions::make(&TextNode::setText)}};
  return kActions;
}

}  // namespace qel
