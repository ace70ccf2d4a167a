#include "qel/base/WaitingHandler.h"

#include "qel/base/WaitingManager.h"

namespace qel {

WaitingHandler::~WaitingHandler() {
  if (_manager) _manager->unregister(*this);
}

Connection WaitingHandler::wait() {
  change(1);
  return Connection(std::shared_ptr<void>(this, bind([this](void*) { change(-1); })));
}

void WaitingHandler::change(int by) {
  _count += by;
  if (_manager) _manager->update();
}

}  // namespace qel
