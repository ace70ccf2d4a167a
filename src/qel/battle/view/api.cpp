/*
 * Opens, replays and leaves battles, and fills BattleOptions from configuration and the player's
 * progress. watchBattle() asks mayFight(), restores the records and hands them to playBattle(),
 * which switches the scene, by way of a loading view if a loading screen was picked.
 */
#include "qel/battle/view/api.h"

#include "common/Number.h"
#include "config/Strings.h"
#include "engine/sound/SoundPlayer.h"
#include "legs/GameConfigs.h"
#include "qel/base/Client.h"
#include "qel/base/LoadingView.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/base/ToastManager.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/utils/LocalStorage.h"

namespace qel {

bool mayFight(Client& client) {
  // The mere presence of "forbiddenBattle" forbids fights; its value isn't read.
  const auto& configs = client.world().get<GameConfigs>();
  if (!configs.has("forbiddenBattle")) return true;
  client.get<ToastManager>().showTip(configs["forbiddenBattleTips"].text());
  return false;
}

void playBattle(Client& client, BattlePlay play, const View<BattlePlay>& view, std::string_view scene) {
  if (SoundPlayer* sound = client.sound()) {
    sound->prepareEffects("hit");
    sound->prepareEffects("big");
  }
  // Must be picked before `play` moves into the route and takes `loading` along.
  const std::string screen = randomLoadingScreen(client.world(), play.loading);
  Route battle = Route::to(view, std::move(play));
  if (screen.empty()) return client.switchScene(scene, std::move(battle));
  // The callback holds its own copy of the battle's route, because the local one is gone when
  // loading completes.
  client.switchScene(scene,
                     Route::to(kLoadingView, {.onCompleted = [&client, battle] { client.scene().switchView(battle); },
                                              .minLoadingDuration = loadingSeconds(client.world(), screen),
                                              .screen = screen}));
}

bool watchBattle(Client& client, const Value& records, BattlePlay play) {
  if (!mayFight(client)) return false;
  const auto restored = std::make_shared<BattleRecorder>();
  if (!restored->restoreRecords(records)) {
    client.get<ToastManager>().showTip(client.world().strings().get("Battle_NoRecord"));
    return false;
  }
  play.records = restored;
  playBattle(client, std::move(play));
  return true;
}

// A text equal to its key counts as missing. A lost "TIME_OUT" tries "Battle_End_TIME_OUT_Lost"
// first, then "Battle_End_TIME_OUT".
std::string textOfEnd(const Strings& strings, const std::string& reason, bool hasLost) {
  for (const std::string& key : {"Battle_End_" + reason + (hasLost ? "_Lost" : ""), "Battle_End_" + reason})
    if (std::string words = strings.get(key); words != key) return words;
  return {};
}

void leaveBattle(Client& client, Route next) { client.switchScene("mainScene", std::move(next)); }

void takeBattleConfig(RowOf<"BattleConfig"> config, BattleOptions& options) {
  const std::int64_t mode = config["IsSkip"]["SkipMode"].integer();
  const double wait = config["IsSkip"]["SkipTime"].number();
  // A negative SkipTime hides the button whatever the mode: mode 1 with time -1 gives no button
  // and a wait of 0.
  options.skipButton.shown = mode != 0 && wait >= 0;
  options.skipButton.wait = std::max(0.0, wait);
  options.speeds.clear();
  // With only S1 and S3 marked "TRUE" the choice is {1, 3}; with none marked, speed 1 remains.
  for (const double speed : {1, 2, 3, 4})
    if (config["BattleControllerSpeed"]["S" + numberText(speed)].view() == "TRUE") options.speeds.push_back(speed);
  if (options.speeds.empty()) options.speeds = {1};
  options.speedButton.shown = config["SpeedButton"].number(1) != 0;
  options.rivalEnergy = config["IsEnemyBar"].integer() == 1;
}

// While Auto is locked, `on` has no effect. The button is new only if Auto is unlocked, off, and
// not yet noted as introduced on this device.
void takeAuto(Client& client, bool on, BattleOptions& options) {
  options.autoButton.locked = SystemKeeper(client.world()).isUnlock("Auto_Battle").tip;
  const bool open = options.autoButton.locked.empty();
  options.autoPlay = open && on;
  options.autoButton.isNew = open && !on && !notesOf(client).boolean(kAutoIntroduced);
}

}  // namespace qel
