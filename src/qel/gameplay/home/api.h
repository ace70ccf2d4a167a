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
inline constexpr View<NewFunction> kNewFunctionView{"newFunctionView"};
/// Under this name a note says that nobody has gone through a new door yet.
inline std::string freshDoor(const std::string& function) { return "NewDoor_" + function; }
/// Shows what has opened since the player was told last; nothing when there is no news.
void tellNewFunctions(Client& client);
bool hasNewFunctions(Client& client);

/// The way from the home screen into a feature. Each feature adds its own:
///
///   client.get<HomeEntrances>().add({.id = "bag", .place = HomeEntrance::Place::Bottom, .order = 20, .icon = "bag",
///                                    .name = "Home_Bag", .open = [&client] { client.open(Route::to(kBagView)); }});
struct HomeEntrance {
  enum class Place {
    Left,    // cards on threads: what is new, what is sold
    Right,   // cards on threads: where one fights and plays
    Bottom,  // tabs: what one has
    Main,    // the one large button
  };
  std::string id;  // also its name for tutorials: "home.bag"
  Place place = Place::Right;
  int order = 0;  // small ones first
  std::string icon;
  std::string name;    // a text key
  std::string unlock;  // a row of UnlockSystem; locked entrances say what opens them, and it is told when they open
  std::function<void()> open;
  std::function<bool()> hasNew;           // a red point
  std::function<std::string()> subtitle;  // of the main button; on a card, how long it is still there
  /// On a card: a picture of what waits there, or "". Left out for most.
  std::function<std::string()> bubble = {};
  std::function<bool()> shown = {};  // for what comes and goes
};

class HomeEntrances : public Actor {
 public:
  using Actor::Actor;
  void add(HomeEntrance entrance);
  /// In order.
  std::vector<const HomeEntrance*> at(HomeEntrance::Place place) const;
  std::vector<const HomeEntrance*> all() const;
  /// Goes in, or says what opens it.
  void enter(const HomeEntrance& entrance) const;
  /// There is something new, and the player can get to it.
  bool hasNew(const HomeEntrance& entrance) const;

 private:
  /// It has just opened, and nobody has been in there.
  bool isFresh(const HomeEntrance& entrance) const;
  std::vector<std::unique_ptr<HomeEntrance>> _entrances;
};

}  // namespace qel
