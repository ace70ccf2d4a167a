#include "server/core/Server.h"

namespace qel::features {

/// The hero's screens live on the requests of the player's growth.
void hero(Server&) {}

}  // namespace qel::features
