#pragma once

#include <string>
#include <vector>

#include "common/Value.h"
#include "server/features/campwar/SeatWeek.h"

namespace qel {

class Neighbours;
class CampWarHost;
class Server;

/// The neighbours who fight for each camp. Those of all camps are similarly strong, and fit the real players. They
/// march all day, and some follow each real player of their camp who marches.
class SeatNeighbours {
 public:
  SeatNeighbours(Server& server, CampWarHost& war);

  /// Chooses the neighbours who fight for the camps in this week, and the guards who defend seats without armies.
  void draft();
  /// When neighbours march out next after `time`. Both are server milliseconds.
  std::int64_t nextMarchAfter(std::int64_t time) const;
  /// Lets each camp send a neighbour to a seat, in a random order.
  void marchOut();
  /// Draws a foreign seat that the camp can reach; -1 for none. Better seats are drawn more often.
  int drawSeat(int camp) const;
  /// True when neighbours could still follow an army that leaves now, before the week ends.
  bool stillFollow() const;
  /// Plans that neighbours follow this army of a real player.
  void follow(const CampWarArmy& army);
  /// Sends the neighbour whose turn it is to follow. Returns the role id; "" when nobody can go.
  std::string sendFollower(const SeatWeek::Follow& follow);

 private:
  /// Combat of the real players who marched last week, whom `marched` counts by camp. If there are none, of all active
  /// players with a camp.
  std::vector<double> people(std::vector<int>& marched) const;
  /// Chooses neighbours as models for the guards of seats without armies. `middle` is the median combat of real
  /// players.
  void draftGuards(const std::vector<CampWarArmy>& drafted, double middle);
  std::string sendNeighbour(int camp, int to, int lots = 1);
  /// When the neighbour with this number, from 1, follows an army that leaves now: minutes later, but never at night.
  std::int64_t whenFollows(int number) const;
  /// Gives the neighbours' daily gifts to their camps' technologies.
  void giveToTechs();
  // The constant "GB_Paper".
  const Value& rules() const;
  /// When neighbours begin and stop marching, in milliseconds since the game day began.
  std::int64_t begins() const;
  std::int64_t ends() const;

  Server& _server;
  CampWarHost& _war;
  const Neighbours& _town;
};

}  // namespace qel
