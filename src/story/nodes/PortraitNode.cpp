#include "story/nodes/PortraitNode.h"

#include <algorithm>
#include <cmath>
#include <string_view>

#include "engine/Action.h"
#include "engine/Figure.h"
#include "story/RootNode.h"
#include "story/StoryRecipes.h"

namespace qel {

namespace {

/// A portrait's scale is 0.8 as a rule; its puppet is then two and a half times as large as in a battle, and stands so
/// deep behind the stage's edge that its face is above the box.
constexpr float kPortraitScale = 2.5f / 0.8f;
constexpr float kDepth = 130;
// The least height of a puppet's neck. Small puppets stand higher, so that their faces are seen, too.
constexpr float kLeastNeck = 275;

}  // namespace

PortraitNode::PortraitNode(RootNode& scene, std::string id, const Config& config)
    : StageNode(scene, std::move(id)), _modelId(heroOfModel(config.modelId)), _portraitScale(config.scale.value_or(1)) {
  _figure = &make<Figure>(_modelId, kPortraitScale);
  _figure->update(0);
  const float tooSmall = std::max(0.0f, kLeastNeck - _figure->joint("head").y);
  _figure->setPosition(0, tooSmall - kDepth / _portraitScale);
  setTouchable(false);
  needUpdates(true);
}

void PortraitNode::setVolatileProps(const StageNodeProps& props) {
  StageNode::setVolatileProps(props);
  if (props.forward) setForward(*props.forward);
}

Vec2 PortraitNode::overHead() const {
  return position() + Vec2{0, (_figure->position().y + _figure->height()) * scale().y};
}

void PortraitNode::setSpeaking(bool speaks) {
  constexpr int kTag = 65537;
  constexpr float kSeconds = 0.1f;
  const Color light = speaks ? Color{} : Color::hex(0xB8B8C4);
  stopActionsByTag(kTag);
  run(scaleTo(kSeconds, speaks ? _portraitScale : _portraitScale - 0.05f).tagWith(kTag));
  run(tintTo(kSeconds, light).tagWith(kTag));
  if (!speaks) setTalking(false);
}

void PortraitNode::setTalking(bool talks) {
  if (_talks && !talks) _figure->setFace(_eyes, _mouth);
  _talks = talks;
}

void PortraitNode::update(float seconds) {
  const float width = RootNode::kSize.width, moved = position().x - _x;
  _x = position().x;
  const bool leaves = (_x < 0.2f * width && moved < -1) || (_x > 0.8f * width && moved > 1);
  const float ahead = leaves ? moved : _looksAt.value_or(width / 2) - _x;
  _figure->setScale({(ahead < 0 ? -1.0f : 1.0f) * static_cast<float>(_forward), 1});
  if (!_talks) return;
  // Seconds for which the mouth stays open, and then closed.
  constexpr float kSyllable = 0.13f;
  _time = std::fmod(_time + seconds, 2 * kSyllable);
  _figure->setFace(_eyes, _time < kSyllable ? "shout" : _mouth == "shout" ? "flat" : std::string_view(_mouth));
}

}  // namespace qel
