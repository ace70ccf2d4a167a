#pragma once

#include <memory>
#include <string>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/battle/view/BattleBubbles.h"
#include "qel/battle/view/BattleClock.h"
#include "qel/battle/view/BattleHand.h"
#include "qel/battle/view/BattleHud.h"
#include "qel/battle/view/BattleInterpreter.h"
#include "qel/battle/view/BattlePacing.h"
#include "qel/battle/view/BattleShow.h"
#include "qel/battle/view/LessonModel.h"
#include "qel/battle/view/Prompter.h"
#include "qel/battle/view/api.h"

namespace qel {

class BattleTrainingLayer;

/// The screen of a battle: plays the record frame by frame, passes the player's operations on to the battle, and
/// updates everything on the screen. It decides nothing about the fight: for the rules it asks BattleModel,
/// BattleControls and BattlePacing.
///
/// A mode with steps of its own derives from it, overrides the steps, and is opened with its own key:
///
///   class LadderBattleMediator : public BattleMainMediator {
///    public:
///     using BattleMainMediator::BattleMainMediator;
///
///    protected:
///     void prelude(std::function<void()> begin) override { popup(kVersusView, {...}, [=](const None&) { begin(); }); }
///   };
///   views.add<LadderBattleMediator>(kLadderBattle, "asset/ui/BattleMainView.csb", {.point = "M01P04"});
///   playBattle(client(), std::move(play), kLadderBattle);
class BattleMainMediator : public QelAreaViewMediator, public BattleScreen {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;

  void enterWithData(const BattlePlay& play);
  void adjustLayout(const ViewFrame& frame) override;
  void didFinishLaunching() override;
  std::string getBackdrop() const override { return {}; }
  std::string getMusicId() const override { return _play.options.music; }
  void onBack() override { onPause(); }
  void willBeCovered() override { pause(); }
  void resumeWithData(const Payload&) override { resume(); }

  // --- for stories, tutorials and lessons
  const BattleModel& model() const override { return _interpreter->model(); }
  void pause(const Node* asked = nullptr) override;
  void resume() override;
  void setTouchEnabled(bool enabled) override;
  bool playsItself() const override { return _auto; }
  Node* find(std::string_view fighter, std::string_view control) override;
  Signal<const Timeline&, const RecordedEvent&>& told() override { return _told; }
  Signal<const RecordedEvent&>& guided() override { return _guided; }
  void leave() override;

 protected:
  // --- steps that a mode may have of its own
  /// The stage is built, and nobody has entered yet. The battle starts when `begin` is called.
  virtual void prelude(std::function<void()> begin) { begin(); }
  /// Gets every event of the record first. If it answers true, nobody else gets the event.
  virtual bool showOwn(const Timeline& /*line*/, const RecordedEvent& /*event*/) { return false; }
  virtual void afterEachFrame() {}
  /// The battle's last moments are over. The result shows when `done` is called.
  virtual void postlude(const BattleEnd& /*end*/, std::function<void()> done) { done(); }
  /// Everything that the player does goes through here.
  virtual Outcome send(BattleInput input);
  /// Milliseconds from a tap until it counts. The combo's bar runs ahead by them.
  virtual double ahead() const { return 0; }

  /// Plays all recorded frames without showing them, then shows the state in which they end.
  void catchUp();
  /// For modes whose battle answers later: shows the answer to an operation that was sent.
  void answered(const BattleInput& input, const Outcome& outcome) { _hand->answered(input, outcome); }

  const BattlePlay& play() const { return _play; }

 private:
  const BattlePlayerModel& own() const { return *model().player(_play.player); }
  /// A record is shown, so nobody plays.
  bool passive() const { return !_play.session; }
  std::string_view whyPassive() const;
  /// A fight against another player, in which time never stops for one of them.
  bool isLive() const { return _play.director != nullptr; }
  bool byHand() const { return !passive() && !_auto && !_lesson.teaches(); }
  /// The first fights of a newcomer, who is still reminded of playing. They explain no recipes.
  bool isFirstSteps() const { return _play.options.reminder.wait > 0; }
  bool waits() const { return _pacing && (_pacing->waits(_hand->doing()) || holdsOffer()); }
  /// The battle waits until the player has decided whether to interrupt the rival's combo.
  bool holdsOffer() const { return _pacing && _pacing->isByHand() && _prompter->holdsOffer(); }
  std::string nameOf(const BattlePlayerModel& player) const;
  std::string rivalTitle() const;
  /// Shows a text above the cards. A toast would cover the fighters.
  void say(std::string_view key, const Value& params = {}) { _prompter->say(key, params); }

  // --- getting ready
  bool prepare();
  void build();
  void begin();
  void buildStage();
  void buildHand();
  void buildSigns();
  BattleShow::Context contextOfShow();

  // --- every frame
  void watch();
  void frame(float seconds);
  void passTime(float seconds);
  void read(int frame);
  void show(const Timeline& line, const RecordedEvent& event, bool known);
  void explainEnd(const RecordedEvent& event);
  /// Carries out an event of the guide line that concerns the screen itself; false for any other.
  bool guide(const RecordedEvent& event);
  void introduceAuto();
  void refresh(float seconds = 0);
  Prompter::Moment moment() const;
  /// Stops everything on the stage while the battle is paused, for example for a story.
  void setStageStopped(bool stopped);

  // --- what the player does
  void onDone();
  void onAuto();
  void setAuto(bool on);
  void onPause();
  void askToLeave();
  void onSkip();

  // --- the end
  void endFight(float seconds);
  BattleEnd end() const;
  void showEnd();

  BattlePlay _play;
  enum class Step : std::uint8_t { Prelude, Fight, Postlude } _step = Step::Prelude;

  // The record, and its time. `_pacing` is null where time goes on by itself: in records and live fights.
  std::unique_ptr<BattleDirector> _director;
  std::unique_ptr<BattleClock> _clock;
  std::unique_ptr<BattleInterpreter> _interpreter;
  std::unique_ptr<BattlePacing> _pacing;
  Connection _watching;

  // The stage and what happens on it. All null if there was no battle to show.
  BattleGroundLayer* _ground = nullptr;
  BattleScreenEffectLayer* _screen = nullptr;
  std::unique_ptr<BattleBubbles> _bubbles;
  std::unique_ptr<BattleShow> _show;

  // The player's controls, and the texts around them.
  std::unique_ptr<BattleHand> _hand;
  std::unique_ptr<Prompter> _prompter;
  BattleHud* _hud = nullptr;
  bool _auto = false;

  // Lessons, the reminder for newcomers, and how many callers have paused the battle.
  LessonModel _lesson;
  BattleTrainingLayer* _training = nullptr;
  BattleOperationReminder _reminder;
  int _pauses = 0;
  // A scripted battle has asked the player for something already.
  bool _hasAsked = false;
  Signal<const Timeline&, const RecordedEvent&> _told;
  Signal<const RecordedEvent&> _guided;
};

}  // namespace qel
