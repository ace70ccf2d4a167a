#pragma once

#include "protocol/shop.h"
#include "qel/base/Service.h"

namespace qel {

/// The requests of shops. protocol/shop.h says what each takes and gives.
class ShopService : public Service {
 public:
  using Service::Service;
};

}  // namespace qel
