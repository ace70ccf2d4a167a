#pragma once

#include <string_view>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/ladder/controller/LadderMatchSystem.h"

namespace qel {

/// The search for a rival: a light moves over the other ladder until the rival is found.
class LadderMatchMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData();
  void onBack() override;

 private:
  void showFoundRival();
  void showRival();
  /// The speed of an animation, from a key of GameConfigs; 1 is the usual one.
  float speedOf(std::string_view part) const;
  void tick();
  void startBanpick();

  LadderMatchSystem& _system = get<LadderMatchSystem>();
  // Seconds since the search began, and since a rival was found.
  int _seconds = 0, _sinceFound = 0;
  bool _matched = false, _started = false;
};

}  // namespace qel
