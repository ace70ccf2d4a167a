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

/// The player has found or used an event point, whose new state has arrived.
inline constexpr Event<> EVT_EVEVTPOINTS_DONE{"EVT_EVEVTPOINTS_DONE"};
/// The companion egg has hatched.
inline constexpr Event<> EVT_YOLANTU_REFRESH{"EVT_YOLANTU_REFRESH"};

/// Puts event points on screens: small pictures for players to find. The row "BagViewEggs" of "SystemEggs" lists those
/// of the view "bagView". Event points keep their distance to the middle of the screen, or to the edge that "At" names.
/// Full views get their event points automatically; a popup or page has to call showEventPoints.
class EventPointsSystem : public Service {
 public:
  explicit EventPointsSystem(Client& client);

  const EventPointManager& getManager() const { return world().get<EventPointManager>(); }
  BaseEventPoint* getEventPointDataById(std::string_view id) const { return getManager().getEventPointDataById(id); }

  /// Adds the event points of a view above the screen's content. They live as long as the screen.
  void showEventPoints(ScreenPart& screen, std::string_view viewName);
  /// How many of these event points can be created now.
  int getCanShowCount(const std::vector<std::string>& ids) const;
  /// Creates a widget for each of these event points that can be created. `parent` has a size of 1136 x 640.
  void createEventPointToView(const std::vector<std::string>& ids, ScreenPart& screen, Node& parent);

  /// Tells the server that the player has found or used an event point. `done` gets the answer's data, and isn't called
  /// after a refusal.
  void requestTriggerEventPoint(const std::string& id, Value choices = {}, std::function<void(const Value&)> done = {});
  /// Shows the rewards and skills of an answer one after another, even if the screen has closed meanwhile. Then calls
  /// askToContinue.
  void showGifts(const std::string& id, const Value& answer);
  /// Some event points have a further reward after they were found. Asks whether the player wants it, and requests it.
  void askToContinue(const std::string& id);

  /// Whether the companion egg shows on the page of this artifact.
  static bool holdsCompanionEgg(std::string_view artifactId) { return artifactId == YolantuEvent::kArtifact; }
  /// Shows the companion egg, or the chick that it has become, as the picture of `place`, which is a Sprite.
  void showCompanionEgg(ScreenPart& screen, Node& place);
  void requestTriggerEventEgg(const std::string& eggType);

  /// Notes the combo that the server has sent with a new fight, and returns it for the fight's screen. Empty once the
  /// player has had today's reward.
  BattleChain beginCombo(const Value& comboArt);
  /// Must be called after a fight with a combo of the day. Requests the reward if the player has played that combo,
  /// then calls `done`. `performed` has the costs of the cards in each combo that the player has played.
  void checkComboEvent(const BattleRecorder& fight, const std::function<void()>& done);
  void checkComboEvent(const std::vector<std::vector<int>>& performed, const std::function<void()>& done);

 private:
  void requestContinueReward(const std::string& id);
  void requestTriggerComboReward(const std::function<void()>& done);
  void showBuffs(std::vector<std::string> skills, std::function<void()> done);
  ComboEvent _comboEvent;
};

}  // namespace qel
