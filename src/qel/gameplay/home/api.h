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
/// Under this name a note says that nobody has gone through a new door yet.
inline std::string freshDoor(const std::string& function) { return "NewDoor_" + function; }
/// Shows what has opened since the player was told last; nothing when there is no news.
void tellNewFunctions(Client& client);
bool hasNewFunctions(Client& client);
/// The player has found the way alone: it is no news any more.
void forgetNewFunction(Client& client, const std::string& function);

/// The way from the home screen into a feature. Each feature adds its own:
///
///   client.get<HomeEntrances>().add({.id = "bag", .place = HomeEntrance::Place::Bottom, .order = 20, .icon = "bag",
///                                    .name = "Home_Bag", .open = [&client] { client.open(Route::to(kBagView)); }});
struct HomeEntrance {
  enum class Place {
    // Cards on threads: what is new, what is sold.
    Left,
    // Cards on threads: where one fights and plays.
    Right,
    // Tabs: what one has.
    Bottom,
    // The one large button.
    Main,
    // A card beside those on the left: for who stays a while, so that no other door moves when he comes or goes.
    Guest,
  };
  // Also its name for tutorials: "home.bag"
  std::string id;
  Place place = Place::Right;
  // Small ones first
  int order = 0;
  std::string icon;
  // A text key
  std::string name;
  // A row of UnlockSystem; locked entrances say what opens them, and it is told when they open.
  std::string unlock;
  std::function<void()> open;
  // A red point
  std::function<bool()> hasNew;
  // Of the main button; on a card its tag, such as how long it is still there.
  std::function<std::string()> subtitle;
  /// On a card: a picture of what waits there, or "". Left out for most.
  std::function<std::string()> bubble = {};
  // For what comes and goes.
  std::function<bool()> shown = {};
};

/// All ways out of the foyer.
class HomeEntrances : public Actor {
 public:
  using Actor::Actor;
  void add(HomeEntrance entrance);
  /// In order.
  std::vector<const HomeEntrance*> at(HomeEntrance::Place place) const;
  std::vector<const HomeEntrance*> all() const;
  /// Goes in, or says what opens it.
  void enter(const HomeEntrance& entrance) const;
  /// The player has been behind the door of that function, so it is no longer fresh.
  void noteVisit(const std::string& function) const;
  /// There is something new, and the player can get to it.
  bool hasNew(const HomeEntrance& entrance) const;
  /// The board of folded entrances that the player has open. A fight takes the whole home screen away, and whoever
  /// comes back finds it as he left it.
  std::string openBoard;

 private:
  /// It has just opened, and nobody has been in there.
  bool isFresh(const HomeEntrance& entrance) const;
  std::vector<std::unique_ptr<HomeEntrance>> _entrances;
};

}  // namespace qel
