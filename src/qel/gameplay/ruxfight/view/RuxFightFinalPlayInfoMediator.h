#pragma once

#include "qel/gameplay/ruxfight/view/RuxPlayInfoMediator.h"

namespace qel {

/// A player and his four teams of the last rounds.
class RuxFightFinalPlayInfoMediator : public RuxPlayInfoMediator {
 public:
  using RuxPlayInfoMediator::RuxPlayInfoMediator;
  void enterWithData(const ShowRuxPlayer& data);
};

}  // namespace qel
