#pragma once

#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "common/Random.h"
#include "qel/gameplay/minigame/model/MiniGamePlay.h"
#include "qel/gameplay/minigame/model/proposal/ProposalEnemyGroup.h"

namespace qel {

/// Bouquets: after the show the house throws flowers, and some cabbages. Catching twelve flowers in a row lights all
/// footlights, and for a while everything counts twice.
class ProposalGame : public MiniGamePlay {
 public:
  static constexpr int kColumns = 4, kRows = 3;
  /// Something in the air above the stage.
  struct Bubble {
    int number = 0;
    std::string id;
    // From 0, row by row from the lower left.
    int place = 0;
    double shiftX = 0, shiftY = 0;
    // Seconds
    double age = 0, stay = 0;
  };
  /// What a tap brought.
  struct Catch {
    std::string id;
    // Less than 0 for a cabbage.
    int charm = 0;
    // Seconds won
    int time = 0;
  };

  ProposalGame(ConfigReader& config, int seed);

  std::optional<Catch> tap(int number);

  const std::vector<Bubble>& bubbles() const { return _bubbles; }
  /// What was tapped, in order: the server counts it again.
  const std::vector<std::string>& getClickedList() const { return _clicked; }
  int getCharm() const { return _charm; }
  int getScore() const override { return _charm; }
  Value report() const override;
  /// Whole seconds.
  int getTimeLeft() const;
  int getFullLoveTimeLeft() const;
  bool isFullLove() const { return _loveLeft > 0; }
  /// Footlights that burn, of `footlights()`.
  int lit() const { return _lit; }
  int footlights() const;

  /// The most that a list of catches can have brought, with all of them in full light.
  static int mostCharm(ConfigReader& config, const Value& bubbles);

 private:
  void tick() override;
  void throwNext();
  void nextGroup();
  void startFullLove();
  /// In full light a cabbage is a daisy.
  std::string inThisLight(const std::string& id) const;

  ConfigReader& _config;
  const Value& _play;
  Random _random;
  std::optional<ProposalEnemyGroup> _group;
  // Place in the group.
  int _next = 1;
  // Until the next thing.
  double _wait = 0;
  double _elapsed = 0;
  double _timeLeft;
  double _loveLeft = 0;
  int _lit = 0;
  int _charm = 0;
  int _thrown = 0;
  std::vector<Bubble> _bubbles;
  std::vector<std::string> _clicked;
};

}  // namespace qel
