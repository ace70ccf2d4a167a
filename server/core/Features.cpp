#include "server/core/Server.h"

namespace qel {

namespace features {
#define FEATURE(name) void name(Server& server);
#include "features.inc"
#undef FEATURE
}  // namespace features

void registerFeatures([[maybe_unused]] Server& server) {
#define FEATURE(name) features::name(server);
#include "features.inc"
#undef FEATURE
}

}  // namespace qel
