#pragma once

#include <map>
#include <string>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/heritage/view/HeritagePopups.h"

namespace qel {

class GrowthCostsWidget;
class StrengthWidget;

/// Lets the player choose the mask for a slot. Each mask shows what it gives, its costs, and the main team's combat
/// with this mask in the slot.
class HeritageHeroListMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const HallSlot& data);
  Value linkParameters() const override { return writeFields(_data); }

 private:
  void refresh();
  void showMask(Node& card, const HeritageHero& mask);
  void onClickMask(const std::string& maskId);
  HallSlot _data;
  struct Card {
    GrowthCostsWidget* costs = nullptr;
    StrengthWidget* strength = nullptr;
  };
  // The widgets on each mask's card, by the id of the mask.
  std::map<std::string, Card> _cards;
};

}  // namespace qel
