/*
 * Leaves a story when its button is tapped, after reporting a statistic point for the scripts in a
 * fixed list. The story variable "isMemory" decides how far a tap goes: skipAll() when it is set,
 * else skip(). It also decides whether the script's "hide" action takes the button away.
 */
#include "story/nodes/SkipButtonNode.h"

#include <array>

#include "engine/Layout.h"
#include "engine/widgets/Button.h"
#include "qel/base/Client.h"
#include "qel/base/ScreenLayers.h"
#include "qel/base/StatisticSystem.h"
#include "qel/utils/Audio.h"
#include "story/StoryAgent.h"
#include "story/StoryContext.h"

namespace qel {

SkipButtonNode::SkipButtonNode(RootNode& scene, std::string id, const Config&) : FrontNode(scene, std::move(id)) {
  addFilling(*this, loadLayout("asset/ui/StorySkip.csb"));
  auto& button = child<Button>("btn_skip");
  button.setKey(Key::Back);
  button.keep(button.tapped().connect([this] { onClickSkip(); }));
}

void SkipButtonNode::onClickSkip() {
  constexpr std::array<std::pair<const char*, const char*>, 8> kPoints{{{"ch1_1a_V3", "story_skip_1_1_start"},
                                                                        {"ch1_1b_V3", "story_skip_1_1_end"},
                                                                        {"ch1_3a_V3", "story_skip_1_3_start"},
                                                                        {"ch1_3b_V3", "story_skip_1_3_end"},
                                                                        {"ch1_4a_V3", "story_skip_1_4_start"},
                                                                        {"ch1_4b_V3", "story_skip_1_4_end"},
                                                                        {"ch2_1a_V4", "story_skip_2_1_start"},
                                                                        {"ch2_1b_V4", "story_skip_2_1_end"}}};
  client().get<Audio>().play("Se_Click_Common_1");
  BaseStoryAgent& agent = context().getAgent();
  // Names are compared in full and each stands in the table once, so at most one point is sent.
  // This comes before the skip, while the script is still the current one.
  for (const auto& [script, point] : kPoints)
    if (agent.getCurrentScriptName() == script) client().get<StatisticSystem>().send(point, "guideflow");
  isMemory() ? agent.skipAll() : agent.skip();
}

// Sets the visibility both ways, so in a memory it would also bring a hidden button back.
void SkipButtonNode::hide() { setVisible(isMemory()); }

// Read from the story's variables at each call and not stored, so a change counts at once.
bool SkipButtonNode::isMemory() const { return context().getVar("isMemory").boolean(); }

const ActionTable& SkipButtonNode::table() {
  static const ActionTable kActions{{"hide", actions::make(&SkipButtonNode::hide)}};
  return kActions;
}

}  // namespace qel
