#include "story/nodes/GuideSkipButtonNode.h"

#include "engine/Action.h"
#include "engine/Layout.h"
#include "engine/Stage.h"
#include "engine/widgets/Button.h"
#include "qel/base/Client.h"
#include "qel/base/ScreenLayers.h"
#include "qel/base/StatisticSystem.h"
#include "qel/utils/Audio.h"
#include "story/StoryAgent.h"
#include "story/StoryContext.h"
#include "story/StoryDirector.h"

namespace qel {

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
