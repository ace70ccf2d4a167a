/*
 * Writes the setting for each battle kind in turn, passing speed 3 even when switching off.
 */
#include "support/AutoBattle.h"

#include "qel/gameplay/setting/api.h"
#include "support/TestClient.h"

namespace qel {

void setAutoBattle(TestClient& client, bool on) {
  for (const std::string_view kind : SettingBattleTypes::kAll)
    client.client().get<SettingSystem>().setBattleSetting(kind, 3, on);
}

}  // namespace qel
