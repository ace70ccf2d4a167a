#include "qel/gameplay/guide/Quiet.h"

#include "engine/Stage.h"
#include "engine/widgets/EditBox.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/gameplay/ladder/api.h"
#include "qel/gameplay/minigame/api.h"
#include "story/GuideMask.h"
#include "story/StoryAgent.h"
#include "story/StoryDirector.h"
#include "story/nodes/MaskNode.h"

namespace qel {
namespace {

/// Whether the player has begun to write something. A popup would take the rest of it.
bool isWriting(Client& client) {
  const auto* field = dynamic_cast<const EditBox*>(client.stage().textReceiver());
  return field && !field->text().empty();
}

}  // namespace

bool isInStoryOrGuide(Client& client) {
  const auto& director = client.get<StoryDirector>();
  return director.getStoryAgent().isRunning() || director.getGuideAgent().isGuiding();
}

bool isHeldByGuide(Client& client) {
  const GuideAgent& guides = client.get<StoryDirector>().getGuideAgent();
  StoryContext* tutorial = guides.getCurrentScriptCtx();
  const MaskNode* mask = tutorial ? guideMask(*tutorial) : nullptr;
  // While the player does by himself what a tutorial waits for, its mask is hidden.
  const bool isHint = mask && mask->visible() && !mask->hits({});
  return guides.isGuiding() && !isHint;
}

bool isOccupied(Client& client) {
  return client.scene().getViewName() == "battleScene" || isInLadderMatch(client) ||
         client.get<MiniGameSystem>().isPlaying() || isHeldByGuide(client);
}

bool isBusy(Client& client) {
  return isOccupied(client) || isWriting(client) || client.get<StoryDirector>().getStoryAgent().isRunning();
}

bool mayInterrupt(Client& client) {
  if (!client.hasScene()) return false;
  const std::string& scene = client.scene().getViewName();
  return (scene == "mainScene" || scene == "campWarScene") && !isBusy(client);
}

bool isQuiet(Client& client) {
  return client.hasScene() && client.scene().settled() && client.scene().popups().getViewCount() == 0 &&
         !isInStoryOrGuide(client);
}

}  // namespace qel
