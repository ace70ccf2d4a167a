// Arenas: fights for places, seasons and their prizes.
#include "server/core/Server.h"

namespace qel::features {

void arena(Server&) {}

}  // namespace qel::features
