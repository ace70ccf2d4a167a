#pragma once

#include <string>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/myth/api.h"
#include "qel/gameplay/myth/controller/MythSystem.h"

namespace qel {

/// The three maps. Each shows its points: a passed one in a colour, the next one with a moth, all others as fog.
class MythMapMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const OpenMythMap& data);
  void didFinishLaunching() override;
  void resumeWithData(const Payload&) override;

 private:
  void refresh();
  void showMap(int place, const MythMap& map);
  void showPointOfMap(Node& pointNode, const MythMap& map, int number, bool open);
  void animatePassedPoint(const std::string& pointId);
  void showPoint();
  void choose(const std::string& mapId, const std::string& pointId);
  void onClickStart();
  /// The point that the player would play next on a map.
  std::string nextPoint(const MythMap& map) const;
  std::string fittingMap() const;

  MythSystem& _system = get<MythSystem>();
  MythGame& _game = _system.getMythGame();
  std::string _map, _point;
};

}  // namespace qel
