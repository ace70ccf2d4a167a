/*
 * Shows what still keeps an artifact locked and sends the request to unlock it. refreshView builds
 * everything anew from the artifact's present state, while the entrance movements play only when
 * another artifact comes on show.
 */
#include "qel/gameplay/artifact/view/ArtifactLockMediator.h"

#include "engine/widgets/Button.h"
#include "engine/widgets/Cutout.h"
#include "engine/widgets/Label.h"
#include "qel/gameplay/artifact/model/ArtifactCondition.h"
#include "qel/gameplay/artifact/view/ArtifactPicture.h"
#include "qel/utils/Audio.h"
#include "qel/utils/Movements.h"

namespace qel {

void ArtifactLockMediator::setupView() {
  onTap("unlockbtn", &ArtifactLockMediator::onClickUnLock);
  redPoint("unlockbtn", [this] { return artifact().canUnLock(); });
}

void ArtifactLockMediator::refreshView() {
  const Artifact& shown = artifact();
  setText("title", get<ArtifactSystem>().getName(shown));
  setText("desclabel", shown.getLongDesc());
  showArtifactPicture(child("prop"), shown, {210, 210});
  Node& boards = child("condnode");
  // The boards of the last refresh have to go, or each refresh would add another set.
  boards.removeChildren();
  // The boards' rotations in degrees: nailed boards lie a little askew, and loose ones hang down at one end.
  constexpr float kNailed[] = {0.6f, -0.8f, 0.4f}, kLoose[] = {4, -3, 2.5f};
  int number = 0;
  for (const ArtifactCondition& condition : artifactConditions(world(), shown)) {
    Node& board = boards.add(child("condition").clone());
    board.setVisible(true);
    // Angles repeat after three boards, and the count goes on whether a condition is met or not:
    // the second board turns -3 degrees if met and -0.8 if not.
    board.setRotation((condition.met ? kLoose : kNailed)[number++ % 3]);
    board.child<Cutout>("board").setCutout(condition.met ? "boardLoose" : "board");
    board.child("done").setVisible(condition.met);
    board.child("lock").setVisible(!condition.met);
    board.child<Label>("text").setText(condition.text);
    // The condition is captured by copy, as the tap comes long after the loop. One that names an
    // artifact leads to it, and the others show their text.
    onTap(board, [this, condition] {
      if (condition.artifactId.empty()) return showTip(condition.text);
      screen().showArtifact(condition.artifactId);
    });
  }
  // Only the style changes, so a tap on the quiet button still gets an answer from onClickUnLock.
  view().child<Button>("unlockbtn").setStyle(shown.canUnLock() ? Button::Style::Main : Button::Style::Quiet);
  refreshRedPoints();
  // _shown starts empty, so the first refresh plays the movements, too.
  if (_shown != shown.getId()) createAnim();
  _shown = shown.getId();
}

void ArtifactLockMediator::createAnim() {
  Movements::dropIn(child("words"));
  Movements::slideIn(child("unlockbtn"), {0, -200});
  setClickEnv("artifact.unlockbtn", "unlockbtn");
  notifyWaiting("enter_artifact_unlock_view");
}

// While the artifact can't be unlocked, the tip names the first condition that is not met, in the
// order of the boards.
void ArtifactLockMediator::onClickUnLock() {
  if (!artifact().canUnLock()) {
    get<Audio>().play("Se_Ty_Error");
    for (const ArtifactCondition& condition : artifactConditions(world(), artifact()))
      if (!condition.met) return showTip(condition.text);
  }
  get<Audio>().play("Se_Click_Unlock_Shenqi");
  get<ArtifactSystem>().requestLcokArtifact(artifact().getId());
}

}  // namespace qel
