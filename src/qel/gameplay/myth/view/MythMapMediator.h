#pragma once

#include <string>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/myth/api.h"
#include "qel/gameplay/myth/controller/MythSystem.h"

namespace qel {

/// Three sheets on a line, one a map, with a hole for each stretch of floors: won ones are sewn, the next has a moth.
class MythMapMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const OpenMythMap& data);
  void didFinishLaunching() override;
  void resumeWithData(const Payload&) override;

 private:
  void refresh();
  void showSheet(int place, const MythMap& map);
  void showPatch(Node& patch, const MythMap& map, int stretch, bool open);
  void sewOn(const std::string& pointId);
  void showPoint();
  void choose(const std::string& mapId, const std::string& pointId);
  void onClickStart();
  /// Where somebody goes next on a map.
  std::string nextPoint(const MythMap& map) const;
  std::string fittingMap() const;

  MythSystem& _system = get<MythSystem>();
  MythGame& _game = _system.getMythGame();
  std::string _map, _point;
};

}  // namespace qel
