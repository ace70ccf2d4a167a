#pragma once

#include <functional>
#include <string>
#include <utility>

#include "qel/base/Actor.h"
#include "qel/battle/view/ServerFight.h"
#include "qel/gameplay/home/api.h"
#include "qel/gameplay/practice/model/StagePractices.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

class BattleScreen;
struct BattleEnd;

/// Begins lessons, shows their results, and leads back to the screen where the lesson was chosen.
class StagePracticeSystem : public Actor {
 public:
  explicit StagePracticeSystem(Client& client);

  StagePractices& practices() const { return world().get<StagePractices>(); }
  /// Asks the server to open the lessons that the player's new level allows. After a won fight the server opens them by
  /// itself.
  void checkHasNewOpen();
  /// Begins a lesson. `refused` is called when the lesson doesn't begin after all.
  void requestEnter(const std::string& pointId, std::function<void()> refused = {});
  /// Takes the reward for all stars if `fullStars` is true, else the one for the first success.
  void requestReward(const std::string& pointId, bool fullStars, std::function<void(const Rewards&)> done);
  /// Loads who was quickest in a lesson, then calls `done`.
  void requestBest(const std::string& pointId, std::function<void()> done);

  /// Where the back button of the practice screen leads. The system remembers it, because after a lesson no other
  /// screen is open any more.
  void setBackRoute(Route backRoute) { _backRoute = std::move(backRoute); }
  const Route& backRoute() const { return _backRoute; }

 private:
  void begin(const std::string& pointId, const Value& battle);
  /// Whether a lesson begins with its explanations. Some lessons do so only once.
  bool beginsWithGuidance(const StagePracticePoint& point);
  void showResult(const std::string& pointId, const BattleEnd& end);
  void showGuidance(const std::string& pointId);
  /// The screen of the running lesson; null once the player has left it, in whatever way.
  BattleScreen* lessonScreen() const;

  Route _backRoute = Route::to(kHomeView);
  ServerFight _fight;
  // Hands out the screen of the running lesson, or does nothing once the screen is gone.
  std::function<void(BattleScreen*& found)> _findLessonScreen;
};

}  // namespace qel
