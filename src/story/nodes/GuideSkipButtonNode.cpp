#include "story/nodes/GuideSkipButtonNode.h"

#include <cmath>
#include <limits>
#include <vector>

#include "engine/Action.h"
#include "engine/Layout.h"
#include "engine/Stage.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Panel.h"
#include "qel/base/Client.h"
#include "qel/base/ScreenLayers.h"
#include "qel/base/StatisticSystem.h"
#include "qel/utils/Audio.h"
#include "story/RootNode.h"
#include "story/StoryAgent.h"
#include "story/StoryContext.h"
#include "story/StoryDirector.h"

namespace qel {

namespace {

/// Where something stands that is read or tapped.
void collectThings(const Node& node, std::vector<Rect>& things) {
  // Whatever is larger has things standing on it.
  constexpr Size kButton{600, 400}, kNote{260, 90}, kSign{48, 48};
  if (!node.visible()) return;
  const Rect area = node.worldBounds();
  const auto within = [&area](Size most) { return area.width <= most.width && area.height <= most.height; };
  const auto* paper = dynamic_cast<const Panel*>(&node);
  const bool note = paper && !paper->look().empty() && within(kNote);
  // Red points and the like hang over the edge of their button.
  const bool sign = node.parent() && node.parent()->listened() && within(kSign);
  if ((node.listened() && within(kButton)) || note || sign || !node.shownText().empty()) things.push_back(area);
  for (const auto& child : node.children()) collectThings(*child, things);
}

}  // namespace

GuideSkipButtonNode::GuideSkipButtonNode(RootNode& scene, std::string id, const Config&)
    : FrontNode(scene, std::move(id)) {
  addFilling(*this, loadLayout("asset/ui/StorySkip.csb"));
  auto& button = child<Button>("btn_skip");
  button.setKey(Key::Back);
  button.keep(button.tapped().connect([this] { onClickSkip(); }));
  setVisible(false);
}

void GuideSkipButtonNode::showFor(const std::string& waitType) {
  _waitType = waitType;
  setVisible(true);
  Node& button = child("btn_skip");
  if (!button.hasActions()) button.run(repeatForever(swell(1)));
  placeButton();
  // Screens slide in.
  constexpr float kArrived = 0.6f;
  stopActions();
  run(sequence({delay(kArrived), call([this] { placeButton(); })}));
}

/// It hides neither what the hand points at nor what the screen says: it takes the free place that is nearest to the
/// upper right corner, or where it hides least.
void GuideSkipButtonNode::placeButton() {
  constexpr float kEdge = 14, kStep = 12, kApart = 10, kHidden = 10000;
  std::vector<Rect> things;
  collectThings(screenLayer(client(), ScreenLayer::Scene), things);
  Node& guider = *getScene().getChildById("guider");
  if (guider.visible() && guider.child("bubble").visible()) things.push_back(guider.child("bubble").worldBounds());
  Node& button = child("btn_skip");
  const Size half{button.size().width / 2, button.size().height / 2};
  const Vec2 corner{size().width - kEdge - half.width, size().height - kEdge - half.height};
  Vec2 best = corner;
  float least = std::numeric_limits<float>::max();
  for (float y = corner.y; y > kEdge + half.height; y -= kStep)
    for (float x = corner.x; x > kEdge + half.width; x -= kStep) {
      const Vec2 at = toWorld({x, y});
      float cost = std::hypot(corner.x - x, corner.y - y);
      for (const Rect& thing : things)
        if (std::abs(thing.center().x - at.x) < thing.width / 2 + half.width + kApart &&
            std::abs(thing.center().y - at.y) < thing.height / 2 + half.height + kApart)
          cost += kHidden;
      if (cost < least) least = cost, best = {x, y};
    }
  button.setAnchor({0.5f, 0.5f}).setPosition(best);
}

void GuideSkipButtonNode::onClickSkip() {
  client().get<Audio>().play("Se_Click_Common_1");
  GuideAgent& agent = context().getDirector().getGuideAgent();
  const std::string script = agent.getCurrentScriptName();
  agent.saveGuideStep({script});
  client().get<StatisticSystem>().record(
      LogType::kClient,
      Value::map(
          {{"debugType", "clickSkip"}, {"type", "guideDebug"}, {"waitType", _waitType}, {"scriptName", script}}));
  agent.stop();
}

}  // namespace qel
