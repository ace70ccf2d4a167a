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

/// Leads through rehearsals: into a lesson, through it, and back to the hall where it was chosen.
class StagePracticeSystem : public Actor {
 public:
  explicit StagePracticeSystem(Client& client);

  StagePractices& practices() const { return world().get<StagePractices>(); }
  /// Lessons that a new level has opened: the server writes them down. After a won fight it does so by itself.
  void checkHasNewOpen();
  /// `refused` runs when it does not begin after all.
  void requestEnter(const std::string& pointId, std::function<void()> refused = {});
  /// The reward for the first success, or for all stars.
  void requestReward(const std::string& pointId, bool fullStars, std::function<void(const Rewards&)> done);
  /// Who was quickest; calls back when that is known.
  void requestBest(const std::string& pointId, std::function<void()> done);

  /// Where the player came to the hall from: nothing lies below it any more once a lesson is over.
  void setHost(Route host) { _host = std::move(host); }
  const Route& host() const { return _host; }

 private:
  void begin(const std::string& pointId, const Value& battle);
  /// Whether it says what is to be learnt before anything happens. Some do so only once.
  bool beginsWithWords(const StagePracticePoint& point);
  void showResult(const std::string& pointId, const BattleEnd& end);
  void explain(const std::string& pointId);
  /// The screen of the lesson that runs, or null: one can leave it in many ways.
  BattleScreen* lesson() const;

  Route _host = Route::to(kHomeView);
  ServerFight _fight;
  // Finds nothing once that screen has gone.
  std::function<void(BattleScreen*& found)> _lesson;
};

}  // namespace qel
