#pragma once

#include <string>

#include "config/RowOf.h"
#include "qel/base/BaseWidget.h"
#include "qel/gameplay/myth/controller/MythSystem.h"

namespace qel {

/// The prizes for finds on a string: each has a stretch of the bar, which is full when its points are there. A tap on
/// one shows what is in it, or takes it.
///
/// Its node holds the scroll "list" and a template "share"; one with "goods" says at once what a prize holds.
class ProgressBarWidget : public BaseWidget {
 public:
  ProgressBarWidget(Client& client, Node& view) : BaseWidget(client, view) {}

  /// The finds of a map, or "" for those of all of them. The list begins with the first prize that was not taken.
  void updateView(const std::string& mapId);
  const MythGlobalDp& track() const;
  /// The first prize that waits to be taken, from 1; 0 for none.
  int firstReady() const;
  void takeFirst();

 private:
  void showPrize(int place, double before);
  void openBox(int place);
  RowOf<"MythDPReward"> prizeAt(int place) const;

  MythSystem& _system = get<MythSystem>();
  MythGame& _game = _system.getMythGame();
  std::string _mapId;
};

}  // namespace qel
