#pragma once

#include "qel/base/QelAreaViewMediator.h"

namespace qel {

struct ContestDoor;

/// All contests, a door each. A contest in which something happens now has a golden door.
class ArenaEntranceMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData();
  void didFinishLaunching() override;
  void resumeWithData(const Payload& result) override;

 private:
  void showDoors();
  void lightUp();
  void askDoors();
  void askEndedContests();
  void updateStates();
  const ContestDoor* goldenDoor() const;
  void fillDoor(Node& node, const ContestDoor& door, bool open);

  // The door that was shown in gold last; null for none.
  const ContestDoor* _goldenDoor = nullptr;
  // When the screen was opened, in seconds of the client's clock.
  double _opened = 0;
  // When askEndedContests() ran last, in server seconds.
  std::int64_t _lastAsked = 0;
};

}  // namespace qel
