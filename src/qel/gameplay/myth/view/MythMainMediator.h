#pragma once

#include <string>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/myth/controller/MythSystem.h"
#include "qel/gameplay/myth/view/MythViews.h"

namespace qel {

class GridLayer;
class MythPlayerInfoWidget;
class TopInfoWidget;

/// The map of a run: cells to open, the team below, and buttons to everything that belongs to the run.
class MythMainMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const OpenMythMain& data);
  void didFinishLaunching() override;
  void resumeWithData(const Payload&) override;
  void onBack() override;
  std::string getMusicId() const override;

 private:
  std::string sceneId() const;
  void slideIn();
  void showSweepBubble();
  void openGrow();
  void mapButtons();
  void setGuideTargets();
  void refresh();
  void refreshMainLayer();
  /// Hides everything around the map while the next floor comes.
  void hideMainInfoView();
  void showMainInfoView();
  void refreshInfoView(const Value& data);
  void refreshBagInfo();

  // --- touches
  void onTouchCell(GridPos pos);
  void goUp(GridPos pos);
  void touchElement(GridPos pos, const GridElement& element);
  void act(const char* action, GridPos pos, Value params = Value::map());
  void fightHiddenEnemy();

  // --- what the server shows
  void showBubbleTip(const Value& effect);
  void showRewardTip(const Value& reward);
  void showPerfectFinishAni(const Value& effect);
  void showCompleteDpTask(const Value& find);
  void showPicked(const Value& picked);
  void showCurrencyAnim(Vec2 from, const Reward& goods);

  // --- the end of the run
  void checkPendingSweep();
  void showMythLose();
  void finishWon();
  void leave();
  void showHint();
  void notifyGuide();

  MythSystem& _system = get<MythSystem>();
  MythGame& _game = _system.getMythGame();
  OpenMythMain _data;
  GridLayer* _layer = nullptr;
  MythPlayerInfoWidget* _info = nullptr;
  TopInfoWidget* _top = nullptr;
};

}  // namespace qel
