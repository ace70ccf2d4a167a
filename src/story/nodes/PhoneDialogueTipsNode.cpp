/*
 * Shows an incoming call and ends its story step by a tap or by a timer, whichever comes first.
 * show() keeps the step's callback in _done and starts the timer. Both ways out lead through
 * answer(), which hides the node and calls the step back.
 */
#include "story/nodes/PhoneDialogueTipsNode.h"

#include "engine/Action.h"
#include "engine/Layout.h"
#include "engine/widgets/Label.h"
#include "qel/base/Client.h"
#include "qel/base/ScreenLayers.h"
#include "qel/utils/Audio.h"
#include "story/StoryContext.h"
#include "story/StoryTexts.h"
#include "story/nodes/TalkBox.h"

namespace qel {

PhoneDialogueTipsNode::PhoneDialogueTipsNode(RootNode& scene, std::string id, const Config&)
    : FrontNode(scene, std::move(id)) {
  addFilling(*this, loadLayout("asset/ui/PhoneTips.csb"));
  setVisible(false);
}

void PhoneDialogueTipsNode::show(const Show& args, ActionDefinition::Done done) {
  // Seconds after which the call is answered by itself.
  constexpr float kRings = 2;
  setVisible(true);
  _done = std::move(done);
  showHead(child("main.caller.head"), args.modelId);
  child<Label>("main.caller.name").setText(storyText(context(), args.text));
  // At the first call the node has no size yet.
  adjustLayoutAround(*this);
  Node& main = child("main");
  const Vec2 home = main.position();
  main.setPosition(home + Vec2{0, 480});
  client().get<Audio>().play("Se_cup_ring");
  main.run(qel::moveTo(0.35f, home).eased(Ease::outBack));
  main.run(sequence({delay(0.4f), repeat(sequence({rock(6, 9), delay(0.15f)}), 3)}));
  // The timer runs on this node and not on main, so the stopActions() in answer() cancels it.
  // After a tap at one second it cannot end a later call.
  run(sequence({delay(kRings), call([this] { answer(); })}));
}

void PhoneDialogueTipsNode::answer() {
  stopActions();
  setVisible(false);
  // _done is emptied before the call, so a show() started from it can store a new one.
  if (const auto over = std::exchange(_done, {})) over();
}

bool PhoneDialogueTipsNode::onTouch(const Touch& touch) {
  if (touch.phase == Touch::Phase::Ended && _done) {
    tapSound(client());
    answer();
  }
  return true;
}

const ActionTable& PhoneDialogueTipsNode::table() {
  static const ActionTable kActions{{"show", actions::make(&PhoneDialogueTipsNode::show)}};
  return kActions;
}

}  // namespace qel
