#pragma once

#include <map>
#include <string>

#include "qel/gameplay/common/grid/HeadSlots.h"
#include "qel/gameplay/myth/controller/MythSystem.h"

namespace qel {

/// The company at the lower edge of the map: heads, health, and doors to its order and its pockets. A head dragged onto
/// another changes places with it.
class MythPlayerInfoWidget : public BaseWidget {
 public:
  MythPlayerInfoWidget(Client& client, Node& view);

  void updateView();
  /// A run begins: the card unfolds, and they come in row by row.
  void buildUp();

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
  // The last time that each was shown.
  std::map<std::string, Seen> _seen;
};

}  // namespace qel
