#pragma once

#include "engine/Geometry.h"

namespace qel {

class Artifact;
class Node;

/// Puts a Prop into a cutout as it looks in its coat, as large as fits.
void showArtifactPicture(Node& cutout, const Artifact& artifact, Size most);

}  // namespace qel
