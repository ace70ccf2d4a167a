#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "protocol/minigame.h"
#include "qel/gameplay/minigame/model/MiniGameStall.h"
#include "server/core/Server.h"

namespace qel {

/// A play that somebody reports, and what the server knows of it.
struct MiniGameReport {
  PlayerData& player;
  // As the client sent them.
  const Value& params;
  // Since it began, by the server's clock.
  double seconds = 0;
  // The game's row of "ClubGame", or its "ActivityConfig"
  const Value& settings;
  // Where it keeps its data, with a dot behind.
  std::string path;
};

/// Plays, results and prizes of the Fairground: begins each play, believes only what is possible in the time played,
/// counts it, and pays. Games that are always there and those that visit go the same way. A game adds what is its own:
///
///   server.get<MiniGames>().add(MiniGameType::kProposal, {.score = [](const MiniGameReport& play) { ... }});
class MiniGames {
 public:
  struct Game {
    /// The score, worked out again from what was reported; nothing for what can't be. Left out, it is "score".
    std::function<std::optional<int>(const MiniGameReport& play)> score = {};
    /// Won on the way, beside the prize for the score.
    std::function<Amounts(const MiniGameReport& play)> picks = {};
    /// What was picked up is paid only with a prize for the score.
    bool picksNeedPrize = false;
    /// A row of "Reward" that is won beside all limits; "" for none.
    std::function<std::string(const MiniGameReport& play)> bonus = {};
    /// Writes down what the game keeps besides its scores.
    std::function<void(const MiniGameReport& play, int score)> counted = {};
    /// Of the day's prizes, how many one play takes. Each step of "ScoreReward" then has a "single", too.
    int prizes = 1;
  };

  explicit MiniGames(Server& server);
  void add(std::string_view type, Game game) { _games.insert_or_assign(std::string(type), std::move(game)); }

  /// {seed, free}. One play is open at a time. One that was cut off is begun again as it was, once a day and game.
  AnswerTo<protocol::minigame::BegunGame> start(PlayerData& player, const std::string& id);
  /// Ends the play that is open: a report counts once.
  AnswerTo<protocol::minigame::PlayedGame> finish(PlayerData& player, const std::string& id, const Value& params);
  /// One more play, for its price.
  Answer buy(PlayerData& player, const std::string& id);
  /// Pays for a score that was not played: a play is used, the sums of day and week grow, and no record changes.
  Answer sweep(PlayerData& player, const std::string& id, int score);

  /// What is to be believed of a report; nothing for one that can't be.
  std::optional<int> scoreOf(const std::string& type, const MiniGameReport& play) const;

  /// Three plays a day have a prize, whichever games they are of, and those that were bought.
  int prizesLeft(PlayerData& player) const;
  /// Tells the cards what is left to win, after a limit has changed.
  void showLimits(PlayerData& player);

 private:
  struct Open;
  const Game& gameOf(const std::string& type) const;
  std::optional<Open> open(PlayerData& player) const;
  Amounts pay(PlayerData& player, const MiniGameStall& stall, const Amounts& picks, int score);
  void usePlay(PlayerData& player, const MiniGameStall& stall);
  void count(PlayerData& player, const MiniGameStall& stall, int score, double seconds);
  void beginDay(PlayerData& player);

  std::map<std::string, Game, std::less<>> _games;
  // By role: a play whose report was not believed.
  std::map<std::string, std::int64_t> _spoiled;
};

/// What rows of "Reward" hold: {id: how many times}, as games report what was picked up.
Amounts contentOf(World& world, const Value& rewards);

/// By what boards order people: of equal scores the quicker play stands higher. The whole part is the score.
double boardValue(double score, double seconds);

/// The Monday on which the boards of clubs began, as the number of its game day.
std::int64_t boardMonday(World& world);

}  // namespace qel
