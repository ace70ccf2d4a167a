#pragma once

#include <functional>
#include <string>
#include <vector>

#include "qel/base/Actor.h"

namespace qel {

inline constexpr View<> kHomeView{"homeView"};

/// A function has just opened: "UnlockSystem" tells what it is.
struct NewFunction {
  std::string id;
  FIELDS(id)
};
inline constexpr Popup<NewFunction> kNewFunctionView{"newFunctionView"};
/// The key of the note that the player has not yet visited a newly unlocked function.
inline std::string newEntranceNote(const std::string& function) { return "NewDoor_" + function; }
/// Announces the functions that were unlocked since the player was told last; does nothing when there are none.
void tellNewFunctions(Client& client);
bool hasNewFunctions(Client& client);
/// The player has found the function without help, so it isn't announced any more.
void forgetNewFunction(Client& client, const std::string& function);

/// The way from the home screen into a feature. Each feature adds its own:
///
///   client.get<HomeEntrances>().add({.id = "bag", .place = HomeEntrance::Place::Bottom, .order = 20, .icon = "bag",
///                                    .name = "Home_Bag", .open = [&client] { client.open(Route::to(kBagView)); }});
struct HomeEntrance {
  enum class Place {
    // Hanging cards: what is new and what is sold.
    Left,
    // Hanging cards: where the player fights and plays.
    Right,
    // Tabs: what the player owns.
    Bottom,
    // The one large button.
    Main,
    // A card beside those on the left, for an entrance that is only there for a while. So no other one moves when it
    // comes or goes.
    Guest,
  };
  // The id is also the name for tutorials: "home.bag"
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
  // The second line of the main button, or the tag of a card, such as how long the entrance is still there.
  std::function<std::string()> subtitle;
  /// The icon of something that waits behind a card, or "" when nothing does. Most entrances leave this out.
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
  /// The id of the "More" entrance whose popup the player has open; empty for none. A fight removes the whole home
  /// screen, and whoever comes back finds this popup open again.
  std::string openMoreId;

 private:
  /// The entrance was unlocked, and the player has not been there yet.
  bool isNewlyUnlocked(const HomeEntrance& entrance) const;
  std::vector<std::unique_ptr<HomeEntrance>> _entrances;
};

}  // namespace qel
