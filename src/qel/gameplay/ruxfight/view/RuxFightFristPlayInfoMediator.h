#pragma once

#include "qel/gameplay/ruxfight/view/RuxPlayInfoMediator.h"

namespace qel {

/// A player and his ten heroes of the first rounds.
class RuxFightFristPlayInfoMediator : public RuxPlayInfoMediator {
 public:
  using RuxPlayInfoMediator::RuxPlayInfoMediator;
  void enterWithData(const ShowRuxPlayer& data);
};

}  // namespace qel
