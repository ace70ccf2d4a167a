#pragma once

#include <map>
#include <string>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/heritage/view/HeritagePopups.h"

namespace qel {

class GrowthCostsWidget;
class StrengthWidget;

/// Chooses the mask for a slot: what each gives, what it asks for, and how much stronger the team would be.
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
  // By the id of the mask.
  std::map<std::string, Card> _cards;
};

}  // namespace qel
