#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/ladder/controller/LadderMatchSystem.h"
#include "qel/gameplay/ladder/view/LadderViews.h"

namespace qel {

/// The result of a match: both players climb up or slide down rung by rung, then the card shows the points.
class LadderResultMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const LadderResult& data);
  // A tap beside the buttons doesn't close the popup.
  void onTouchMaskLayer() override {}
  void onBack() override { _system.enterLadderMainView(); }

 private:
  bool getResult() const { return own().win == 1; }
  const LadderResult::Side& own() const;
  const LadderResult::Side& rival() const;
  void showSide(const char* line, const std::string& name, const LadderResult::Side& side);
  void climb(const std::string& place, const LadderResult::Side& side, const std::string& head, float scale,
             bool mirrored);
  void markRung(const std::string& place, int rung);
  void bringNextLadder(const std::string& place);
  void showScore();
  void showSeries();

  LadderMatchSystem& _system = get<LadderMatchSystem>();
  LadderResult _data;
};

}  // namespace qel
