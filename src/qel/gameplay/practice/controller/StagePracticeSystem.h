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

/// Begins lessons, shows their results, and leads back to the practice screen.
class StagePracticeSystem : public Actor {
 public:
  explicit StagePracticeSystem(Client& client);

  StagePractices& practices() const { return world().get<StagePractices>(); }
  /// Asks the server to open the lessons that the player's new level allows. After a won fight the server opens them by
  /// itself.
  void checkHasNewOpen();
  /// Begins a lesson. `refused` is called if the server or an unfinished fight prevents that.
  void requestEnter(const std::string& pointId, std::function<void()> refused = {});
  /// Claims a reward of a lesson: for all stars if `fullStars` is true, otherwise for passing the lesson.
  void requestReward(const std::string& pointId, bool fullStars, std::function<void(const Rewards&)> done);
  /// Loads which player has passed a lesson in the shortest time, and then calls `done`. If nobody has passed it yet,
  /// `done` isn't called.
  void requestBest(const std::string& pointId, std::function<void()> done);

  /// Sets where the back button of the practice screen leads. The system remembers that, because after a lesson no
  /// other screen is open any more.
  void setBackRoute(Route backRoute) { _backRoute = std::move(backRoute); }
  const Route& backRoute() const { return _backRoute; }

 private:
  void begin(const std::string& pointId, const Value& battle);
  /// Whether a lesson begins with its explanations. Some lessons do so only once.
  bool beginsWithGuidance(const StagePracticePoint& point);
  void showResult(const std::string& pointId, const BattleEnd& end);
  /// Pauses the lesson and shows its explanations.
  void showGuidance(const std::string& pointId);
  /// The battle screen of the running lesson; null when the player has left it.
  BattleScreen* lessonScreen() const;

  Route _backRoute = Route::to(kHomeView);
  ServerFight _fight;
  // Sets `found` to the screen of the running lesson. Does nothing once that screen is closed.
  std::function<void(BattleScreen*& found)> _findLessonScreen;
};

}  // namespace qel
