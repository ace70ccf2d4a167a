#pragma once

#include "protocol/task.h"
#include "qel/base/Service.h"

namespace qel {

/// The requests of tasks. protocol/task.h says what each takes and gives.
class TaskService : public Service {
 public:
  using Service::Service;
};

}  // namespace qel
