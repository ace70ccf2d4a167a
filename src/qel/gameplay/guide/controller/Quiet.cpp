/*
 * Answers from the current state of the client whether something new may come up in front of the
 * player. The small checks are combined into two larger ones: mayInterrupt() accepts open popups
 * and a tutorial that only gives a hint, while isQuiet() refuses popups and every guiding
 * tutorial. Nothing is stored here, so an answer holds only for the moment of the call.
 */
#include "qel/gameplay/guide/Quiet.h"

#include "engine/Stage.h"
#include "engine/widgets/EditBox.h"
#include "qel/base/GameServerAgent.h"
#include "qel/base/LoadingView.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/base/WaitingHandler.h"
#include "qel/gameplay/ladder/api.h"
#include "qel/gameplay/minigame/api.h"
#include "story/GuideMask.h"
#include "story/StoryAgent.h"
#include "story/StoryContext.h"
#include "story/StoryDirector.h"
#include "story/nodes/MaskNode.h"

namespace qel {
namespace {

/// Whether the player has begun to write something. A popup would take the rest of it.
bool isWriting(Client& client) {
  // The cast gives null when nothing receives text and also when the receiver isn't an edit box;
  // both count as not writing.
  const auto* field = dynamic_cast<const EditBox*>(client.stage().textReceiver());
  return field && field->hasText();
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
  const bool isHint = mask && mask->visible() && !mask->keepsTouches() && !tutorial->getVar("isFollowed").boolean();
  // Without a script context or a mask there is no hint, so a guiding tutorial then holds the
  // player.
  return guides.isGuiding() && !isHint;
}

bool isOccupied(Client& client) {
  return client.scene().getViewName() == "battleScene" || isInLadderMatch(client) ||
         client.get<MiniGameSystem>().isPlaying() || isHeldByGuide(client);
}

bool isScreenChanging(Client& client) {
  return !client.scene().settled() || client.scene().getTopViewName() == kLoadingView.name ||
         client.gameServer().getWaitingHandler().waiting();
}

bool mayInterrupt(Client& client) {
  return client.isInGame() && !isScreenChanging(client) && !isOccupied(client) && !isWriting(client) &&
         !client.get<StoryDirector>().getStoryAgent().isRunning();
}

bool isQuiet(Client& client) {
  // hasScene() comes first because the checks after it read the scene.
  return client.hasScene() && client.scene().settled() && client.scene().popups().getViewCount() == 0 &&
         !isInStoryOrGuide(client);
}

}  // namespace qel
