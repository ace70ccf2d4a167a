/*
 * Draws a curtain that moves between open and closed. close() and open() both go through drawTo(),
 * which changes _share over time, and draw() paints the curtain at the present _share. The node is
 * visible from the start of close() until open() has finished.
 */
#include "story/nodes/DrapesNode.h"

#include "engine/Action.h"
#include "engine/Stage.h"
#include "qel/base/Client.h"
#include "qel/base/Curtains.h"
#include "qel/utils/Audio.h"

namespace qel {

DrapesNode::DrapesNode(RootNode& scene, std::string id, const Config&) : StageNode(scene, std::move(id)) {
  setVisible(false);
  setTouchable(false);
}

void DrapesNode::close(const Draw& args, ActionDefinition::Done done) {
  setVisible(true);
  drawTo(1, args.duration, std::move(done));
}

void DrapesNode::open(const Draw& args, ActionDefinition::Done done) {
  drawTo(0, args.duration, [this, done = std::move(done)] {
    setVisible(false);
    done();
  });
}

// Without a duration the curtain jumps silently, and `done` runs before this returns.
void DrapesNode::drawTo(float share, float seconds, ActionDefinition::Done done) {
  if (seconds <= 0) {
    _share = share;
    return done();
  }
  client().get<Audio>().play(share > 0 ? "Se_drapes_shut" : "Se_drapes_open");
  // Starts at the present share, so a half-closed curtain doesn't jump. From 1 to 0, a time of
  // 0.25 gives 0.75.
  const auto drawn = [this, from = _share, share](Node&, float time) { _share = from + (share - from) * time; };
  run(sequence({progress(seconds, drawn).eased(Ease::inOutQuad), call(std::move(done))}));
}

void DrapesNode::draw(Renderer& renderer, const Transform& world, const Look& look) {
  const auto [width, height] = stage()->size();
  drawCurtains(renderer, world, look, {-width / 2, -height / 2, width, height}, _share);
}

const ActionTable& DrapesNode::table() {
  static const ActionTable kActions{{"close", actions::make(&DrapesNode::close)},
                                    {"open", actions::make(&DrapesNode::open)}};
  return kActions;
}

}  // namespace qel
