#pragma once

namespace qel {

/// A speed that many clips and figures share: a battle's time runs slower or stands still for all of them at once.
struct Tempo {
  float speed = 1;
};

}  // namespace qel
