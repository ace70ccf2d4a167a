#pragma once

#include <functional>
#include <string>
#include <vector>

#include "qel/base/BaseWidget.h"
#include "qel/gameplay/minigame/model/MiniGamePlay.h"
#include "qel/gameplay/minigame/view/MiniGamePopups.h"

namespace qel {

class Label;

/// Runs the plays of a Fairground game, from "Ready?" to the result card: asks the server for a play, steps it with
/// every frame, pauses it, reports the result and shows the rewards. A game's screen binds the host to its view, and
/// supplies the rules and the drawing:
///
///   _host = &bindWidget<MiniGameHost>(view(), {
///       .game = "ClubGame_Jump",
///       .makePlay = [this](int seed) -> MiniGamePlay& { return makePlay(seed); },
///       .show = [this](float seconds) { show(seconds); }});
///   _host->enter(data.begin);
///
/// A play ends by its rules or because the player leaves, and is then reported. A play that is cut off, by a closed app
/// or another screen, can be begun again later.
class MiniGameHost : public BaseWidget {
 public:
  struct Data {
    /// A row of "ClubGame", or of "Activity"; "" for a game at a point of the campaign.
    std::string game;
    /// Makes a new play and resets the screen for it. The screen owns the play until the next one.
    std::function<MiniGamePlay&(int seed)> makePlay;
    /// Draws the play after `seconds` have passed. Also called once before it begins, with 0.
    std::function<void(float seconds)> show;
    MiniGamePhoto photo = {};
    /// Shows how a play ends, before the result card opens. Has to call `then` afterwards.
    std::function<void(std::function<void()> then)> finale = {};
    /// Sends the report, for games that have a request of their own. Calls `answered` also when no answer comes.
    std::function<void(Value report, std::function<void(const Value& answer)> answered)> send = {};
    /// Stars to show on the result card.
    std::function<std::vector<MiniGameStar>()> stars = {};
    /// The texts of the pause popup, and what was won so far.
    std::function<MiniGamePause()> pause = {};
    /// Called when the result card is closed or no play could begin. Without this function the screen closes then.
    std::function<void()> idle = {};
    const Popup<MiniGameCard, MiniGameAgain>* card = &kMiniGameResultView;
    // Null for a screen without a pause button.
    const char* pauseButton = "btn_pause";
    /// The point of the campaign where the game is played; "" elsewhere. There the game pays no prizes of the
    /// Fairground and can be played without a limit.
    std::string pointId = {};
  };
  MiniGameHost(Client& client, Node& view, Data data);

  /// Notes that the player has seen the game's rules. Returns true at the first call for each player and game, when the
  /// rules should open by themselves.
  static bool markRulesSeen(Client& client, const std::string& game);
  /// Call this when the screen opens. A player who is here for the first time sees the rules. Otherwise a play begins
  /// at once if `begins`; if not, the start view opens (`Data::idle`), or the rules when there is none.
  void enter(bool begins);
  /// Asks the server for a play and begins it. Does nothing while one is under way. In a game with a start view, a
  /// player without plays left is offered another one.
  void begin();
  /// Pauses a running play and opens the pause popup, which asks whether to go on.
  void pause();
  /// Ends the play and reports the result that it has by now.
  void leave();
  /// Shows the result card of a play, also of one that the server has played for the player. `result` is {score,
  /// reward, best, record}.
  void showCard(const Value& result, bool isWin);

  enum class State { kIdle, kAsking, kReady, kPlaying, kPaused, kFinale, kReporting };
  State state() const { return _state; }
  const std::string& game() const { return _data.game; }
  bool isPlaying() const { return _state == State::kPlaying; }
  /// No play is under way and no result card is open, so the screen may close.
  bool isFree() const { return _state == State::kIdle && !_isCardOpen; }

 private:
  void start(const Value& play);
  void step(float seconds);
  /// The play stands still until no popup and no other screen covers it.
  void stopTime();
  void waitReady(float seconds);
  void end();
  void report();
  void reported(const Value& answer);
  void goIdle();
  void leaveScreen();
  /// Shows a text over the field; "" hides it.
  void showWord(std::string_view key);

  Data _data;
  State _state = State::kIdle;
  MiniGamePlay* _play = nullptr;
  Label& _word;
  // Seconds left of "Ready?", or seconds since the report was sent.
  float _waits = 0;
  // The pause popup is open.
  bool _isPauseOpen = false;
  // The result card is open.
  bool _isCardOpen = false;
};

}  // namespace qel
