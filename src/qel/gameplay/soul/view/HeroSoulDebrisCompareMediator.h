#pragma once

#include <cstdint>
#include <string>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/soul/api.h"

namespace qel {

/// Makes a soul of its pieces, or leads to where more of them are.
class HeroSoulDebrisCompareMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const SoulPieces& data);

 private:
  void refresh();

  std::string _pieceId;
  // So many make one.
  std::int64_t _needed = 1;
};

}  // namespace qel
