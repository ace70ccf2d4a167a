#pragma once

#include <string>
#include <vector>

#include "common/Value.h"
#include "server/features/campwar/SeatWeek.h"

namespace qel {

class Neighbours;
class CampWarHouse;
class Server;

/// The neighbours who fight for each camp: companies of like strength, whatever the town's age. They march all day, and
/// follow whoever of their camp marches.
class SeatCompanies {
 public:
  SeatCompanies(Server& server, CampWarHouse& war);

  /// Each week's company, and who keeps the free seats.
  void draft();
  /// When they march next.
  std::int64_t slotAfter(std::int64_t time) const;
  /// Each camp sends somebody, in an order that favours nobody.
  void marchOut();
  /// A foreign seat that the camp can reach, by lot; -1 for none.
  int drawSeat(int camp) const;
  /// Whoever marches now has company before the week ends.
  bool stillFollow() const;
  /// Two come after this army.
  void follow(const CampWarArmy& army);
  /// The time has come for one of them: who goes, or "".
  std::string sendFollower(const SeatWeek::Follow& follow);

 private:
  /// Combats of the people who marched last week, or may come any day; `marched` counts them by camp.
  std::vector<double> people(std::vector<int>& marched) const;
  void draftUshers(const std::vector<CampWarArmy>& drafted, double middle);
  std::string send(int camp, int to, int lots = 1);
  /// When the first or second one comes after an army that leaves now.
  std::int64_t whenFollows(int number) const;
  /// What the neighbours give to their camp's inventions each day.
  void give();
  // "GB_Paper"
  const Value& rules() const;
  /// When they begin and end, in ms since the game day began.
  std::int64_t begins() const;
  std::int64_t ends() const;

  Server& _server;
  CampWarHouse& _war;
  const Neighbours& _town;
};

}  // namespace qel
