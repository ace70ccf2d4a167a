#pragma once

#include <functional>
#include <string>
#include <vector>

#include "qel/base/BaseWidget.h"
#include "qel/gameplay/minigame/model/MiniGamePlay.h"
#include "qel/gameplay/minigame/view/MiniGamePopups.h"

namespace qel {

class Label;

/// Leads a game of the Fairground from "Ready?" to the card and once more: it asks the server for a play, steps it with
/// every frame, lets the player rest, reports how it ended, and shows what that brought. A game's screen binds it to
/// its view, whose pause button it takes, and brings rules and pictures:
///
///   _host = &bindWidget<MiniGameHost>(view(), {
///       .game = "ClubGame_Jump",
///       .build = [this](int seed) -> MiniGamePlay& { return build(seed); },
///       .show = [this](float seconds) { show(seconds); }});
///   _host->enter(data.begin);
///
/// A play ends once, by its rules or because the player leaves. One that is cut off, by a closed game or another
/// screen, waits on the server for its second try.
class MiniGameHost : public BaseWidget {
 public:
  struct Data {
    /// A row of "ClubGame", or of "Activity"; "" for a game on the way of the campaign.
    std::string game;
    /// A fresh field, standing still. The screen keeps the play until the next one.
    std::function<MiniGamePlay&(int seed)> build;
    /// The play has moved on: puts everything where it is now. Also once before it begins.
    std::function<void(float seconds)> show;
    MiniGamePhoto photo = {};
    /// What there is to see between the end and the card; calls `then` when that is over.
    std::function<void(std::function<void()> then)> finale = {};
    /// Hands in the report; left out, it goes the way of its kind. `answered` runs also when nothing has come.
    std::function<void(Value report, std::function<void(const Value& answer)> answered)> send = {};
    /// Stars to be told on the card.
    std::function<std::vector<MiniGameStar>()> stars = {};
    /// What whoever thinks of leaving is asked, and what was won so far.
    std::function<MiniGameInterval()> interval = {};
    /// The card is closed, or no play could begin. Without it the screen goes.
    std::function<void()> idle = {};
    const Popup<MiniGameCard, MiniGameAgain>* card = &kMiniGameResultView;
    // Null for a screen that ends plays in a way of its own.
    const char* pauseButton = "btn_pause";
    /// Of a game on the way of the campaign. It has no prizes of the Fairground, and as many plays as one likes.
    std::string pointId = {};
  };
  MiniGameHost(Client& client, Node& view, Data data);

  /// True once for each player and game: then its rules show by themselves.
  static bool isNew(Client& client, const std::string& game);
  /// Begins at once, or shows the rules first: to whoever is here for the first time. Who came without asking for a
  /// play finds the rules, too, or the screen's start view if it has one.
  void enter(bool begins);
  /// Asks for a play, and begins it. Nothing while one is under way. Whoever stands at a game's start view with none
  /// left today is offered another one.
  void begin();
  /// Holds the play and asks whether to go on. Nothing unless it runs.
  void pause();
  /// Ends the play as it stands.
  void leave();
  /// The card of a play, or of what the server has played in the player's place: {score, reward, best, record}.
  void showCard(const Value& result, bool isWin);

  enum class State { kIdle, kAsking, kReady, kPlaying, kPaused, kFinale, kReporting };
  State state() const { return _state; }
  const std::string& game() const { return _data.game; }
  bool isPlaying() const { return _state == State::kPlaying; }
  /// Nothing is under way, nor does a card lie open that tells how it went: the screen may go.
  bool isFree() const { return _state == State::kIdle && !_tells; }

 private:
  void start(const Value& play);
  void step(float seconds);
  void hold();
  void waitReady(float seconds);
  void end();
  void report();
  void reported(const Value& answer);
  void goIdle();
  void leaveScreen();
  void say(std::string_view key);

  Data _data;
  State _state = State::kIdle;
  MiniGamePlay* _play = nullptr;
  Label& _word;
  // of "Ready?", and since the report went out.
  float _waits = 0;
  // Whether to go on.
  bool _asks = false;
  // The card of a play is open.
  bool _tells = false;
};

}  // namespace qel
