#pragma once

#include <cstddef>
#include <cstdint>
#include <string>

#include "qel/base/BaseViewMediator.h"

namespace qel {

/// Four rivals, each as hard as it looks. A tap on one offers to call a team, or to join one that waits.
class TeamBattleDifficultyMediator : public BaseViewMediator {
 public:
  using BaseViewMediator::BaseViewMediator;
  void enterWithData();

 private:
  void addRival(const std::string& rival);
  void walkIn();
  void choose(std::size_t place);
  void speak(std::size_t place);
  void speakUp(std::int64_t count);
  bool _chosen = false;
};

}  // namespace qel
