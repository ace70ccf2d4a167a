#pragma once

#include <memory>
#include <optional>
#include <set>
#include <string>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/battle/view/BattleBubbles.h"
#include "qel/battle/view/BattleClock.h"
#include "qel/battle/view/BattleControls.h"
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

/// The screen of a battle: it plays the record, frame by frame, hands the player's wishes to the battle, and leads
/// whatever stands on it. What holds by the rules it asks BattleModel, BattleControls and Patience.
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
  BattleGroundLayer& ground() { return *_ground; }
  BattleOpLayer& op() { return *_op; }
  BattleScreenEffectLayer& effects() { return *_screen; }

 private:
  bool prepare();
  void watch();
  void read(int frame);
  void build();
  void bindButtons();
  BattleShow::Stage stageOfShow();
  /// Newcomers have enough to look at: recipes begin when nobody has to be reminded of playing.
  bool isFirstSteps() const { return _play.options.reminder.wait > 0; }
  /// Once a fight, until the server keeps it.
  bool isNewCombo(int recipe);
  void explainEnd(const RecordedEvent& event);
  void introduceAuto();
  void frame(float seconds);
  void show(const Timeline& line, const RecordedEvent& event, bool known);
  /// While somebody else speaks, nobody on the stage moves or speaks.
  void hold(bool held);
  /// What guided battles tell of the screen itself; false for what others have to see to.
  bool guide(const RecordedEvent& event);
  void refresh(float seconds = 0);
  std::string nameOf(const BattlePlayerModel& player) const;
  std::string rivalTitle() const;

  const BattlePlayerModel& own() const { return *model().player(_play.player); }
  /// Nobody plays here: it is a record.
  bool passive() const { return !_play.session; }
  /// Somebody else plays it, too, and time belongs to both.
  bool isLive() const { return _play.director != nullptr; }
  bool byHand() const { return !passive() && !_auto && !_lesson.teaches(); }
  bool waits() const { return _patience && _patience->waits(_hand->doing()); }
  /// A note about the fight itself: toasts would lie over the fighters.
  void say(std::string_view key, const Value& params = {}) { _prompter->say(key, params); }
  Prompter::Moment moment() const;

  void onDone();
  void onSpeed();
  void onAuto();
  void setAuto(bool on);
  void onPause();
  void askToLeave();
  void onSkip();
  void refreshSkip(float seconds);
  void over(float lastPicture);
  /// For results that tell of it.
  void remember();
  BattleEnd end() const;
  void showEnd();

  BattlePlay _play;
  std::unique_ptr<BattleDirector> _director;
  std::unique_ptr<BattleClock> _clock;
  std::unique_ptr<BattleInterpreter> _interpreter;
  // What happens, until the player has seen enough.
  Connection _watching;
  LessonModel _lesson;
  BattleOperationReminder _reminder;

  BattleGroundLayer* _ground = nullptr;
  BattleOpLayer* _op = nullptr;
  // Over the cards, while a lesson shows something else.
  Node* _closed = nullptr;
  BattleScreenEffectLayer* _screen = nullptr;
  BattleTrainingLayer* _training = nullptr;
  BattleHud* _hud = nullptr;
  std::unique_ptr<Prompter> _prompter;
  std::unique_ptr<BattleHand> _hand;
  // Null where time goes on by itself: in records and live fights.
  std::unique_ptr<Patience> _patience;
  std::unique_ptr<BattleBubbles> _bubbles;
  std::unique_ptr<BattleShow> _show;

  // That were told as new in this fight.
  std::set<int> _newCombos;
  enum class Act : std::uint8_t { Prelude, Fight, Postlude } _act = Act::Prelude;
  int _pauses = 0;
  bool _auto = false;
  // Its button still has to show itself.
  bool _autoIsNew = false;
  // A script has come to what the player may do.
  bool _asked = false;
  // It waits, or has just waited, for a tap.
  bool _prompted = false;
  // Seconds
  double _skipWait = 0;
  // Events that were reported already.
  std::set<std::string> _unknown;
  Signal<const Timeline&, const RecordedEvent&> _told;
  Signal<const RecordedEvent&> _guided;
};

}  // namespace qel
