#include "qel/base/WaitingManager.h"

#include <algorithm>

#include "engine/Action.h"
#include "engine/Layout.h"
#include "qel/base/ScreenLayers.h"

namespace qel {

void WaitingManager::registerHandler(WaitingHandler& handler, WaitingHandlerPriority priority) {
  std::erase_if(_entries, [&](const Entry& entry) { return entry.handler == &handler; });
  const auto place =
      std::find_if(_entries.begin(), _entries.end(), [&](const Entry& entry) { return entry.priority > priority; });
  _entries.insert(place, {&handler, priority});
  update();
}

void WaitingManager::unregister(WaitingHandler& handler) {
  std::erase_if(_entries, [&](const Entry& entry) { return entry.handler == &handler; });
  update();
}

bool WaitingManager::isRegistered(const WaitingHandler& handler) const {
  return std::any_of(_entries.begin(), _entries.end(), [&](const Entry& entry) { return entry.handler == &handler; });
}

bool WaitingManager::isActive(const WaitingHandler& handler) const {
  return !_entries.empty() && _entries.front().handler == &handler;
}

void WaitingManager::update() {
  const bool show = !_entries.empty() && _entries.front().handler->waiting();
  if (show == showing()) return;
  if (!show) {
    _node->remove();
    _node = nullptr;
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
  _node = &cover;
}

WaitingHandler::~WaitingHandler() = default;

void WaitingHandler::begin() {
  ++_count;
  _client.get<WaitingManager>().update();
}

void WaitingHandler::end() {
  if (_count > 0) --_count;
  _client.get<WaitingManager>().update();
}

}  // namespace qel
