#pragma once

#include "engine/Geometry.h"

namespace qel {

class Artifact;
class Node;

/// Shows an artifact in a Cutout, as it looks in its present stage and as large as `most` allows.
void showArtifactPicture(Node& cutout, const Artifact& artifact, Size most);

}  // namespace qel
