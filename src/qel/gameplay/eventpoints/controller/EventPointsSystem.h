#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "qel/base/Service.h"
#include "qel/gameplay/eventpoints/model/ComboEvent.h"
#include "qel/gameplay/eventpoints/model/EventPointManager.h"
#include "qel/gameplay/eventpoints/model/YolantuEvent.h"

namespace qel {

class BattleRecorder;
struct BattleChain;
class ScreenPart;

/// A point was found, and everything about it has changed.
inline constexpr Event<> EVT_EVEVTPOINTS_DONE{"EVT_EVEVTPOINTS_DONE"};
/// The companion egg has hatched.
inline constexpr Event<> EVT_YOLANTU_REFRESH{"EVT_YOLANTU_REFRESH"};

/// Puts little things on screens, for players to find: the row "BagViewEggs" of "SystemEggs" lists those of the view
/// "bagView". They keep their places in the scenery, around the middle of the screen; where "At" is "top", beside the
/// title. Full views get theirs by themselves; a popup or page that wants some calls showEventPoints.
class EventPointsSystem : public Service {
 public:
  explicit EventPointsSystem(Client& client);

  const EventPointManager& getManager() const { return world().get<EventPointManager>(); }
  BaseEventPoint* getEventPointDataById(std::string_view id) const { return getManager().getEventPointDataById(id); }

  /// Over what the screen shows, as long as it lives.
  void showEventPoints(ScreenPart& screen, std::string_view viewName);
  /// How many of them can be created now.
  int getCanShowCount(const std::vector<std::string>& ids) const;
  /// A widget for each that can be created, on a node of 1136 x 640.
  void createEventPointToView(const std::vector<std::string>& ids, ScreenPart& screen, Node& parent);

  /// The player found it, or tends it. `done` gets the answer's data; a refusal has been told.
  void requestTriggerEventPoint(const std::string& id, Value choices = {}, std::function<void(const Value&)> done = {});
  /// What that brought, one thing after another, whatever becomes of the screen meanwhile. Some points then ask whether
  /// the player goes on.
  void showGifts(const std::string& id, const Value& answer);
  /// Surprise points: something more lies below what was found. Asks whether the player goes on, and gives that.
  void askToContinue(const std::string& id);

  /// The companion egg, on the page of the Prop that holds it.
  static bool holdsCompanionEgg(std::string_view artifactId) { return artifactId == YolantuEvent::kArtifact; }
  void showCompanionEgg(ScreenPart& screen, Node& place);
  void requestTriggerEventEgg(const std::string& eggType);

  /// What a fight has to tell of the chain of the day; nothing once its prize was taken.
  BattleChain beginCombo(const Value& comboArt);
  /// After such a fight: gives the prize if one of its combos was the number, then goes on with `done`.
  void checkComboEvent(const BattleRecorder& fight, const std::function<void()>& done);
  void checkComboEvent(const std::vector<std::vector<int>>& performed, const std::function<void()>& done);

 private:
  void requestContinueReward(const std::string& id);
  void requestTriggerComboReward(const std::function<void()>& done);
  void showBuffs(std::vector<std::string> skills, std::function<void()> done);
  ComboEvent _comboEvent;
};

}  // namespace qel
