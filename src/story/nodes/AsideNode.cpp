/*
 * Types out a list of texts in turn and reports done after the last. next() is also the callback
 * of each text, and so leads itself through the list.
 */
#include "story/nodes/AsideNode.h"

#include "story/StoryContext.h"
#include "story/StoryTexts.h"
#include "story/nodes/Narration.h"
#include "story/nodes/TalkBox.h"

namespace qel {

AsideNode::AsideNode(RootNode& scene, std::string id, const Config&)
    : StageNode(scene, std::move(id)), _narration(make<Narration>([this] { letterSound(client(), false); })) {
  setVisible(false);
}

void AsideNode::play(const Play& args, ActionDefinition::Done done) {
  _texts = args.texts;
  _next = 0;
  _done = std::move(done);
  setVisible(true);
  // With an empty list this hides the node again and reports done at once.
  next();
}

void AsideNode::next() {
  // Seconds from letter to letter.
  constexpr float kInterval = 0.04f;
  if (_next < _texts.size())
    return _narration.typeOut(storyText(context(), _texts[_next++]), kInterval, [this] { next(); });
  setVisible(false);
  // Emptied before the call, so that a play() started by it can store its own callback.
  if (const auto done = std::exchange(_done, {})) done();
}

bool AsideNode::completeText() { return _narration.completeText(); }

const ActionTable& AsideNode::table() {
  static const ActionTable kActions{{"play", actions::make(&AsideNode::play)}};
  return kActions;
}

}  // namespace qel
