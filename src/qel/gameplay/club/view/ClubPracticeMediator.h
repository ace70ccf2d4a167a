#pragma once

#include <string>
#include <type_traits>
#include <vector>

#include "protocol/club.h"
#include "qel/gameplay/club/api.h"
#include "qel/gameplay/club/view/ClubScreen.h"

namespace qel {

/// Training: heroes earn exp on training spots of the club, the faster the more the members cheer for each other. A
/// metronome shows the speed.
class ClubPracticeMediator : public ClubScreen {
 public:
  using ClubScreen::ClubScreen;
  void enterWithData();
  std::string getBackdrop() const override { return {}; }

 private:
  template <class Params>
  void request(const Ask<Params, protocol::club::Trained>& ask, const std::type_identity_t<Params>& params = {}) {
    _clubs.ask(ask, params, bind([this](const protocol::club::Trained& now) { take(now); }));
  }
  void requestTraining();
  void take(const protocol::club::Trained& now);
  void refresh();
  void showSpot(int place);
  void showMembers();
  void showWhoCheered();
  void swingMetronome();
  void takeHero(int place);
  void chooseHero(int place);
  std::string nameOf(const std::string& hero) const;
  ClubSystem& _clubs = get<ClubSystem>();
  protocol::club::TrainingNow _training;
  std::vector<Value> _members;
};

}  // namespace qel
