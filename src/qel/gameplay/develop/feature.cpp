#include "qel/gameplay/develop/controller/DevelopSystem.h"
#include "qel/gameplay/develop/controller/HeroSoulSystem.h"
#include "qel/gameplay/develop/service/DevelopService.h"

namespace qel::features {

void develop(Client& client) {
  client.startWith<DevelopSystem>();
  client.startWith<DevelopService>();
  client.startWith<HeroSoulSystem>();
}

}  // namespace qel::features
