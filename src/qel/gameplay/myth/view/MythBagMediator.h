/*
 * Declares the popup that lists the run's items and describes one of them.
 */
#pragma once

#include <string>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/myth/controller/MythSystem.h"

namespace qel {

/// The items of a run.
class MythBagMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();

 private:
  void showItems();
  void showItem(const std::string& itemId);

  // Bound once at construction; showItems() reads the bag through it anew each time.
  MythPlayer& _player = get<MythSystem>().getMythGame().getMythPlayer();
};

}  // namespace qel
