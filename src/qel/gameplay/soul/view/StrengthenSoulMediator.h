#pragma once

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/soul/api.h"

namespace qel {

class HeroSoulSlot;
class StrengthWidget;

/// The soul slots of one hero, who stands before a wall with the shadow of a soul.
class StrengthenSoulMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const HeroSouls& data);
  void didFinishLaunching() override { notifyWaiting("enter_strength_soul_view"); }
  void resumeWithData(const Payload&) override { refresh(); }
  Value linkParameters() const override { return writeFields(HeroSouls{_heroId}); }

 private:
  void refresh();
  void showSlot(std::size_t place, const HeroSoulSlot& slot);
  void onClickSlot(const std::string& slotId);

  std::string _heroId;
  StrengthWidget* _strength = nullptr;
};

}  // namespace qel
