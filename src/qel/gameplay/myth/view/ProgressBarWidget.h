#pragma once

#include <string>

#include "config/RowOf.h"
#include "qel/base/BaseWidget.h"
#include "qel/gameplay/myth/controller/MythSystem.h"

namespace qel {

/// The rewards for achievements in a row. Each has its own part of the bar, which is full when the player has the
/// points for it. A tap on a reward shows it, or claims it.
///
/// The widget's node has a ScrollView "list" and a template "share". If the template has a node "goods", it lists what
/// a reward holds.
class ProgressBarWidget : public BaseWidget {
 public:
  ProgressBarWidget(Client& client, Node& view) : BaseWidget(client, view) {}

  /// `mapId` is "" for the achievements of all maps. The list begins with the first reward that was not claimed.
  void updateView(const std::string& mapId);
  const MythGlobalDp& progress() const;
  /// The first reward that can be claimed, from 1; 0 for none.
  int firstReady() const;
  /// Claims the first reward that can be claimed.
  void claimFirstReady();

 private:
  void showReward(int place, double before);
  void openBox(int place);
  RowOf<"MythDPReward"> rewardAt(int place) const;

  MythSystem& _system = get<MythSystem>();
  MythGame& _game = _system.getMythGame();
  std::string _mapId;
};

}  // namespace qel
