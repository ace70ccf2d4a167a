#include "qel/gameplay/arena/controller/ContestDoors.h"

namespace qel::features {

void arena(Client&) {}

}  // namespace qel::features
