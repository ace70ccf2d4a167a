#pragma once

#include <memory>
#include <string>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/battle/view/BattleBubbles.h"
#include "qel/battle/view/BattleClock.h"
#include "qel/battle/view/BattleHand.h"
#include "qel/battle/view/BattleHud.h"
#include "qel/battle/view/BattleInterpreter.h"
#include "qel/battle/view/BattleShow.h"
#include "qel/battle/view/LessonModel.h"
#include "qel/battle/view/Patience.h"
#include "qel/battle/view/Prompter.h"
#include "qel/battle/view/api.h"

namespace qel {

class BattleTrainingLayer;

/// The screen of a battle: it plays the record, frame by frame, hands the player's wishes to the battle, and tells
/// whatever stands on it how long a moment lasts and what has changed. It decides nothing about the fight: what holds
/// by the rules it asks BattleModel, BattleControls and Patience.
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
  /// The stage stands, nobody has entered yet. The battle waits for `begin`.
  virtual void prelude(std::function<void()> begin) { begin(); }
  /// An event of the record, before anybody else sees it. True keeps it from the others.
  virtual bool showOwn(const Timeline& /*line*/, const RecordedEvent& /*event*/) { return false; }
  /// After every frame: milliseconds of the battle that went by.
  virtual void advanceOwn(double /*milliseconds*/) {}
  /// The last picture stands. The result shows after `done`.
  virtual void postlude(const BattleEnd& /*end*/, std::function<void()> done) { done(); }
  /// Everything that the player does goes through here.
  virtual Outcome send(BattleInput input);
  /// Milliseconds from a tap until it counts. The combo's bar runs ahead by them.
  virtual double ahead() const { return 0; }

  /// Plays all there is without showing it: everything stands as it does by then.
  void catchUp();
  /// What the battle makes of something that was sent, when it says so later.
  void answered(const BattleInput& input, const Outcome& outcome) { _hand->answered(input, outcome); }

  const BattlePlay& play() const { return _play; }

 private:
  const BattlePlayerModel& own() const { return *model().player(_play.player); }
  /// Nobody plays here: it is a record.
  bool passive() const { return !_play.session; }
  std::string_view whyPassive() const;
  /// Somebody else plays it, too, and time belongs to both.
  bool isLive() const { return _play.director != nullptr; }
  bool byHand() const { return !passive() && !_auto && !_lesson.teaches(); }
  /// Newcomers have enough to look at: recipes begin when nobody has to be reminded of playing.
  bool isFirstSteps() const { return _play.options.reminder.wait > 0; }
  bool waits() const { return _patience && (_patience->waits(_hand->doing()) || holdsOffer()); }
  /// The player may interrupt the rivals, and everybody waits for the answer.
  bool holdsOffer() const { return _patience && _patience->isByHand() && _prompter->holdsOffer(); }
  std::string nameOf(const BattlePlayerModel& player) const;
  std::string rivalTitle() const;
  /// A note about the fight itself: toasts would lie over the fighters.
  void say(std::string_view key, const Value& params = {}) { _prompter->say(key, params); }

  // --- getting ready
  bool prepare();
  void build();
  void begin();
  void buildStage();
  void buildHand();
  void buildSigns();
  BattleShow::Stage stageOfShow();

  // --- every frame
  void watch();
  void frame(float seconds);
  /// Answers how many milliseconds of the battle went by.
  double passTime(float seconds);
  void read(int frame);
  void show(const Timeline& line, const RecordedEvent& event, bool known);
  void explainEnd(const RecordedEvent& event);
  /// What guided battles tell of the screen itself; false for what others have to see to.
  bool guide(const RecordedEvent& event);
  void introduceAuto();
  void refresh(float seconds = 0);
  Prompter::Moment moment() const;
  /// While somebody else speaks, nobody on the stage moves or speaks.
  void hold(bool held);

  // --- what the player does
  void onDone();
  void onAuto();
  void setAuto(bool on);
  void onPause();
  void askToLeave();
  void onSkip();

  // --- the end
  void over(float lastPicture);
  BattleEnd end() const;
  void showEnd();

  BattlePlay _play;
  enum class Act : std::uint8_t { Prelude, Fight, Postlude } _act = Act::Prelude;

  // The record, and its time. Patience is null where time goes on by itself: in records and live fights.
  std::unique_ptr<BattleDirector> _director;
  std::unique_ptr<BattleClock> _clock;
  std::unique_ptr<BattleInterpreter> _interpreter;
  std::unique_ptr<Patience> _patience;
  Connection _watching;

  // What happens on the stage. None of it stands where there was no battle to show.
  BattleGroundLayer* _ground = nullptr;
  BattleScreenEffectLayer* _screen = nullptr;
  std::unique_ptr<BattleBubbles> _bubbles;
  std::unique_ptr<BattleShow> _show;

  // What the player does, and reads.
  std::unique_ptr<BattleHand> _hand;
  std::unique_ptr<Prompter> _prompter;
  BattleHud* _hud = nullptr;
  bool _auto = false;

  // Whoever speaks meanwhile: lessons, stories, and a reminder for newcomers.
  LessonModel _lesson;
  BattleTrainingLayer* _training = nullptr;
  BattleOperationReminder _reminder;
  int _pauses = 0;
  // A script has come to what the player may do.
  bool _hasCued = false;
  Signal<const Timeline&, const RecordedEvent&> _told;
  Signal<const RecordedEvent&> _guided;
};

}  // namespace qel
