/*
 * Registers the battle's scene and views with the client, and switches into a battle and out of
 * it. battle() enters the names under which playBattle() later asks for the scene and its first
 * view, so it has to run before. The play itself travels as the argument of the route. The scene's
 * onEmpty() goes back to the main scene without a further route of its own.
 */
#include "qel/base/Client.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/base/ViewRegistry.h"
#include "qel/battle/view/BattleMainMediator.h"
#include "qel/battle/view/BattlePopups.h"
#include "qel/battle/view/api.h"

namespace qel {

namespace {

constexpr const char* kBattleScene = "battleScene";

class BattleScene : public QelSceneMediator {
 public:
  using QelSceneMediator::QelSceneMediator;
  std::string getDefaultMusicId() const override { return "Mus_Battle_1"; }
  void onEmpty() override { leaveBattle(client()); }
};

}  // namespace

void playBattle(Client& client, BattlePlay play) {
  client.switchScene(kBattleScene, Route::to(kBattleView, std::move(play)));
}

void leaveBattle(Client& client, Route next) { client.switchScene("mainScene", std::move(next)); }

namespace features {

void battle(Client& client) {
  ViewRegistry& views = client.views();
  views.addScene<BattleScene>(kBattleScene);
  views.add<BattleMainMediator>(kBattleView, "asset/ui/BattleMainView.csb", {.point = "M01P04"});
  views.add<BattlePauseMediator>(kBattlePauseView, "asset/ui/BattlePauseView.csb");
  views.add<BattleResultMediator>(kBattleResultView, "asset/ui/BattleResultView.csb",
                                  {.won = true, .reason = "WIPE_OUT"});
}

}  // namespace features
}  // namespace qel
