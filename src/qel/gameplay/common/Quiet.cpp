/*
 * Asks the current scene, its popups and the story and guide agents whether the player can be
 * disturbed now; the stricter test builds on the looser one.
 */
#include "qel/gameplay/common/Quiet.h"

#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelSceneMediator.h"
#include "story/StoryAgent.h"
#include "story/StoryDirector.h"

namespace qel {

bool mayInterrupt(Client& client) {
  const auto& director = client.get<StoryDirector>();
  return client.hasScene() && client.scene().getViewName() == "mainScene" && !director.getStoryAgent().isRunning() &&
         !director.getGuideAgent().isGuiding();
}

bool isQuiet(Client& client) {
  // mayInterrupt comes first because it also makes sure that there is a scene to ask.
  return mayInterrupt(client) && client.scene().settled() && client.scene().popups().getViewCount() == 0;
}

}  // namespace qel
