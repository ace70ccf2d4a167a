#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/Scheduler.h"
#include "qel/base/BaseWidget.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/minigame/model/MiniGamePlay.h"

namespace qel {

/// Leads a game of the Fairground from "Ready?" to the card and once more: it asks the server for a play, steps it with
/// every frame, lets the player rest, reports how it ended, and shows what that brought. A game's screen binds it to
/// its view, whose "btn_pause" it takes, and brings rules and pictures:
///
///   _host = &bindWidget<MiniGameHost>(view(), {
///       .game = "ClubGame_Jump",
///       .build = [this](int seed) -> MiniGamePlay& { return build(seed); },
///       .show = [this](float seconds) { show(seconds); }});
///   _host->begin();
///
/// A play ends once, however it ends: by its rules, because the player leaves, or with the screen.
class MiniGameHost : public BaseWidget {
 public:
  struct Data {
    std::string game;  // a row of "ClubGame", or of "Activity"
    /// A fresh field, standing still. The screen keeps the play until the next one.
    std::function<MiniGamePlay&(int seed)> build;
    /// The play has moved on: puts everything where it is now. Also once before it begins.
    std::function<void(float seconds)> show;
    /// It stands still, or goes on: for sounds and actions. May be left out.
    std::function<void(bool paused)> pause = {};
    /// What there is to see between the end and the card; calls `then` when that is over. May be left out.
    std::function<void(std::function<void()> then)> finale = {};
    /// What was won so far, for whoever thinks of leaving. May be left out.
    std::function<Amounts()> gathered = {};
    /// The card is closed, or no play could begin. Without it the screen goes.
    std::function<void()> idle = {};
  };
  MiniGameHost(Client& client, Node& view, Data data);
  ~MiniGameHost() override;

  /// Asks for a play, and begins it. Nothing while one is under way.
  void begin();
  /// Holds the play and asks whether to go on. Nothing unless it runs.
  void pause();
  /// Ends the play as it stands.
  void leave();

  enum class State { kIdle, kAsking, kReady, kPlaying, kPaused, kFinale, kReporting, kCard };
  State state() const { return _state; }
  bool isPlaying() const { return _state == State::kPlaying; }
  /// Runs only while the play does: for whatever a screen times itself.
  Scheduler& scheduler() { return _scheduler; }

 private:
  void start(const Value& answer);
  void step(float seconds);
  void resume();
  void end();
  void report();
  void showCard(const Value& result);
  void goIdle();

  Data _data;
  State _state = State::kIdle;
  MiniGamePlay* _play = nullptr;
  Scheduler _scheduler;
  Node* _ready = nullptr;
  float _waits = 0;  // of "Ready?", and of the still second after a pause
};

}  // namespace qel
