/*
 * Reads the config row behind a letter to decide whether "take all" includes it.
 */
#include "qel/gameplay/mailbox/model/Mail.h"

#include "config/ConfigReader.h"
#include "legs/World.h"
#include "qel/gameplay/develop/model/Player.h"

namespace qel {

const RowKind MailTemplateRow::kTable = readRows<MailTemplateRow>("MailTemplate");

int Mail::getQuickGet(World& world) const { return world.config().row<MailTemplateRow>(mail).quickGet; }

bool Mail::isTakenWithAll(World& world) const {
  const int level = getQuickGet(world);
  // With `quickGet` 10, a player at level 9 is left out and one at level 10 is included.
  return level != 0 && level <= world.get<Player>().getLevel();
}

}  // namespace qel
