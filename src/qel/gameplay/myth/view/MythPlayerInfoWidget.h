#pragma once

#include <map>
#include <string>

#include "qel/gameplay/common/grid/HeadSlots.h"
#include "qel/gameplay/myth/controller/MythSystem.h"

namespace qel {

/// The team at the lower edge of the map: portraits, health, and the buttons to its arrangement and to the items. A
/// portrait that is dragged onto another one swaps places with it.
class MythPlayerInfoWidget : public BaseWidget {
 public:
  MythPlayerInfoWidget(Client& client, Node& view);

  void updateView();
  /// The animation when a run begins: the panel opens, and the portraits appear one after another.
  void animateBegin();

 private:
  void showMember(int slot, Node& place);
  void flash(Node& cell, const MythFighter& fighter);
  void swap(int from, int to);
  void openEmbattle();
  Node& member(int slot) const { return child("team.member" + std::to_string(slot)); }

  MythSystem& _system = get<MythSystem>();
  MythGame& _game = _system.getMythGame();
  MythSystem::Places _places;
  HeadSlots _heads{client(),
                   *view().parent(),
                   {[this](int slot) -> Node& { return member(slot); }, [this](int from, int to) { swap(from, to); },
                    [this] { openEmbattle(); }}};
  struct Seen {
    double hp, rp;
  };
  // Each fighter's health and rage when he was last shown.
  std::map<std::string, Seen> _seen;
};

}  // namespace qel
