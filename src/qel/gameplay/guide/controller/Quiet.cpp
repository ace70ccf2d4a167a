#include "qel/gameplay/guide/Quiet.h"

#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelSceneMediator.h"
#include "story/StoryAgent.h"
#include "story/StoryDirector.h"

namespace qel {

bool isInStoryOrGuide(Client& client) {
  const auto& director = client.get<StoryDirector>();
  return director.getStoryAgent().isRunning() || director.getGuideAgent().isGuiding();
}

bool mayInterrupt(Client& client) {
  return client.hasScene() && client.scene().getViewName() == "mainScene" && !isInStoryOrGuide(client);
}

bool isQuiet(Client& client) {
  return client.hasScene() && client.scene().settled() && client.scene().popups().getViewCount() == 0 &&
         !isInStoryOrGuide(client);
}

}  // namespace qel
