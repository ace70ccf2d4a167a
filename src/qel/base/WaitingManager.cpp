#include "qel/base/WaitingManager.h"

#include <algorithm>

#include "engine/Action.h"
#include "engine/Layout.h"
#include "qel/base/ScreenLayers.h"
#include "qel/base/WaitingHandler.h"

namespace qel {

WaitingManager::~WaitingManager() {
  for (const Entry& entry : _entries) entry.handler->_manager = nullptr;
}

void WaitingManager::registerHandler(WaitingHandler& handler, WaitingHandlerPriority priority) {
  handler._manager = this;
  std::erase_if(_entries, [&](const Entry& entry) { return entry.handler == &handler; });
  const auto place = std::ranges::find_if(_entries, [&](const Entry& entry) { return entry.priority > priority; });
  _entries.insert(place, {&handler, priority});
  update();
}

void WaitingManager::unregister(WaitingHandler& handler) {
  std::erase_if(_entries, [&](const Entry& entry) { return entry.handler == &handler; });
  handler._manager = nullptr;
  update();
}

bool WaitingManager::isRegistered(const WaitingHandler& handler) const {
  return std::ranges::any_of(_entries, [&](const Entry& entry) { return entry.handler == &handler; });
}

bool WaitingManager::isActive(const WaitingHandler& handler) const {
  return !_entries.empty() && _entries.front().handler == &handler;
}

void WaitingManager::update() {
  const bool show = !_entries.empty() && _entries.front().handler->waiting();
  if (show == showing()) return;
  if (!show) {
    std::exchange(_hide, nullptr)();
    return;
  }
  // Touches are held back from the first moment; most answers come before anybody sees the card.
  Node& cover = addCover(client(), ScreenLayer::Waiting);
  cover.setName("waiting");
  Node& card = addFilling(cover, loadLayout("asset/ui/WaitingView.csb"));
  card.setVisible(false);
  card.run(sequence({delay(0.5f), qel::show()}));
  card.child("clock").run(
      repeatForever(sequence({rotateTo(0.5f, 14).eased(Ease::sine), rotateTo(0.5f, -14).eased(Ease::sine)})));
  // Bound, since a reboot may remove the cover before the wait ends.
  _hide = cover.bind([&cover] { cover.remove(); });
  // Ends the touches of fingers that are down already. This comes last, because a drag that ends may send a request,
  // which calls this function again.
  client().stage().cancelTouches();
}

}  // namespace qel
