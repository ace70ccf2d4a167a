/*
 * Expands features.inc twice: to declare a function for each FEATURE, and to call them in the
 * listed order.
 */
#include "server/core/Server.h"

namespace qel {

namespace features {
#define CLIENT_FEATURE(name)
#define FEATURE(name) void name(Server& server);
#include "features.inc"
#undef FEATURE
}  // namespace features

void registerFeatures([[maybe_unused]] Server& server) {
#define CLIENT_FEATURE(name)
#define FEATURE(name) features::name(server);
#include "features.inc"
#undef FEATURE
}

}  // namespace qel
