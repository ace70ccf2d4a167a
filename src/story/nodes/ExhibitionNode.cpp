#include "story/nodes/ExhibitionNode.h"

#include "engine/Layout.h"
#include "engine/Skin.h"
#include "engine/Stage.h"
#include "qel/base/Client.h"
#include "qel/base/GuideTargets.h"
#include "qel/utils/Audio.h"
#include "story/RootNode.h"

namespace qel {

ExhibitionNode::ExhibitionNode(RootNode& scene, std::string id, const Config&) : FrontNode(scene, std::move(id)) {
  setVisible(false);
  // Pixels from the lower edge to the hint. In a battle the hint is then above the cards, because on them it would
  // seem to ask for a tap on a card.
  constexpr float kFoot = 172;
  add(buildLayout(Value::map({{"use", "TapHint.csb"}, {"at", "bottom"}, {"bottom", kFoot}}), "exhibition"));
}

GuideCueNode& ExhibitionNode::cue() { return static_cast<GuideCueNode&>(*getScene().getChildById("guider")); }

/// Finds out where the lit places are now. Returns the first of them, in the screen's space.
Rect ExhibitionNode::lightUp() {
  constexpr float kRoom = 10;
  _lit.clear();
  Rect first;
  for (std::size_t i = 0; i < _shown.ids.size(); ++i) {
    const Node* target = client().guideTargets().find(_shown.ids[i]);
    if (!target) continue;
    Rect area = target->worldBounds();
    Size size{area.width + 2 * kRoom, area.height + 2 * kRoom};
    if (i < _shown.contentSizes.size() && _shown.contentSizes[i].size() == 2)
      size = {_shown.contentSizes[i][0], _shown.contentSizes[i][1]};
    area = {area.center().x - size.width / 2, area.center().y - size.height / 2, size.width, size.height};
    if (_lit.empty()) first = area;
    const Vec2 corner = fromWorld({area.x, area.y});
    _lit.push_back({corner.x, corner.y, area.width, area.height});
  }
  return first;
}

ActionDefinition::Stop ExhibitionNode::exhibit(const Show& args, ActionDefinition::Done done) {
  _shown = args;
  const Rect first = lightUp();
  if (_lit.empty()) {
    done();
    return {};
  }
  _done = std::move(done);
  client().get<Audio>().play(args.guideAudio);
  setVisible(true);
  needUpdates(true);
  Click::Args words;
  words.text = args.text;
  words.say = args.say;
  words.hasHand = words.hasEffect = false;
  cue().point(first, words);
  return [this] {
    _done = {};
    end();
  };
}

/// Follows the targets, because screens that have just opened still move.
void ExhibitionNode::update(float) {
  const Rect first = lightUp();
  if (!_lit.empty()) cue().moveTo(first);
}

void ExhibitionNode::end() {
  needUpdates(false);
  setVisible(false);
  cue().hide();
  if (const auto done = std::exchange(_done, {})) done();
}

bool ExhibitionNode::onTouch(const Touch& touch) {
  if (touch.phase == Touch::Phase::Ended) end();
  return true;
}

void ExhibitionNode::draw(Renderer& renderer, const Transform& world, const Look& look) {
  constexpr float kCorner = 18;
  PaperBrush brush(renderer, world, look);
  brush.setWobble(0);
  renderer.beginMask(true);
  for (const Rect& area : _lit) brush.fill(area, kCorner, Color::hex(0xFFFFFF));
  renderer.useMask();
  brush.fill({0, 0, size().width, size().height}, 0, Color::hex(0x0E0B2B, 128));
  renderer.endMask();
  for (const Rect& area : _lit) brush.line(area, kCorner, 3, Color::hex(0xFFC24A));
}

const ActionTable& ExhibitionNode::table() {
  static const ActionTable kActions{{"show", actions::make(&ExhibitionNode::exhibit)}};
  return kActions;
}

}  // namespace qel
