/*
 * Builds one Signet for each board in the "SignetMain" table and syncs them all again whenever the
 * player's signets or boards change. It reads the boards' data afresh from PlayerSync on each
 * event and ignores the event's own value.
 */
#include "qel/gameplay/develop/model/signet/SignetList.h"

#include "config/ConfigReader.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/develop/model/signet/SignetBag.h"

namespace qel {

SignetList::SignetList(World& world) {
  for (const std::string& id : world.config().getKeysOfTable("SignetMain"))
    if (id != "$") _signets.push_back(std::make_unique<Signet>(world, id));
  auto& player = world.get<PlayerSync>();
  // A signet that grows may change the resonance of its board, so every change refreshes all boards.
  const auto refresh = [this, &player](const Value&) {
    for (const auto& signet : _signets) signet->sync(player.part("develop.signetInfo.signetForms")[signet->getId()]);
  };
  // The bag subscribes in its constructor. Asking for it first puts its subscriptions ahead of the
  // ones below, and the boards read their pieces' levels from it.
  world.get<SignetBag>();
  for (const char* part : {"develop.signetInfo.signets", "develop.signetInfo.signetForms"}) {
    _connections.push_back(player.onChange(part, refresh));
    _connections.push_back(player.onDelete(part, refresh));
  }
}

Signet* SignetList::getSignetById(std::string_view id) const {
  for (const auto& signet : _signets)
    if (signet->getId() == id) return signet.get();
  return nullptr;
}

Signet* SignetList::getSignetByIndex(int index) const {
  for (const auto& signet : _signets)
    if (signet->getIndex() == index) return signet.get();
  return nullptr;
}

}  // namespace qel
