/*
 * Shows the rewards it is handed and closes on the button, without sending any request itself.
 */
#include "qel/gameplay/artifact/view/ArtifactRsetResultMediator.h"

#include "qel/gameplay/common/IconFactory.h"

namespace qel {

void ArtifactRsetResultMediator::enterWithData(const ArtifactRewards& data) {
  get<IconFactory>().fill(child("main.icons"), data.rewards, {.size = 84});
  onTap("main.okbtn", [this] { close(); });
}

}  // namespace qel
