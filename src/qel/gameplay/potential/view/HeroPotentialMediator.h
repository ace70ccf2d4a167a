#pragma once

#include <string>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/develop/Events.h"
#include "qel/gameplay/develop/HeroPotentialSystem.h"
#include "qel/gameplay/develop/model/potential/HeroPotential.h"
#include "qel/gameplay/potential/api.h"

namespace qel {

class GrowthCostsWidget;
class HeroPotentialAttrlWidget;
class StrengthWidget;

/// The eight potentials of a hero, drawn as the parts of a fan. A tap on a part's knob chooses its potential, which the
/// card then shows.
class HeroPotentialMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const OpenPotential& data);
  void didFinishLaunching() override;
  Value linkParameters() const override { return writeFields(OpenPotential{_heroId}); }

 private:
  const HeroPotential& chosen() const { return *get<HeroPotentialSystem>().getPotential(_heroId, _index); }
  void refresh();
  void showPotential(int index);
  void showStep();
  void onClickPotential(int index);
  void onClickUp();
  void onChanged(const PotentialChanged& change, const char* sound);

  std::string _heroId;
  int _index = 1;
  HeroPotentialAttrlWidget* _attributes = nullptr;
  StrengthWidget* _strength = nullptr;
  GrowthCostsWidget* _costs = nullptr;
};

}  // namespace qel
