#pragma once

#include <string_view>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/ladder/controller/LadderMatchSystem.h"

namespace qel {

/// Two ladders and one rope: the light searches the other one until somebody steps out of the dark.
class LadderMatchMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData();
  void onBack() override;

 private:
  void found();
  void showRival();
  /// How fast the search looks, by a switch of the game's; 1 is the usual.
  float speedOf(std::string_view part) const;
  void tick();
  void startBanpick();

  LadderMatchSystem& _system = get<LadderMatchSystem>();
  int _seconds = 0, _waited = 0;
  bool _matched = false, _started = false;
};

}  // namespace qel
