#pragma once

namespace qel {

class Artifact;
class Node;

/// Puts a Prop into a cutout as it looks in its coat, at most so high and wide.
void showArtifactPicture(Node& cutout, const Artifact& artifact, float most);

}  // namespace qel
