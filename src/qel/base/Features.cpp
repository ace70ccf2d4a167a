/*
 * Expands the list in features.inc twice: first into declarations, then into one call per entry,
 * in list order.
 */
#include "qel/base/Client.h"

namespace qel {

namespace features {
#define FEATURE(name) void name(Client& client);
#include "features.inc"
#undef FEATURE
}  // namespace features

void registerFeatures([[maybe_unused]] Client& client) {
#define FEATURE(name) features::name(client);
#include "features.inc"
#undef FEATURE
}

}  // namespace qel
