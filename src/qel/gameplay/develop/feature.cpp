/*
 * Names the systems and the service of this feature that the client is to start with, in this
 * order.
 */
#include "qel/gameplay/develop/BagSystem.h"
#include "qel/gameplay/develop/DevelopService.h"
#include "qel/gameplay/develop/DevelopSystem.h"
#include "qel/gameplay/develop/HeroSoulSystem.h"

namespace qel::features {

void develop(Client& client) {
  client.startWith<BagSystem>();
  client.startWith<DevelopSystem>();
  client.startWith<DevelopService>();
  client.startWith<HeroSoulSystem>();
}

}  // namespace qel::features
