#include "sdk/Sdk.h"

namespace qel {

void Sdk::logOut() {
  _openId.clear();
  call(_channel.logOut);
}

void Sdk::report(const Value& report) const {
  if (_channel.report) _channel.report(report);
}

}  // namespace qel
