#pragma once

#include <string>

#include "qel/gameplay/club/api.h"
#include "qel/gameplay/club/view/ClubRoom.h"

namespace qel {

/// The dummies of the club, and a metronome that ticks the faster the more the members cheer.
class ClubPracticeMediator : public ClubRoom {
 public:
  using ClubRoom::ClubRoom;
  void enterWithData();
  std::string getBackdrop() const override { return {}; }

 private:
  void request(int opcode, Value params = Value::map());
  void lookAgain();
  void take(const Value& data);
  void refresh();
  void showSpot(int place);
  void showMates();
  void showFriends();
  void swing();
  void chooseHero(int place);
  ClubSystem& _clubs = get<ClubSystem>();
  Value _training;  // as protocol/club.h describes it
  Value _mates = Value::list();
};

}  // namespace qel
