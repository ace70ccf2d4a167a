/*
 * Counts the connections of wait() that are still kept, and has the manager, if there is one,
 * update after each change.
 */
#include "qel/base/WaitingHandler.h"

#include "qel/base/WaitingManager.h"

namespace qel {

WaitingHandler::~WaitingHandler() {
  if (_manager) _manager->unregister(*this);
}

Connection WaitingHandler::wait() {
  changeCount(1);
  return makeConnection([this] { changeCount(-1); });
}

void WaitingHandler::changeCount(int by) {
  _count += by;
  if (_manager) _manager->update();
}

}  // namespace qel
