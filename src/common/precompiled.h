// What nearly every file uses; compiled once.
#include <algorithm>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "common/Event.h"
#include "common/Fields.h"
#include "common/Value.h"
