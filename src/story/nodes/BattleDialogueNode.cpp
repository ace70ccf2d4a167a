/*
 * Runs a dialogue in which the speaking side is bright and the other one darkened. speak() stores
 * its callback in _done, and goOn() calls it after a tap or a timeout. _left and _right remember
 * the models, so that a head is set only when its model changes.
 */
#include "story/nodes/BattleDialogueNode.h"

#include "engine/Action.h"
#include "engine/Layout.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/RichText.h"
#include "qel/base/Client.h"
#include "qel/base/ScreenLayers.h"
#include "story/StoryContext.h"
#include "story/StoryTexts.h"

namespace qel {

BattleDialogueNode::BattleDialogueNode(RootNode& scene, std::string id, const Config&)
    : FrontNode(scene, std::move(id)) {
  addFilling(*this, loadLayout("asset/ui/BattleDialogue.csb"));
  setVisible(false);
  for (const char* side : {"left", "right"}) child(side).setVisible(false);
}

void BattleDialogueNode::speak(const Speak& args, ActionDefinition::Done done) {
  // Pixels by which a new speaker comes in from the side.
  constexpr float kSlide = 420;
  setVisible(true);
  std::string& shown = args.isLeft ? _left : _right;
  _speaking = &child(args.isLeft ? "left" : "right");
  Node& other = child(args.isLeft ? "right" : "left");
  other.run(tintTo(0.15f, Color::hex(0x9A98B4)));
  other.child("next_img").setVisible(false);
  _speaking->run(tintTo(0.15f, Color{}));
  _speaking->child<Label>("name").setText(storyText(context(), args.name));
  if (std::exchange(shown, args.modelId) != args.modelId) {
    showHead(_speaking->child("head"), args.modelId);
    // Only a hidden side slides in. On a visible side a new model just changes the head.
    if (!_speaking->visible()) {
      _speaking->setVisible(true);
      // Before the first line the node has no size yet.
      adjustLayoutAround(*this);
      const Vec2 home = _speaking->position();
      _speaking->setPosition(home + Vec2{args.isLeft ? -kSlide : kSlide, 0});
      _speaking->run(qel::moveTo(0.25f, home).eased(Ease::outBack));
    }
  }
  auto& text = _speaking->child<RichText>("content_label");
  text.setText(storyMarkup(context(), args.content));
  // The timeout begins in this callback, not with the line, so the time for typing doesn't count.
  _words.write(text, _speaking->child("next_img"), [this] {
    const double seconds = context().getVar(kLineSeconds).number();
    if (seconds > 0) _timeout = context().after(static_cast<float>(seconds), [this] { goOn(); });
  });
  _done = std::move(done);
}

void BattleDialogueNode::goOn() {
  _timeout.disconnect();
  // Emptied before the call, which may start the next line and set _done again. While it is empty,
  // hits() is false.
  if (_done) std::exchange(_done, {})();
}

void BattleDialogueNode::hideBoth(ActionDefinition::Done done) {
  // Once forgotten, the same models count as new in the next dialogue, and their sides are shown
  // again.
  _left.clear();
  _right.clear();
  run(sequence({fadeTo(0.2f, 0), call([this, done = std::move(done)] {
                  setVisible(false);
                  // The fade ended at 0. Without the reset the next speak() would show an
                  // invisible node.
                  setOpacity(255);
                  for (const char* side : {"left", "right"}) child(side).setVisible(false);
                  done();
                })}));
}

bool BattleDialogueNode::onTouch(const Touch& touch) {
  // Other phases, and touches while no line is pending, are taken without effect.
  if (touch.phase != Touch::Phase::Ended || !_done) return true;
  // A player who taps reads the lines, so from now on they wait for taps.
  context().setVar(kLineSeconds, 0);
  // The variable is read only when a line is complete, so a timeout already running must be
  // stopped here.
  _timeout.disconnect();
  if (_words.tap([this] { goOn(); })) tapSound(client());
  return true;
}

const ActionTable& BattleDialogueNode::table() {
  static const ActionTable kActions{{"speak", actions::make(&BattleDialogueNode::speak)},
                                    {"hide", actions::make(&BattleDialogueNode::hideBoth)}};
  return kActions;
}

}  // namespace qel
