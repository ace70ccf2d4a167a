#pragma once

#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "common/Random.h"
#include "qel/gameplay/minigame/model/MiniGamePlay.h"
#include "qel/gameplay/minigame/model/proposal/ProposalEnemyGroup.h"

namespace qel {

/// The rules of Bouquets: the audience throws flowers and some cabbages on the stage, and the player catches flowers
/// with taps. Twelve flowers in a row light all footlights. Then "full love" begins: for a while everything counts
/// twice.
class ProposalGame : public MiniGamePlay {
 public:
  static constexpr int kColumns = 4, kRows = 3;
  /// A thing that was thrown and can be caught.
  struct Bubble {
    int number = 0;
    std::string id;
    // Its cell of the field, from 0, row by row from the lower left.
    int place = 0;
    double shiftX = 0, shiftY = 0;
    // Seconds since the thing was thrown, and how many seconds it stays.
    double age = 0, stay = 0;
  };
  /// What a tap brought.
  struct Catch {
    std::string id;
    // Less than 0 for a cabbage.
    int charm = 0;
    // Seconds that the catch adds to the play.
    int time = 0;
  };

  ProposalGame(ConfigReader& config, int seed);

  /// Catches the thing with this number. Empty when it has gone.
  std::optional<Catch> tap(int number);

  const std::vector<Bubble>& bubbles() const { return _bubbles; }
  /// The ids of the caught things, in order. The server works out the score from them.
  const std::vector<std::string>& getClickedList() const { return _clicked; }
  int getCharm() const { return _charm; }
  int getScore() const override { return _charm; }
  Value report() const override;
  /// Whole seconds left of the play, and of full love.
  int getTimeLeft() const;
  int getFullLoveTimeLeft() const;
  bool isFullLove() const { return _loveLeft > 0; }
  /// How many footlights burn: the flowers that were caught in a row. `footlights()` is how many there are.
  int lit() const { return _litFootlights; }
  int footlights() const;

  /// The highest score that the caught things can have brought: as if all were caught during full love.
  static int mostCharm(ConfigReader& config, const Value& bubbles);

 private:
  void tick() override;
  void throwNext();
  void nextGroup();
  void startFullLove();
  /// The id by which a thing is shown and counted now: during full love a cabbage becomes a daisy.
  std::string currentId(const std::string& id) const;

  ConfigReader& _config;
  const Value& _play;
  Random _random;
  std::optional<ProposalEnemyGroup> _group;
  // The next thing of the group, from 1.
  int _next = 1;
  // Seconds until the next thing is thrown.
  double _wait = 0;
  // Seconds since the play began, until it ends, and until full love ends.
  double _elapsed = 0;
  double _timeLeft;
  double _loveLeft = 0;
  int _litFootlights = 0;
  int _charm = 0;
  int _thrown = 0;
  std::vector<Bubble> _bubbles;
  std::vector<std::string> _clicked;
};

}  // namespace qel
