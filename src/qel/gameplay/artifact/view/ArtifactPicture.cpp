/*
 * Chooses the picture by icon and stage and scales it evenly to fit.
 */
#include "qel/gameplay/artifact/view/ArtifactPicture.h"

#include <algorithm>
#include <string>

#include "engine/widgets/Cutout.h"
#include "qel/gameplay/artifact/model/Artifact.h"

namespace qel {

void showArtifactPicture(Node& node, const Artifact& artifact, Size most) {
  auto& cutout = dynamic_cast<Cutout&>(node);
  // Stage 0 uses the picture of stage 1.
  cutout.setCutout(artifact.getConfig()["Icon"].at(1).text() + std::to_string(std::max(artifact.getStage(), 1)));
  const Size natural = cutout.naturalSize(0);
  // A picture of 420 by 210 in a box of 210 by 210 becomes 210 by 105.
  const float scale = std::min(most.width / natural.width, most.height / natural.height);
  cutout.setSize({natural.width * scale, natural.height * scale});
}

}  // namespace qel
