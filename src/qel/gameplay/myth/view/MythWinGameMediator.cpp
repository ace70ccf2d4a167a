/*
 * Shows how a run went, and can first ask whether it shall end. enterWithData picks the way by
 * bKeep: a finished result goes straight to showResult, while the question draws the running
 * game's numbers through the same showResult and then swaps the buttons. EVT_MYTH_QUIT_GAME_SUCC
 * leads to showResult again, now with the final numbers. _mayLeave tells both states apart: while
 * it is false, a tap beside the popup does nothing.
 */
#include "qel/gameplay/myth/view/MythWinGameMediator.h"

#include "common/Fields.h"
#include "engine/Action.h"
#include "engine/Figure.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/myth/api.h"
#include "qel/utils/Audio.h"

namespace qel {

void MythWinGameMediator::enterWithData(const MythResult& data) {
  MythGame& game = _system.getMythGame();
  const std::string map = data.mapId.empty() ? game.getMapId() : data.mapId;
  // Without a map id in the data the running game's map decides, and without either the hero H001
  // stands in.
  const std::string model = map.empty() ? "H001" : MythMap(world(), map).getShowModel();
  Figure& hero = child("main.hero_panel.hero").make<Figure>(model, 1.72f);
  hero.setTouchable(false);
  hero.setShown("weapon", false);
  onTap("main.sheet.sureBtn", &MythWinGameMediator::backToMaps);
  onTap("main.sheet.sure_panel.cancelBtn", [this] { close(); });
  onTap("main.sheet.sure_panel.sureBtn", [this] {
    popup(kMythCommonNoticeView, {.title = text("MYTH_NEW_TIP1"),
                                  .showStr = text("MYTH_NOTICE_FAIL_REVIVE"),
                                  .surBtnName = text("MYTH_GAME_SURE"),
                                  .cancelBtnName = text("MYTH_GAME_CANCEL"),
                                  .sureBtnCallback = bind([this] {
                                    _system.quitGame();
                                    close();
                                  })});
  });
  mapEvent(EVT_MYTH_QUIT_GAME_SUCC,
           [this](const protocol::myth::RunResult& home) { showResult(MythResult::of(home)); });
  if (!data.bKeep) return showResult(data);
  // The preview takes its numbers from the game, not from data. It passes win = true so that the
  // picture with the floors shows. On floor 13 of a point that begins at floor 11, two floors
  // count as passed: the current one does not.
  showResult({.win = true, .floor = game.getFloorLevel(), .kill = game.getKill()},
             game.getFloorLevel() - MythPoint(world(), game.getPointId()).getFirstFloor());
  // These steps must come after showResult, which sets _mayLeave, shows sureBtn and hides
  // sure_panel.
  _mayLeave = false;
  for (const char* part : {"main.sheet.title_bg", "main.sheet.lost_bg", "main.sheet.sureBtn"})
    child(part).setVisible(false);
  child("main.sheet.sure_panel").setVisible(true);
}

void MythWinGameMediator::showResult(const MythResult& result, int passed) {
  _mayLeave = true;
  setText("main.sheet.numbers.floor", text("MYTH_GET_FLOOR", Value::map({{"floor", result.floor}})));
  setText("main.sheet.numbers.score",
          text("MYTH_GET_SCORE", Value::map({{"score", GameStyle::amountText(result.kill)}})));
  for (const char* part : {"main.sheet.title_bg", "main.hero_panel.quilt"}) child(part).setVisible(result.win);
  for (const char* part : {"main.sheet.lost_bg", "main.hero_panel.envelope", "main.hero_panel.homeEnvelopeBack"})
    child(part).setVisible(!result.win);
  child("main.sheet.sureBtn").setVisible(true);
  child("main.sheet.sure_panel").setVisible(false);
  Rewards rewards = result.rewards;
  // Entries with nothing to give would otherwise get an icon, so they are dropped from a copy of
  // the rewards.
  std::erase_if(rewards, [](const Reward& reward) { return reward.amount <= 0; });
  Node& list = child("main.sheet.reward_panel.lisetView");
  list.removeChildren();
  get<IconFactory>().fill(list, rewards, {.size = 68});
  // The passed floors appear one after another.
  for (int floor = 1; result.win && floor <= kFloorsOfPoint; ++floor) {
    Node& floorNode = child("main.hero_panel.quilt.floor" + std::to_string(floor));
    // Floors that were not passed stay hidden. The others start at scale 0 and grow in turn: floor
    // 2 starts after 0.5 s and takes 0.25 s, so it is done when floor 3 starts.
    floorNode.setVisible(floor <= passed).setScale(0);
    floorNode.run(sequence({delay(0.25f * static_cast<float>(floor)), scaleTo(0.25f, 1).eased(Ease::outBack)}));
  }
}

void MythWinGameMediator::backToMaps() {
  get<Audio>().play("Se_Click_Common_1");
  _system.getMythGame().resetGameData();
  switchView(kMythMapView, {.isBackEntrance = true});
}

void MythWinGameMediator::onTouchMaskLayer() {
  if (_mayLeave) backToMaps();
}

}  // namespace qel
