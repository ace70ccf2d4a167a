#include "qel/base/Client.h"

namespace qel::features {

void myth(Client&) {}

}  // namespace qel::features
