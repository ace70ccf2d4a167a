#pragma once

#include <cstdint>
#include <string>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/soul/api.h"

namespace qel {

/// Makes a soul of its pieces, or leads to where more pieces can be had.
class HeroSoulDebrisCompareMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const SoulPieces& data);

 private:
  void refresh();

  std::string _pieceId;
  // How many pieces make the soul.
  std::int64_t _needed = 1;
};

}  // namespace qel
