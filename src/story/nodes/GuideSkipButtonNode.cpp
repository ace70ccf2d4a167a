/*
 * Shows a pulsing skip button while a tutorial waits, and leaves the tutorial when it is tapped.
 * showFor() stores what is waited for, and placeButton() uses that to find the target the button
 * must not cover. A tap saves the script as a done step, records the click and then stops the
 * agent.
 */
#include "story/nodes/GuideSkipButtonNode.h"

#include "engine/Action.h"
#include "engine/Layout.h"
#include "engine/widgets/Button.h"
#include "qel/base/Client.h"
#include "qel/base/GuideTargets.h"
#include "qel/base/ScreenLayers.h"
#include "qel/base/StatisticSystem.h"
#include "qel/utils/Audio.h"
#include "story/RootNode.h"
#include "story/StoryAgent.h"
#include "story/StoryContext.h"
#include "story/StoryDirector.h"

namespace qel {

GuideSkipButtonNode::GuideSkipButtonNode(RootNode& scene, std::string id, const Config&)
    : FrontNode(scene, std::move(id)) {
  addFilling(*this, loadLayout("asset/ui/GuideSkip.csb"));
  auto& button = child<Button>("btn_skip");
  button.setKey(Key::Back);
  button.keep(button.tapped().connect([this] { onClickSkip(); }));
  setVisible(false);
}

void GuideSkipButtonNode::showFor(const std::string& waitType) {
  _waitType = waitType;
  setVisible(true);
  Node& button = child("btn_skip");
  // The swelling repeats forever, so a second call must not start another one on top of it.
  if (!button.hasActions()) button.run(repeatForever(swell(1)));
  placeButton();
  // Seconds until a new screen has slid in. Then the button is placed again.
  constexpr float kArrived = 0.6f;
  // This drops a placing still pending from an earlier call. The swelling goes on, because it runs
  // on the button and not on this node.
  stopActions();
  run(sequence({delay(kArrived), call([this] { placeButton(); })}));
}

/// The button is always in the middle of the upper edge, where screens show least. It goes to the lower edge while the
/// target or the bubble is up there.
void GuideSkipButtonNode::placeButton() {
  constexpr float kEdge = 4, kFromMiddle = -48;
  Node& button = child("btn_skip");
  const Size size = button.size();
  // On a screen of 1280 x 720, a button 60 high gets x = 640 - 48 = 592 and top = 720 - 4 - 30 =
  // 686. At the lower edge its y is 4 + 30 = 34.
  const float x = this->size().width / 2 + kFromMiddle, top = this->size().height - kEdge - size.height / 2;
  button.setAnchor({0.5f, 0.5f}).setPosition(x, top);
  const Rect place{x - size.width / 2, top - size.height / 2, size.width, size.height};
  const auto isThere = [&](const Node& thing) {
    const Rect area = thing.worldBounds();
    const Vec2 corner = fromWorld({area.x, area.y});
    return place.meets({corner.x, corner.y, area.width, area.height});
  };
  const Node& bubble = getScene().getChildById("guider")->child("bubble");
  // The wait type may be a signal and not a target. Then nothing is found, and only the bubble
  // counts.
  const Node* target = client().guideTargets().find(_waitType);
  if ((bubble.shown() && isThere(bubble)) || (target && isThere(*target)))
    button.setPosition(x, kEdge + size.height / 2);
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
