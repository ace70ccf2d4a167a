#pragma once

#include <memory>
#include <optional>
#include <string>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/battle/view/BattleClock.h"
#include "qel/battle/view/BattleInterpreter.h"
#include "qel/battle/view/BattleOpLayer.h"
#include "qel/battle/view/BattleShow.h"
#include "qel/battle/view/api.h"

namespace qel {

/// The screen of a battle. It plays the record, frame by frame, and hands the player's wishes to the battle; between
/// the two it knows nothing of the rules.
class BattleMainMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;

  void enterWithData(const BattlePlay& play);
  void adjustLayout(const ViewFrame& frame) override;
  void didFinishLaunching() override;
  std::string getBackdrop() const override { return {}; }
  std::string getMusicId() const override { return _play.options.music; }
  void onBack() override { onPause(); }
  void willBeCovered() override { _clock->setPaused(true); }
  void resumeWithData(const Payload& result) override;

  const BattleModel& model() const { return _interpreter->model(); }

 protected:
  /// An operation of the player. The answer comes at once; lessons look at it on its way.
  virtual Outcome sendMessage(BattleInput input);

 private:
  struct Wish {
    BattleInput input;
    double until;
  };
  bool prepare();
  void build();
  BattleShow::Stage stageOfShow();
  BattleOpLayer::Listener listener();
  void frame(float seconds);
  void refresh();
  void refreshCombo(const BattlePlayerModel* acting);

  const BattlePlayerModel& own() const;
  const BattlePlayerModel* rival() const;
  bool passive() const { return !_play.session; }

  // --- what the player does
  void playCard(const std::string& role, const std::string& card, std::optional<Vec2> dropped);
  void playUnique(const std::string& role);
  void ask(BattleInput input);
  void answered(const BattleInput& input, const Outcome& outcome);
  void tapRole(const std::string& role);
  void playAnyCard();
  void callHero(HeroCardWidget& hero, int cell);

  void onSpeed();
  void onAuto();
  void onPause();
  void onSkip();
  void setAuto(bool on);
  void setPaused(bool paused);
  void over();
  void showEnd();
  void keepRecord();

  BattlePlay _play;
  std::unique_ptr<BattleDirector> _director;
  std::unique_ptr<BattleClock> _clock;
  std::unique_ptr<BattleInterpreter> _interpreter;
  std::unique_ptr<BattleShow> _show;
  BattleGroundLayer* _ground = nullptr;
  BattleOpLayer* _op = nullptr;
  BattleScreenEffectLayer* _screen = nullptr;
  std::optional<Wish> _wish;
  bool _running = false;
  bool _auto = false;
  bool _over = false;
  int _shownCombo = 0;
};

}  // namespace qel
