#pragma once

#include <string>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/campwar/controller/CampWarSystem.h"

namespace qel {

/// Sketches on washing lines: own inventions, a line for each level of the box, and the camp's, a line for each week.
class CampWarTechPersonMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData();
  std::string getBackdrop() const override { return {}; }

 private:
  void refresh();
  void showBase();
  void showLines();
  void showLine(int number, const Value& techs, bool open);
  void ask(const std::string& id);
  /// What an invention does at a level, one effect a line.
  std::string describe(const std::string& id, int level) const;

  CampWarSystem& _system = get<CampWarSystem>();
  const CampWarGame& _game = _system.getCurrentCampWarGame();
  bool _ours = false;
};

}  // namespace qel
