#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "protocol/minigame.h"
#include "qel/gameplay/minigame/model/MiniGameState.h"
#include "server/core/Server.h"

namespace qel {

/// A play that somebody reports, and what the server knows of it.
struct MiniGameReport {
  PlayerData& player;
  // The report's parameters, as the client sent them.
  const Value& params;
  // How long the play has taken by the server's clock.
  double seconds = 0;
  // The game's row of "ClubGame", or its "ActivityConfig"
  const Value& settings;
  // The path of the game in the player's data, with a dot at the end.
  std::string path;
};

/// Plays, results and prizes of the Fairground: begins each play, accepts only results that are possible in the time
/// played, counts them, and pays. That is the same for games that are always there and for those that visit. Each game
/// registers what differs:
///
///   server.get<MiniGames>().add(MiniGameType::kProposal, {.score = [](const MiniGameReport& play) { ... }});
class MiniGames {
 public:
  struct Game {
    /// Works the score out from a report; empty for an impossible report. Without this function the score is the
    /// report's "score".
    std::function<std::optional<int>(const MiniGameReport& play)> score = {};
    /// What was picked up during the play. Paid in addition to the prize for the score.
    std::function<Amounts(const MiniGameReport& play)> picks = {};
    /// What was picked up is paid only with a prize for the score.
    bool picksNeedPrize = false;
    /// A row of "Reward" that is won without any limit; "" for none.
    std::function<std::string(const MiniGameReport& play)> bonus = {};
    /// Runs when a result was counted, and stores what the game keeps besides its scores.
    std::function<void(const MiniGameReport& play, int score)> counted = {};
    /// How many of the day's prizes one play uses up. Above 1, each step of "ScoreReward" has a "single", too.
    int prizes = 1;
  };

  explicit MiniGames(Server& server);
  void add(std::string_view type, Game game) { _games.insert_or_assign(std::string(type), std::move(game)); }

  /// Begins a play: {seed, free}. One play is open at a time. A play that was cut off can be begun again for free, with
  /// the same seed, once a day for each game.
  AnswerTo<protocol::minigame::BegunGame> start(PlayerData& player, const std::string& id);
  /// Ends the play that is open: a report counts once.
  AnswerTo<protocol::minigame::PlayedGame> finish(PlayerData& player, const std::string& id, const Value& params);
  /// Sells the player one more play.
  Answer buy(PlayerData& player, const std::string& id);
  /// Pays for a score that was not played: a play is used, the sums of day and week grow, and no record changes.
  Answer sweep(PlayerData& player, const std::string& id, int score);

  /// The score of a report; empty for an impossible report.
  std::optional<int> scoreOf(const std::string& type, const MiniGameReport& play) const;

  /// How many plays still have a prize today: three for all games together, and those that were bought.
  int prizesLeft(PlayerData& player) const;
  /// Updates what the client shows of prizes that are left. Call it when a limit has changed.
  void showLimits(PlayerData& player);

 private:
  struct OpenPlay;
  const Game& gameOf(const std::string& type) const;
  std::optional<OpenPlay> openPlay(PlayerData& player) const;
  Amounts pay(PlayerData& player, const MiniGameState& state, const Amounts& picks, int score);
  void usePlay(PlayerData& player, const MiniGameState& state);
  void count(PlayerData& player, const MiniGameState& state, int score, double seconds);
  void beginDay(PlayerData& player);

  std::map<std::string, Game, std::less<>> _games;
  // For players whose last report was impossible: the time at which that play began, by role id. The play is lost.
  std::map<std::string, std::int64_t> _refused;
};

/// The goods in rows of "Reward". `rewards` is {id of the row: how many times}, as games report what was picked up.
Amounts contentOf(World& world, const Value& rewards);

/// The value by which rankings are sorted: the score, and a fraction that is higher for a quicker play.
double rankingValue(double score, double seconds);

/// The Monday on which the current rankings of clubs began, as the number of its game day.
std::int64_t rankingMonday(World& world);

}  // namespace qel
