#include "qel/gameplay/mailbox/model/Mail.h"

#include "config/ConfigReader.h"
#include "legs/World.h"
#include "qel/gameplay/develop/model/Player.h"

namespace qel {

int Mail::getQuickGet(World& world) const {
  return static_cast<int>(world.config().getDataByNameIdAndKey("MailTemplate", mail, "QuickGet").integer());
}

bool Mail::isQuick(World& world) const {
  const int level = getQuickGet(world);
  return level != 0 && level <= world.get<Player>().getLevel();
}

}  // namespace qel
