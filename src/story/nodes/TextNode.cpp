#include "story/nodes/TextNode.h"

#include "engine/Action.h"
#include "engine/Skin.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Panel.h"
#include "engine/widgets/RichText.h"
#include "story/StoryContext.h"
#include "story/StoryTexts.h"

namespace qel {

namespace {
constexpr int kWriting = 65536;
constexpr float kWidth = 760;
}  // namespace

TextNode::TextNode(RootNode& scene, std::string id, const Config&)
    : StageNode(scene, std::move(id)),
      _card(make<Panel>("night pinned")),
      _label(make<Label>("", Skin::text("center"))) {
  _label.setWrapWidth(kWidth);
  _label.setAlign(Align::Center);
  setTouchable(false);
}

void TextNode::setVolatileProps(const StageNodeProps& props) {
  StageNode::setVolatileProps(props);
  if (props.size.size() == 2) _label.setWrapWidth(props.size[0]);
  setSize({});
}

ActionDefinition::Stop TextNode::typeOut(const TypeOut& args, ActionDefinition::Done done) {
  setOpacity(255);
  write(storyText(context(), args.content));
  _label.setVisibleCharacters(0);
  _typed = std::move(done);
  _label.run(sequence({typeWriter(args.interval), call([this] { std::exchange(_typed, {})(); })}).tagWith(kWriting));
  return [this] { _label.stopActionsByTag(kWriting), _typed = {}; };
}

bool TextNode::hurry() {
  if (!_typed) return false;
  _label.stopActionsByTag(kWriting);
  _label.setVisibleCharacters(-1);
  std::exchange(_typed, {})();
  return true;
}

void TextNode::setText(const SetText& args) {
  _label.stopActionsByTag(kWriting);
  write(args.content);
  _label.setVisibleCharacters(-1);
}

/// On a sheet of its size, as all narration stands.
void TextNode::write(const std::string& words) {
  _label.setText(words);
  const Size size = _label.textSize();
  _card.setSize({size.width + 88, size.height + 44});
  _card.setVisible(!words.empty());
}

const ActionTable& TextNode::table() {
  static const ActionTable kActions{{"typeOut", actions::make(&TextNode::typeOut)},
                                    {"setText", actions::make(&TextNode::setText)}};
  return kActions;
}

}  // namespace qel
