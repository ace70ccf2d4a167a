/*
 * Leads from a battle's scene back to the main scene.
 */
#include "qel/battle/view/BattleSceneMediator.h"

#include "qel/battle/view/api.h"

namespace qel {

void BattleSceneMediator::onEmpty() { leaveBattle(client()); }

}  // namespace qel
