#include "story/nodes/AsideNode.h"

#include "engine/Action.h"
#include "engine/Skin.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Panel.h"
#include "engine/widgets/RichText.h"
#include "story/StoryContext.h"
#include "story/StoryTexts.h"

namespace qel {

namespace {
constexpr float kWidth = 760;
constexpr float kInterval = 0.04f;
}  // namespace

AsideNode::AsideNode(RootNode& scene, std::string id, const Config&)
    : StageNode(scene, std::move(id)), _card(make<Panel>("night")), _label(make<Label>("", Skin::text("center"))) {
  setVisible(false);
  _label.setWrapWidth(kWidth);
  _label.setAlign(Align::Center);
}

void AsideNode::play(const Play& args, ActionDefinition::Done done) {
  _texts = args.texts;
  _next = 0;
  _done = std::move(done);
  setVisible(true);
  next();
}

void AsideNode::next() {
  _label.stopActions();
  if (_next == _texts.size()) {
    setVisible(false);
    if (const auto done = std::exchange(_done, {})) done();
    return;
  }
  _label.setText(storyText(context(), _texts[_next++]));
  const Size words = _label.textSize();
  _card.setSize({words.width + 100, words.height + 60});
  _label.setVisibleCharacters(0);
  _label.setOpacity(255);
  _typing = true;
  _label.run(sequence({typeWriter(kInterval), call([this] { read(); })}));
}

void AsideNode::read() {
  _typing = false;
  constexpr float kReading = 1.6f, kForEach = 0.05f;
  const float reading = kReading + kForEach * static_cast<float>(_label.characters());
  _label.run(sequence({delay(reading), fadeTo(0.25f, 0), call([this] { next(); })}));
}

bool AsideNode::hurry() {
  if (!_done) return false;
  _label.stopActions();
  if (!_typing) return next(), true;
  _label.setVisibleCharacters(-1);
  read();
  return true;
}

const ActionTable& AsideNode::table() {
  static const ActionTable kActions{{"play", actions::make(&AsideNode::play)}};
  return kActions;
}

}  // namespace qel
