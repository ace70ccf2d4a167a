#pragma once

namespace qel {

/// A speed that many clips and figures share, so that a battle can slow down or stop them all at once.
struct Tempo {
  float speed = 1;
};

}  // namespace qel
