#pragma once

#include "engine/Geometry.h"

namespace qel {

class Artifact;
class Node;

/// Shows an artifact in a cutout as it looks in its present stage, as large as fits.
void showArtifactPicture(Node& cutout, const Artifact& artifact, Size most);

}  // namespace qel
