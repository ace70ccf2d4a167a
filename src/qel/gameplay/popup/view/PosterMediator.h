#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/popup/api.h"

namespace qel {

/// One poster: its picture, or a hero who recommends it, and a button that opens the poster's link.
class PosterMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const Poster& poster);

 private:
  void addPaintedButton(const Poster& poster);
};

}  // namespace qel
