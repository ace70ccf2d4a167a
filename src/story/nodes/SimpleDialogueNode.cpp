/*
 * Shows one line of talk in a panel and holds the script until the player has tapped it away.
 * speak() fills the panel, gives the text to _words and keeps the done callback; onTouch() passes
 * taps on to _words together with the step that ends the line.
 */
#include "story/nodes/SimpleDialogueNode.h"

#include "engine/Layout.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/RichText.h"
#include "qel/base/Client.h"
#include "qel/base/ScreenLayers.h"
#include "story/StoryContext.h"
#include "story/StoryTexts.h"

namespace qel {

SimpleDialogueNode::SimpleDialogueNode(RootNode& scene, std::string id, const Config&)
    : FrontNode(scene, std::move(id)) {
  addFilling(*this, loadLayout("asset/ui/SimpleDialogue.csb"));
  setVisible(false);
}

void SimpleDialogueNode::speak(const Speak& args, ActionDefinition::Done done) {
  setVisible(true);
  showHead(child("main.head"), args.modelId);
  child<Label>("main.name").setText(storyText(context(), args.name));
  auto& text = child<RichText>("main.content_label");
  text.setText(storyMarkup(context(), args.content));
  _words.write(text, child("main.next_img"));
  _done = std::move(done);
}

bool SimpleDialogueNode::onTouch(const Touch& touch) {
  // Also keeps the lambda below from calling an empty _done.
  if (touch.phase != Touch::Phase::Ended || !_done) return true;
  // _done is emptied before it is called, since the call may lead to another speak() that sets it
  // anew.
  if (_words.tap([this] { std::exchange(_done, {})(); })) tapSound(client());
  return true;
}

const ActionTable& SimpleDialogueNode::table() {
  static const ActionTable kActions{{"speak", actions::make(&SimpleDialogueNode::speak)}};
  return kActions;
}

}  // namespace qel
