#pragma once

#include <functional>
#include <string>
#include <vector>

#include "qel/base/Actor.h"

namespace qel {

inline constexpr View<> kHomeView{"homeView"};

/// Announces a function of the game that was just unlocked. `id` is its row in the table "UnlockSystem".
struct NewFunction {
  std::string id;
  FIELDS(id)
};
inline constexpr Popup<NewFunction> kNewFunctionView{"newFunctionView"};
/// The key of the custom data which says that the player has not yet visited a newly unlocked function.
inline std::string newEntranceNote(const std::string& function) { return "NewDoor_" + function; }
/// Announces the functions that were unlocked since the last announcement; does nothing when there are none.
void tellNewFunctions(Client& client);
/// Whether tellNewFunctions() would announce something.
bool hasNewFunctions(Client& client);
/// The player has found the function without help, so it isn't announced any more.
void forgetNewFunction(Client& client, const std::string& function);

/// The way from the home screen into a feature. Each feature adds its own:
///
///   client.get<HomeEntrances>().add({.id = "bag", .place = HomeEntrance::Place::Bottom, .order = 20, .icon = "bag",
///                                    .name = "Home_Bag", .open = [&client] { client.open(Route::to(kBagView)); }});
struct HomeEntrance {
  enum class Place {
    // Cards on the left edge: what is new and what is sold.
    Left,
    // Cards on the right edge: where the player fights and plays.
    Right,
    // Tabs on the lower edge: what the player owns.
    Bottom,
    // The one large button, which leads to the Play.
    Main,
    // A card beside those on the left, for an entrance that is only there for some time. So no other entrance moves
    // when this one appears or disappears.
    Guest,
  };
  // Tutorials find the entrance as "home." and this id, such as "home.bag".
  std::string id;
  Place place = Place::Right;
  // Entrances with smaller numbers come first.
  int order = 0;
  std::string icon;
  // The key of the text with the entrance's name.
  std::string name;
  // A row of "UnlockSystem". A locked entrance says what unlocks it, and the player is told when that has happened.
  std::string unlock;
  std::function<void()> open;
  // Whether the entrance has a red point.
  std::function<bool()> hasNew;
  // The text of the second line on the main button, or of the tag on a card, such as how long an entrance stays.
  std::function<std::string()> subtitle;
  // The icon of something that waits for the player behind the entrance, or "" when nothing does. Empty for most
  // entrances.
  std::function<std::string()> bubble = {};
  // Whether the entrance is there now; empty when it always is.
  std::function<bool()> shown = {};
};

/// All entrances of the home screen.
class HomeEntrances : public Actor {
 public:
  using Actor::Actor;
  void add(HomeEntrance entrance);
  /// The entrances in this place that are there now, in their order.
  std::vector<const HomeEntrance*> at(HomeEntrance::Place place) const;
  std::vector<const HomeEntrance*> all() const;
  /// Opens the entrance, or says what unlocks it.
  void enter(const HomeEntrance& entrance) const;
  /// The player has visited the function, so it no longer counts as new.
  void noteVisit(const std::string& function) const;
  /// Whether the entrance is unlocked, and is new itself or has something new behind it.
  bool hasNew(const HomeEntrance& entrance) const;
  /// The id of the "More" entrance whose popup is open; "" when none is. A fight removes the whole home screen, and
  /// after the fight this popup is opened again.
  std::string openMoreId;

 private:
  /// Whether the entrance was unlocked, and the player has not been there yet.
  bool isNewlyUnlocked(const HomeEntrance& entrance) const;
  std::vector<std::unique_ptr<HomeEntrance>> _entrances;
};

}  // namespace qel
