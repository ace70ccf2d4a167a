#include "story/nodes/PhoneDialogueNode.h"

#include <string_view>

#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/Layout.h"
#include "engine/Place.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/RichText.h"
#include "qel/base/Client.h"
#include "qel/base/ScreenLayers.h"
#include "story/RootNode.h"
#include "story/StoryContext.h"
#include "story/StoryRecipes.h"
#include "story/StoryTexts.h"
#include "story/nodes/TalkBox.h"

namespace qel {

PhoneDialogueNode::PhoneDialogueNode(RootNode& scene, std::string id, const Config&) : FrontNode(scene, std::move(id)) {
  addFilling(*this, loadLayout("asset/ui/PhoneDialogue.csb"));
  setVisible(false);
}

/// Each end of the string has its own place.
void PhoneDialogueNode::dress(const Speak& args) {
  constexpr float kScale = 2.4f;
  struct End {
    const char* side;
    std::string model, place, name;
  };
  End left{"left", args.modelId, args.from, args.name}, right{"right", args.modelId, getScene().getPlace(), args.name};
  for (const Line& line : args.content) {
    End& end = line.location == "Right" ? right : left;
    end.model = line.modelId;
    end.name = !line.name.empty() ? line.name : line.modelId == args.modelId ? args.name : "";
  }
  if (right.place.empty()) right.place = "court";
  for (const End& end : {left, right}) {
    Node& half = child(end.side);
    child<Label>(end.side + std::string("_name"))
        .setText(storyText(context(), end.name.empty() ? heroOfModel(end.model) + "_Name" : end.name));
    half.child("scenery").removeChildren();
    addFilling(half.child("scenery"), std::make_unique<Place>(end.place, Place::View::Dialogue));
    half.child("puppet").removeChildren();
    Figure& figure = half.child("puppet").make<Figure>(heroOfModel(end.model), kScale);
    if (end.side == std::string_view("right")) figure.setScale({-1, 1});
  }
}

void PhoneDialogueNode::speak(const Speak& args, ActionDefinition::Done done) {
  setVisible(true);
  dress(args);
  child("messages").removeChildren();
  child("message").setVisible(false);
  _lines = args.content;
  _next = 0;
  _done = std::move(done);
  setOpacity(0);
  run(fadeTo(0.2f, 255));
  next();
}

void PhoneDialogueNode::next() {
  if (_next == _lines.size()) {
    if (const auto over = std::exchange(_done, {})) over();
    return;
  }
  constexpr std::size_t kKept = 3;
  Node& messages = child("messages");
  Node& message = child("message");
  if (_next > 0) {
    const Line& before = _lines[_next - 1];
    Node& slip = messages.add(child(before.location == "Right" ? "slip_right" : "slip_left").clone());
    slip.setVisible(true);
    slip.child<Label>("text").setText(storyText(context(), before.text));
    if (messages.children().size() > kKept) messages.children().front()->remove();
  }
  const Line& line = _lines[_next++];
  message.setVisible(true);
  message.child<RichText>("content_label").setText(storyMarkup(context(), line.text));
  adjustLayout(*this);
  message.stopActions();
  message.returnToLayout();
  adjustLayout(*this);
  const Vec2 home = message.position();
  const bool right = line.location == "Right";
  message.setPosition(home + Vec2{right ? 260.0f : -260.0f, 20});
  message.setScale(0.4f);
  message.run(qel::moveTo(0.25f, home).eased(Ease::outQuad));
  message.run(scaleTo(0.25f, 1).eased(Ease::outBack));
  _words.write(message.child("content_label"), message.child("next_img"));
  for (const char* side : {"left", "right"})
    child(side).run(tintTo(0.15f, (side[0] == 'r') == right ? Color{} : Color::hex(0x8E8CA8)));
}

bool PhoneDialogueNode::onTouch(const Touch& touch) {
  if (touch.phase != Touch::Phase::Ended || !_done) return true;
  if (_words.tap([this] { next(); })) tapSound(client());
  return true;
}

const ActionTable& PhoneDialogueNode::table() {
  static const ActionTable kActions{{"speak", actions::make(&PhoneDialogueNode::speak)}};
  return kActions;
}

}  // namespace qel
